import type { DateTime } from 'luxon';

/** Filter values by filter title. */
export type DatatableFilterValues = Record<string, unknown>;

export interface DatatableFilterChange {
  title: string;
  value: unknown;
}

export interface DatatableFilterOption<Item = unknown> {
  label: string;
  item: Item;
}

/** The picked days themselves lie outside the span: `afterDate` is the end of one, `beforeDate` the start of the other. */
export interface DateFilterValue {
  afterDate?: string;
  beforeDate?: string;
}

export interface SingleDateFilterOptions {
  min?: Date | DateTime | string;
  max?: Date | DateTime | string;
}

export interface FilterUnit {
  label: string;
  /** Base units in one of this unit. */
  factor: number;
}

export interface Bounds {
  min?: number;
  max?: number;
}

/** The most events that a filter for the newest ones may ask for. */
export const maxLastRecords = 999_999;

/** The bounds limit the number as it is displayed, whatever its unit. Without units it is a whole one. */
export interface IntegerFilterOptions extends Bounds {
  prefix?: string;
  suffix?: string;
  /** In ascending order of factor. */
  units?: readonly FilterUnit[];
}

export type MinMaxFilterOptions = Record<string, Bounds & { label?: string }>;
export type MinMaxFilterValue = Record<string, Bounds>;

export type TimeFilterMode = 'utc' | 'lmt' | 'recent';
export type RecentUnit = 'h' | 'd' | 'w' | 'M' | 'y';

export const recentUnits: readonly { unit: RecentUnit; label: string }[] = [
  { unit: 'h', label: 'Hours' },
  { unit: 'd', label: 'Days' },
  { unit: 'w', label: 'Weeks' },
  { unit: 'M', label: 'Months' },
  { unit: 'y', label: 'Years' },
];
/** A count means days until the user picks another unit. */
export const initialRecentUnit: RecentUnit = 'd';

/** The fields of the other modes stay in the value when the mode changes. */
export interface TimeFilterValue {
  mode?: TimeFilterMode;
  start?: string;
  end?: string;
  recent?: { value?: number; unit?: RecentUnit };
}

export interface TimeFilterOptions {
  modes?: readonly TimeFilterMode[];
}

/** False, 0, the empty text and every object count as set; an empty list does not. */
export function isFilterValueSet(value: unknown): boolean {
  return value != null && !(Array.isArray(value) && value.length === 0);
}

export function onlySetValues(values: DatatableFilterValues): DatatableFilterValues {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => isFilterValueSet(value)));
}

/** The order of the titles is free, but that of a list's entries counts. */
export function areFilterValuesEqual(first: DatatableFilterValues, second: DatatableFilterValues): boolean {
  const titles = Object.keys(first);
  return (
    titles.length === Object.keys(second).length &&
    titles.every((title) => title in second && JSON.stringify(first[title]) === JSON.stringify(second[title]))
  );
}

/** Joins values chosen outside the panel to the user's own. Two lists under one title are united. */
export function withExtraValues(
  values: DatatableFilterValues = {},
  extra: DatatableFilterValues = {},
): DatatableFilterValues {
  const joined = Object.entries(onlySetValues(extra)).map(([title, value]) => {
    const own = values[title];
    return [title, Array.isArray(own) && Array.isArray(value) ? [...new Set([...own, ...value])] : value];
  });
  return { ...values, ...Object.fromEntries(joined) };
}

/** The session-storage key of a table's values. A page writes it to have a table open filtered. */
export function filterStateKey(uniqueId: string): string {
  return `${uniqueId}-filter-state`;
}
