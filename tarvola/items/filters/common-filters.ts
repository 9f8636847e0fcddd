/*
 * Builds filter definitions for table columns, each with a title, an input type and a test of one
 * row against the chosen value. The title is also the key under which saved filters keep that
 * value. Builders get at a row through accessor functions, and at facts outside the row, such as
 * its groups, through ItemFilterSources.
 */
import type { ItemDto } from '#common/records/items/item';
import { parseDeviceIdList } from '#web/shared/devices/device-ids';
import { enumToLabel } from '#web/shared/format/enum-labels';
import type { DatatableFilter } from '#web/table/filters/datatable-filter';
import type { DatatableFilterOption } from '#web/table/filters/filter-values';
import { withoutGroup } from '../item/without-group';

export const groupsFilterTitle = 'Groups';

/** What the filters of collars and animals ask about an item beyond its own record. */
export interface ItemFilterSources {
  groupNames: () => readonly string[];
  groupNamesOf: (id: number) => readonly string[];
  isInGroups: (id: number, names: readonly string[]) => boolean;
  isDeployed: (id: number) => boolean;
}

export const namedOptions = (names: readonly string[]) => names.map((name) => ({ label: name, item: name }));
export const enumOptions = (values: readonly string[]) => values.map((item) => ({ label: enumToLabel(item), item }));

/** Keeps the rows whose value is chosen. A stored filter holds null for an option without a value. */
export function choiceFilter<Row>(
  title: string,
  options: readonly DatatableFilterOption[],
  valueOf: (row: Row) => unknown,
): DatatableFilter<Row> {
  // Both sides turn undefined into null, so a chosen null finds rows without a value. Empty
  // strings and zeros stay as they are, and an empty choice matches no row.
  const filter = (row: Row, chosen: readonly unknown[]) =>
    chosen.some((item) => (item ?? null) === (valueOf(row) ?? null));
  return { title, type: 'multi-select', options, filter };
}

export function deviceIdFilter<Row>(deviceIdsOf: (row: Row) => readonly number[]): DatatableFilter<Row> {
  return {
    title: 'Device ID',
    type: 'input',
    options: (text) => parseDeviceIdList(text),
    // One shared id is enough, and a row without device ids never matches.
    filter: (row: Row, ids: number[]) => deviceIdsOf(row).some((id) => ids.includes(id)),
  };
}

export function lastReceptionFilter<Row extends { lastReception?: string }>(): DatatableFilter<Row> {
  return {
    title: 'Last Reception',
    type: 'date',
    filter: ({ lastReception }, { afterDate, beforeDate }) => {
      // A missing date parses to NaN, which fails both comparisons, so such a row passes only
      // while neither bound is set. The bounds are inclusive.
      const time = Date.parse(lastReception ?? '');
      return (!afterDate || time >= Date.parse(afterDate)) && (!beforeDate || time <= Date.parse(beforeDate));
    },
  };
}

export function mortalityFilter<Row>(statusOf: (row: Row) => string | undefined): DatatableFilter<Row> {
  const options = [
    ...namedOptions(['Alive', 'Dead']),
    { label: 'Not Available', item: 'N/A' },
    { label: 'Undefined', item: '' },
  ];
  // A missing status becomes the empty string, because as undefined it would match none of the
  // options.
  return choiceFilter('Mortality Status', options, (row) => statusOf(row) ?? '');
}

export function groupsFilter<Row extends ItemDto>(sources: ItemFilterSources): DatatableFilter<Row> {
  return {
    title: groupsFilterTitle,
    type: 'multi-select',
    options: namedOptions([withoutGroup, ...sources.groupNames()]),
    // The names are alternatives: a row passes if it has no group and that choice is among them,
    // or if it is in one of the named groups.
    filter: ({ id }: Row, names: readonly string[]) =>
      (names.includes(withoutGroup) && sources.groupNamesOf(id).length === 0) || sources.isInGroups(id, names),
  };
}
