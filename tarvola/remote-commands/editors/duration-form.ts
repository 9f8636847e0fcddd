import { FormControl, FormGroup } from '@angular/forms';
import type { DurationFields } from '../model/duration-text';

/** Number fields for days, hours and minutes. */
export class DurationForm extends FormGroup<Record<keyof DurationFields, FormControl<number | null>>> {
  constructor() {
    super({ day: new FormControl(0), hour: new FormControl(0), minute: new FormControl(0) });
  }

  /** An empty field counts as 0. */
  wholeNumbers(): DurationFields {
    const { day, hour, minute } = this.getRawValue();
    return { day: Math.trunc(day ?? 0), hour: Math.trunc(hour ?? 0), minute: Math.trunc(minute ?? 0) };
  }
}
