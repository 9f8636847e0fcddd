import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { DateTime } from 'luxon';
import { preferenceDefaults, type UserPreferencesDto } from '#common/records/account/preferences';
import { DateHelper } from '#web/shared/dates/date-helper';
import { toDateTime } from '#web/shared/dates/date-time';
import { filterFormValidator } from '#web/table/page-filters/filter-form-validator';

export type FilterMode = 'time-span' | 'recent' | 'last-x';

export const maxValue = 999_999;
export const recentUnits = { d: 'Days', w: 'Weeks', M: 'Months', y: 'Years' };
export const wholeNumber = Validators.pattern(/^\s*\d+\s*$/);

export function countControl(): FormControl<number | null> {
  return new FormControl<number | null>(null, [wholeNumber, Validators.min(1), Validators.max(maxValue)]);
}

/** A default position filter. The fields of the modes that are not chosen keep their values. */
export function createFilterForm() {
  return new FormGroup(
    {
      filterMode: new FormControl<FilterMode | null>(null),
      timeSpanFilterFrom: new FormControl<DateTime | null>(null),
      timeSpanFilterTo: new FormControl<DateTime | null>(null),
      recentFilterAmount: countControl(),
      recentFilterUnit: new FormControl<string | null>(null),
      lastXRecords: countControl(),
    },
    filterFormValidator,
  );
}

export type FilterForm = ReturnType<typeof createFilterForm>;

const controlsOfMode = {
  'time-span': ['timeSpanFilterFrom', 'timeSpanFilterTo'],
  recent: ['recentFilterAmount'],
  'last-x': ['lastXRecords'],
} as const;

/** Only what would be saved counts. */
export function hasFilterErrors({ errors, controls }: FilterForm): boolean {
  const mode = controls.filterMode.value;
  return errors !== null || (mode !== null && controlsOfMode[mode].some((name) => controls[name].invalid));
}

type Text = string | null | undefined;

/** The pickers work in the computer's zone, while the stored days are UTC. */
function toPicker(text: Text): DateTime | null {
  const date = DateHelper.isoToDatePickerDate(text);
  return date && toDateTime(date);
}

function timeSpan(from: Text, to: Text): FilterForm['value'] | undefined {
  if (!from && !to) return undefined;
  return { filterMode: 'time-span', timeSpanFilterFrom: toPicker(from), timeSpanFilterTo: toPicker(to) };
}

function amountOf(amount: number | null | undefined, unit: Text): FilterForm['value'] {
  return unit && unit !== 'p'
    ? { filterMode: 'recent', recentFilterAmount: amount, recentFilterUnit: unit }
    : { filterMode: 'last-x', lastXRecords: amount };
}

/** The chosen mode's values; those of the other modes are absent, which clears them, since the record is written whole. */
function chosenValues(form: FilterForm) {
  const value = form.getRawValue();
  const day = (date: DateTime | null) =>
    value.filterMode === 'time-span' ? DateHelper.datePickerDateToIsoDayStart(date) : undefined;
  const amounts = { 'time-span': null, recent: value.recentFilterAmount, 'last-x': value.lastXRecords };
  return {
    mode: value.filterMode,
    from: day(value.timeSpanFilterFrom),
    to: day(value.timeSpanFilterTo),
    amount: (value.filterMode && amounts[value.filterMode]) ?? undefined,
    unit: (value.filterMode === 'recent' && value.recentFilterUnit) || undefined,
  };
}

export const mapFilter = {
  toForm(preferences: UserPreferencesDto): FilterForm['value'] {
    const { mapMostRecentAmount: amount, mapMostRecentUnit: unit } = preferences;
    const span = timeSpan(preferences.mapAcquisitionTimeFrom, preferences.mapAcquisitionTimeTo);
    // Without a stored amount the maps use the default, and an empty field would keep every other tab from being saved.
    return span ?? amountOf(amount || preferenceDefaults.mapMostRecentAmount, unit);
  },

  toRecord(form: FilterForm): UserPreferencesDto {
    const { from, to, amount, unit } = chosenValues(form);
    return {
      mapAcquisitionTimeFrom: from,
      mapAcquisitionTimeTo: to,
      mapMostRecentAmount: amount,
      mapMostRecentUnit: unit,
    };
  },
};

/** The dashboard's record spells "the last positions" as the unit "p". */
export const dashboardFilter = {
  toForm({ acquisitionTimeAfter, acquisitionTimeBefore, amount, unit }: UserPreferencesDto): FilterForm['value'] {
    const span = timeSpan(acquisitionTimeAfter, acquisitionTimeBefore);
    if (span) return span;
    return unit == null || unit === 'p' || unit in recentUnits ? amountOf(amount, unit) : {};
  },

  /** Nothing without a mode: a stored filter that this form cannot show stays as it is. */
  toRecord(form: FilterForm): UserPreferencesDto | undefined {
    const { mode, from, to, amount, unit } = chosenValues(form);
    if (!mode) return undefined;
    return { acquisitionTimeAfter: from, acquisitionTimeBefore: to, amount, unit: mode === 'last-x' ? 'p' : unit };
  },
};
