/*
 * Checks the sorting, searching and cell text of table rows with small tables of cases. The search
 * cases pass their text through `convertNumberList` first, so they cover both steps together.
 */
import { expect, test } from 'vitest';
import { datatableTooltip, datatableValue } from '../config/column-values';
import { convertNumberList } from '../header/search/search-text';
import { searchRows } from './search-rows';
import { sortRows } from './sort-rows';

/**
 * Mixes numbers, numeric text, empty values and letters that differ only in case. Equal keys such
 * as `b` and `B` must keep this order in both directions.
 */
const mixed = ['10', '9', undefined, '', 'b', 'B', 3];

test.each([
  { keys: mixed, direction: 'asc', sorted: [undefined, '', 3, '9', '10', 'b', 'B'] },
  { keys: mixed, direction: 'desc', sorted: ['b', 'B', '10', '9', 3, undefined, ''] },
  { keys: [3.5, -5, 3.25, -10], direction: 'asc', sorted: [-10, -5, 3.25, 3.5] },
  { keys: mixed, direction: '', sorted: mixed },
] as const)('sorts $keys "$direction"', ({ keys, direction, sorted }) => {
  const rows = sortRows(
    keys.map((key) => ({ key })),
    { active: 'key', direction },
    [],
  );
  expect(rows.map(({ key }) => key)).toEqual(sorted);
});

// A trailing comma leaves an empty term, which matches every row. The word `secret` finds nothing,
// because its column is left out of the search.
test.each([
  { text: 'WOLF, 12', found: [7, 12] },
  { text: '12 ', found: [12] },
  { text: '7 and 30', found: [7, 30] },
  { text: 'wolf,', found: [7, 12, 30] },
  { text: 'secret', found: [] },
])('the search "$text" finds $found', ({ text, found }) => {
  const rows = [{ id: 7, name: 'Wolf' }, { id: 12 }, { id: 30, note: 'secret' }];
  const columns = [{ fieldName: 'id' }, { fieldName: 'name' }, { fieldName: 'note', disableStandardSearch: true }];
  expect(searchRows(rows, convertNumberList(text), columns).map(({ id }) => id)).toEqual(found);
});

// `ellipsis` overrides `trim`: the text stays whole and the hover repeats it. With `trim` alone,
// the hover appears only if something was cut off.
test.each([
  { column: { compactModeSize: 5, compactModeFloatNumber: true }, value: 12.5, shown: '___12.5', hover: '' },
  { column: { compactModeSize: 5 }, value: 12.5, shown: '_12.5', hover: '' },
  { column: { trim: 3 }, value: 'Bison', shown: 'Bis...', hover: 'Bison' },
  { column: { trim: 5 }, value: 'Bison', shown: 'Bison', hover: '' },
  { column: { trim: 3, ellipsis: true }, value: 'Bison', shown: 'Bison', hover: 'Bison' },
  { column: { ellipsis: true }, value: null, shown: '', hover: '' },
])('a compact column $column shows $value as $shown', ({ column, value, shown, hover }) => {
  const definition = { fieldName: 'value', ...column };
  // Padding uses no-break spaces, shown here as underscores. A size of 5 gives `_12.5`, and the
  // float option makes it two characters wider.
  expect(datatableValue({ value }, definition, true).replaceAll('\u00a0', '_')).toBe(shown);
  expect(datatableTooltip({ value }, definition)).toBe(hover);
});
