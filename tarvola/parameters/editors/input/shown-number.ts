import { ParameterService } from '#common/parameters/parameter.service';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import type { EditorConfig } from '../parameter-editor';

const HERTZ_PER_MEGAHERTZ = 1_000_000;

export const isFrequency = (parameter: ParameterDto | undefined) => parameter?.unit === 'Hz';

const isNumber = (text: string) => text.trim() !== '' && Number.isFinite(Number(text));

/** Frequencies are shown and typed in megahertz. */
export function shownNumber(value: string, parameter: ParameterDto | undefined): string {
  return isFrequency(parameter) && isNumber(value) ? String(Number(value) / HERTZ_PER_MEGAHERTZ) : value;
}

/** What a typed number stands for, in plain digits: it may have an exponent. */
export function typedNumber(text: string, parameter: ParameterDto | undefined): string {
  if (!isNumber(text)) return text;
  return String(isFrequency(parameter) ? Math.round(Number(text) * HERTZ_PER_MEGAHERTZ) : Number(text));
}

/** Empty where the value is no plain number, or its range is not known. */
export function shownBounds({ parameter, parameterId, ...config }: EditorConfig): { min?: string; max?: string } {
  if (!parameterId || parameter.value !== 'UNSIGNED_INT') return {};
  try {
    const { min, max } = ParameterService.parseRange(parameter, { ...config, parameterId });
    return { min: min && shownNumber(min, parameter), max: max && shownNumber(max, parameter) };
  } catch {
    return {};
  }
}
