/*
 * Keeps the active saved filter and group names in local storage under a key that the caller
 * chooses.
 */
import { memberOf } from '#web/shared/objects/member-of';

export interface ActiveFilterState {
  /** The id of the active saved filter. */
  filter?: number;
  groups: string[];
}

/** Whatever cannot be read counts as not set. */
export function readActiveFilterState(key: string): ActiveFilterState {
  const stored = parse(localStorage.getItem(key));
  // Each part is checked alone: a filter of "3" is dropped while groups of ["a", 5] still give
  // ["a"].
  const filter = memberOf(stored, 'filter');
  const groups = memberOf(stored, 'groups');
  return {
    filter: typeof filter === 'number' ? filter : undefined,
    groups: Array.isArray(groups) ? groups.filter((name) => typeof name === 'string') : [],
  };
}

export function writeActiveFilterState(key: string, state: ActiveFilterState): void {
  // Only undefined counts as no filter, so an id of 0 is stored.
  if (state.filter === undefined && state.groups.length === 0) localStorage.removeItem(key);
  else localStorage.setItem(key, JSON.stringify(state));
}

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return undefined;
  }
}
