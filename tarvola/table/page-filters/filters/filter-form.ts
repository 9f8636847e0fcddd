/*
 * Builds the one flat form that the page filters share and fixes the names of its fields. Names
 * follow patterns: a value field `x` goes with `xFilterEnabled`, and a time axis gets its whole
 * set from `timeAxisFields`, which the filter slots use as well, so that filters and form agree on
 * them.
 */
import { FormControl, FormGroup } from '@angular/forms';
import { coordinateBounds, type TimeAxis } from '../request/page-filter-state';

/** The fields of one time axis, under the names of the time filter's inputs. */
export function timeAxisFields(axis: TimeAxis) {
  // The `utc` axis has the bare names `lmtFrom` and `lmtTo`, while `scts` gives `sctsLmtFrom` and
  // `sctsLmtTo`.
  const lmt = axis === 'utc' ? 'lmt' : `${axis}Lmt`;
  return {
    filterEnableControl: `${axis}FilterEnabled`,
    controlName: `${axis}Mode`,
    utcFrom: `${axis}From`,
    utcTo: `${axis}To`,
    lmtFrom: `${lmt}From`,
    lmtTo: `${lmt}To`,
    recentValue: `${axis}RecentValue`,
    recentUnit: `${axis}RecentUnit`,
  };
}

/**
 * Each field gets the very same value. An array is thus shared between fields, so replace it on a
 * change and never push to it.
 */
function allWith(value: unknown, fields: readonly string[]): Record<string, unknown> {
  return Object.fromEntries(fields.map((field) => [field, value]));
}

/**
 * The mode and the four bounds start as null, the recent amount and unit as empty text.
 */
function timeAxisDefaults(axis: TimeAxis): Record<string, unknown> {
  const { filterEnableControl, recentValue, recentUnit, ...modeAndBounds } = timeAxisFields(axis);
  return {
    [filterEnableControl]: false,
    ...allWith(null, Object.values(modeAndBounds)),
    ...allWith('', [recentValue, recentUnit]),
  };
}

/** A value field with its enabling field, switched off. */
function switchedOff(value: unknown, fields: readonly string[]): Record<string, unknown> {
  return {
    ...allWith(
      false,
      fields.map((field) => `${field}FilterEnabled`),
    ),
    ...allWith(value, fields),
  };
}

/** A form whose value is a `PageFilterState`. */
export function createFilterForm(): FormGroup {
  // The map's fix type is the one filter that starts switched on. Coordinates and last reception
  // are spelled out because their values sit in fields that do not follow the pattern.
  const defaults = {
    ...timeAxisDefaults('utc'),
    ...timeAxisDefaults('scts'),
    ...timeAxisDefaults('dts'),
    ...switchedOff(null, ['lastXRecords', 'vfEntered', 'collarAttached']),
    ...switchedOff('', ['animalName']),
    ...switchedOff(
      [],
      [
        'origin',
        'fixType',
        'species',
        'sex',
        'mortalityStatus',
        'mortalityType',
        'description',
        'groups',
        'deviceIds',
        'comType',
        'deviceType',
        'networkStatus',
      ],
    ),
    ...allWith(false, [
      'lastReceptionFilterEnabled',
      'deployedOnlyFilterEnabled',
      'coordinatesFilterEnabled',
      'hideInvalidPositions',
      'onlyLocalData',
      'showSystemLog',
    ]),
    ...allWith('', ['lastReceptionDate', 'lastReceptionUnit', ...coordinateBounds]),
    mapFixTypeFilterEnabled: true,
    mapFixType: 'HIDE_INVALID',
  };
  // These controls are nullable, so a plain `reset()` sets them to null and not to the defaults
  // above. `FilterBaseComponent` relies on that null to fold a filter.
  return new FormGroup(
    Object.fromEntries(Object.entries(defaults).map(([field, value]) => [field, new FormControl(value)])),
  );
}
