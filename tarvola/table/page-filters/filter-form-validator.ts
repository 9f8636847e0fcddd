/*
 * Picks the checks by the value of `filterMode` and collects their errors under separate keys, so
 * one form can report several at once. Fields of the modes not chosen are ignored, and an unknown
 * or missing mode passes.
 */
import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { toDateTime } from '#web/shared/dates/date-time';

/**
 * Zero counts as empty, so a recent window of 0 units is refused.
 */
function isEmpty(value: unknown): boolean {
  return !value || (Array.isArray(value) && value.length === 0);
}

/** Checks a form that chooses between a recent window, a time span and the newest records. */
export function filterFormValidator(group: AbstractControl): ValidationErrors | null {
  const lacks = (name: string) => isEmpty(group.get(name)?.value);
  const timeOf = (name: string) => toDateTime(group.get(name)?.value, 'utc').toMillis();
  const errors: ValidationErrors = {};

  switch (group.get('filterMode')?.value) {
    case 'recent':
      if (lacks('recentFilterAmount')) errors['recentLastFieldEmpty'] = true;
      if (lacks('recentFilterUnit')) errors['unitFieldEmpty'] = true;
      break;
    case 'time-span': {
      const missing = ['timeSpanFilterFrom', 'timeSpanFilterTo'].filter(lacks).length;
      if (missing === 2) errors['timeSpanBothEmpty'] = true;
      // A span with one open end is valid; with both ends given, equal instants already fail.
      if (missing === 0 && timeOf('timeSpanFilterFrom') >= timeOf('timeSpanFilterTo'))
        errors['fromGreaterThanTo'] = true;
      break;
    }
    case 'last-x':
      if (lacks('lastXRecords')) errors['lastXEmpty'] = true;
  }
  return Object.keys(errors).length > 0 ? errors : null;
}
