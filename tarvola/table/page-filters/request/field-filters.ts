/*
 * Copies the filters that are switched on from the form's state into the request. The functions
 * change the request they are given and share `set`, which skips missing values, so an empty
 * filter leaves whatever an earlier step has put in a field. The position options differ: their
 * three flags are written in any case.
 */
import type { MortalityStatus } from '#common/records/enumerations/event';
import { optionalNumber } from '#web/shared/forms/optional-number';
import { coordinateBounds, type EventFilterRequest, type PageFilterState } from './page-filter-state';

export interface EventRequestOptions {
  /**
   * Makes the request carry a fix type mode even while the filter for it is off.
   */
  includeFixTypeMode?: boolean;
}

/** The filter offers one "Dead", which stands for these as well. */
const otherDeadStatuses: MortalityStatus[] = [
  'LOW_ACTIVITY_NO_RADIUS',
  'LOW_ACTIVITY_INSIDE_RADIUS',
  'LOW_ACTIVITY_OUTSIDE_RADIUS',
  'MORTALITY_INSIDE_RADIUS',
  'MORTALITY_OUTSIDE_RADIUS',
];

/** A filter that holds no value counts as switched off. */
function set<Field extends keyof EventFilterRequest>(
  request: EventFilterRequest,
  field: Field,
  value: EventFilterRequest[Field] | null,
): void {
  // Only null and undefined are skipped. False, 0 and empty lists are values and reach the
  // request.
  if (value != null) request[field] = value;
}

export function applyCommonFilters(
  request: EventFilterRequest,
  state: PageFilterState,
  options: EventRequestOptions = {},
): void {
  // A blank count is skipped, so a count of 50 from a time filter survives it, while a typed 20
  // replaces it.
  if (state.lastXRecordsFilterEnabled) set(request, 'lastX', optionalNumber(state.lastXRecords));
  // The length is checked here because `set` would let an empty list through.
  if (state.originFilterEnabled && state.origin?.length) request.originCodes = state.origin;
  if (state.fixTypeFilterEnabled) set(request, 'fixTypeSearch', state.fixType);
  // While the filter is off, the mode falls back to `HIDE_INVALID`. While it is on but holds
  // nothing, no mode is set.
  if (options.includeFixTypeMode)
    set(request, 'fixTypeMode', state.mapFixTypeFilterEnabled ? state.mapFixType : 'HIDE_INVALID');
  if (state.deviceIdsFilterEnabled) set(request, 'deviceIds', state.deviceIds);
}

export function applyItemFilters(request: EventFilterRequest, state: PageFilterState): void {
  // These names serve three times: in the switch, such as `sexFilterEnabled`, in the state and in
  // the request.
  for (const field of [
    'deviceType',
    'groups',
    'comType',
    'collarAttached',
    'sex',
    'species',
    'networkStatus',
  ] as const) {
    if (state[`${field}FilterEnabled`]) set(request, field, state[field]);
  }
  // One switch governs both fields, yet each is skipped on its own when it holds no value.
  if (state.lastReceptionFilterEnabled) {
    set(request, 'lastReceptionDate', state.lastReceptionDate);
    set(request, 'lastReceptionUnit', state.lastReceptionUnit);
  }
  if (state.deployedOnlyFilterEnabled) request.deployedOnly = true;
}

export function expandMortalityStatusCodes(request: EventFilterRequest, statuses: MortalityStatus[]): void {
  // The expansion builds a new array, so the list held in the form's state does not grow.
  request.mortalityStatusCodes = statuses.includes('MORTALITY_NO_RADIUS')
    ? [...statuses, ...otherDeadStatuses]
    : statuses;
}

export function applyMortalityFilters(request: EventFilterRequest, state: PageFilterState): void {
  if (state.mortalityStatusFilterEnabled && state.mortalityStatus)
    expandMortalityStatusCodes(request, state.mortalityStatus);
  if (state.mortalityTypeFilterEnabled) set(request, 'statusSearch', state.mortalityType);
  if (state.vfEnteredFilterEnabled) set(request, 'vfEntered', state.vfEntered);
  if (state.descriptionFilterEnabled) set(request, 'extendedMessageTypes', state.description);
}

export function applyPositionOptions(request: EventFilterRequest, state: PageFilterState): void {
  // The form says what to hide or show, and the request asks the opposite for two of the flags. An
  // unset switch therefore gives true here and for `doHideSystemLogs`.
  request.showInvalidPositions = !state.hideInvalidPositions;
  request.onlyLocal = state.onlyLocalData ?? false;
  request.doHideSystemLogs = !state.showSystemLog;
  if (!state.coordinatesFilterEnabled) return;
  // A bound of `0` is kept, while blank or unreadable text drops that bound alone.
  for (const bound of coordinateBounds) set(request, bound, optionalNumber(state[bound]));
}
