import { type AbstractControl, FormControl, type ValidatorFn, Validators } from '@angular/forms';
import { optionalNumber } from '#web/shared/forms/optional-number';

export interface CoordinateAxis {
  label: string;
  minField: string;
  maxField: string;
  /** Values lie between this and its negative. */
  limit: number;
  /** What each of the two fields accepts. */
  textValidators: ValidatorFn[];
  /** Compares the two fields; it belongs on the form. */
  validator: ValidatorFn;
  orderError: string;
  maxError: string;
}

function defineAxis(name: string, unit: string, errorPrefix: string, limit: number, pattern: RegExp): CoordinateAxis {
  const minField = `min${name}`;
  const maxField = `max${name}`;
  const orderError = `${errorPrefix}MinGreaterThenMax`;
  const maxError = `${errorPrefix}MaxGeneralError`;

  const validator = (form: AbstractControl) => {
    const min = optionalNumber(form.get(minField)?.value) ?? -Infinity;
    const max = optionalNumber(form.get(maxField)?.value) ?? Infinity;
    const errors = {
      ...(min > max && { [orderError]: true }),
      ...(form.get(maxField)?.invalid && { [maxError]: true }),
    };
    return Object.keys(errors).length > 0 ? errors : null;
  };
  return {
    label: `${name}[${unit}]`,
    minField,
    maxField,
    limit,
    textValidators: [Validators.pattern(pattern)],
    validator,
    orderError,
    maxError,
  };
}

export const horizontalAxes = [
  defineAxis('Latitude', 'deg', 'lat', 90, /^-?(0|[1-9]\d{0,2})(\.\d{0,5})?$/),
  defineAxis('Longitude', 'deg', 'long', 180, /^-?(0|[1-9]\d{0,3})(\.\d{0,5})?$/),
];

export const coordinateAxes = [...horizontalAxes, defineAxis('Altitude', 'm', 'alt', 99_999, /^-?(0|[1-9]\d{0,5})$/)];

const maxCutCharacters = 10;

/** Cuts typed text back to its longest acceptable start, and holds it within the axis. A lone minus sign stays. */
export function correctCoordinate(typed: string, { limit, textValidators }: CoordinateAxis): string | number {
  let text = typed.trim();
  for (let cut = 0; cut < maxCutCharacters && text !== '-' && new FormControl(text, textValidators).invalid; cut++) {
    text = text.slice(0, -1);
  }
  const value = Number(text);
  return Math.abs(value) > limit ? Math.sign(value) * limit : text;
}
