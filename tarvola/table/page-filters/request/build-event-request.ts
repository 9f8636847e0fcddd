import {
  applyCommonFilters,
  applyItemFilters,
  applyMortalityFilters,
  applyPositionOptions,
  type EventRequestOptions,
} from './field-filters';
import type { EventFilterRequest, PageFilterState } from './page-filter-state';
import { applyTimeFilters } from './time-filters';

/** The order matters: the last-X filter overrides a count that a time filter has set. */
export function buildEventRequest(state: PageFilterState, options: EventRequestOptions = {}): EventFilterRequest {
  const request: EventFilterRequest = { page: 0 };
  applyTimeFilters(request, state);
  applyCommonFilters(request, state, options);
  applyItemFilters(request, state);
  applyMortalityFilters(request, state);
  applyPositionOptions(request, state);
  return request;
}
