/*
 * Drives a whole table through its rendered page: the tests click, type and then check the visible
 * rows, the labels or the callbacks of the page. The first part goes through the kinds of filter
 * and the values they report. The rest covers the Apply button with session storage, the matching
 * of saved filters against the current values, and the dialog of a narrow window. The same four
 * rows and mostly the `even` filter serve throughout, so a filtered table is told by its row count
 * or ids.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { MobileService } from '#web/core/services/mobile.service';
import { click, control, eventually, find, setInputs, settle, texts, type } from '#web/shared/testing/screen';
import { stringToNumberArrayFilterConverter } from '../filter-controls/filter-converters';
import { columnTexts, showTable, tableProviders } from '../testing/table-screen';
import type { DatatableFilter, DatatableFilterConfig } from './datatable-filter';

const rows = [1, 2, 3, 4].map((id) => ({ id }));
type Row = (typeof rows)[number];
const columns = [{ fieldName: 'id' }];
/**
 * Keeps rows 2 and 4. Opening a boolean filter by its header is enough to set it to true, which is
 * why several tests just call `toggle`.
 */
const even: DatatableFilter<Row> = { type: 'boolean', title: 'Even', filter: ({ id }) => id % 2 === 0 };
const show = (filter: DatatableFilterConfig<Row>) => showTable({ columns, filter }, rows);
const toggle = () => click(find('quillmark-filter-header h3'));
/**
 * The option may appear some time after the list was asked for, so its control is awaited before
 * the click.
 */
const choose = async (label: string) => {
  await eventually(() => control(label));
  // A list that has just opened takes no pick until it has been drawn once.
  await settle();
  await click(label);
};
/**
 * The item is false on purpose: a falsy choice must still count as a set value.
 */
const options = [{ label: 'No', item: false }];
const units = [
  { label: 'Hours', factor: 1 },
  { label: 'Days', factor: 24 },
];

beforeEach(() => {
  TestBed.configureTestingModule({ providers: tableProviders });
});

const title = 'Filter';
// In each case `edit` runs on a filter that has just been opened, and `value` is what the page
// must have been told last.
test.each<{ filter: DatatableFilter<Row>; edit: () => Promise<unknown>; value: unknown }>([
  {
    filter: { title, type: 'input', options: stringToNumberArrayFilterConverter },
    // The text is turned into numbers once the apply control is clicked; the words between them
    // are dropped.
    edit: () => type('.filter-body input', '12, 15 und 17 x').then(() => click('click to apply the filter')),
    value: [12, 15, 17],
  },
  { filter: { title, type: 'multi-select', options }, edit: () => choose('No'), value: [false] },
  { filter: { title, type: 'single-select', options }, edit: () => choose('No'), value: false },
  {
    filter: { title, type: 'date' },
    // The first field is the "after" side, so the value is the last millisecond of the picked day
    // and that day itself stays outside the span.
    edit: () => type('.filter-body input', '2024-05-01'),
    value: { afterDate: '2024-05-01T23:59:59.999Z' },
  },
  {
    filter: { title, type: 'single-date' },
    // Unlike the span above, a single date stands for the start of its day.
    edit: () => type('.filter-body input', '2024-05-01'),
    value: '2024-05-01T00:00:00.000Z',
  },
  {
    filter: { title, type: 'integer', options: { max: 10, units } },
    // 15 is cut to the maximum of 10 as displayed. The unit in use has factor 1, so 10 is also the
    // value; in days it would be 240.
    edit: () => type('.filter-body input', '15'),
    value: 10,
  },
  {
    filter: { title, type: 'minMax', options: { height: { max: 90 } } },
    // A maximum of 3 below the minimum of 5 raises the alert and is not reported, so the last
    // value still holds the minimum alone.
    edit: async () => {
      await type('.filter-body input', '5');
      await type('.group > :last-child input', '3');
      expect(texts('[role="alert"]')).toEqual(['Min > Max']);
    },
    value: { height: { min: 5 } },
  },
  {
    filter: { title, type: 'time' },
    // No unit is picked, so the count of 3 gets the initial unit `d`.
    edit: () => click('Recent').then(() => type('.count input', '3')),
    value: { mode: 'recent', recent: { value: 3, unit: 'd' } },
  },
  {
    filter: { title, type: 'process-id' },
    edit: async () => {
      await type('.filter-body input', 'P-');
      // The request need not be out right after typing, so expecting it is repeated until it is.
      const lookup = await eventually(() => TestBed.inject(HttpTestingController).expectOne(() => true));
      // The answer holds a duplicate and an entry without an id, and the one usable id must still
      // be pickable.
      lookup.flush([{ fakturaId: 'P-1' }, { fakturaId: 'P-1' }, {}]);
      await choose('P-1');
    },
    value: ['P-1'],
  },
])('a $filter.type filter gives its value, and none once it is closed', async ({ filter, edit, value }) => {
  const onChange = vi.fn();
  await show({ filters: [{ ...filter, onChange }] });
  await toggle();
  await edit();
  expect(onChange).toHaveBeenLastCalledWith(value);
  // Closing a filter by its header also clears it, hence the final undefined.
  await toggle();
  expect(onChange).toHaveBeenLastCalledWith(undefined);
  expect(find('.filter-body').hidden).toBe(true);
});

test('a number may be emptied in order to type another one, which is made whole', async () => {
  const onChange = vi.fn();
  // The default value makes the filter start open, so no `toggle` is needed.
  await show({ filters: [{ type: 'integer', title, defaultValue: 3, options: { min: 1 }, onChange }] });
  await type('.filter-body input', '');
  // `lastCall` is the argument list, so this means one undefined argument. The field is empty but
  // must stay visible for the next number.
  expect([onChange.mock.lastCall, find('.filter-body').hidden]).toEqual([[undefined], false]);
  await type('.filter-body input', '2.5');
  await type('.filter-body input', '-3');
  // 2.5 loses its fraction and becomes 2, and -3 is raised to the minimum of 1.
  expect(onChange.mock.calls.slice(-2)).toEqual([[2], [1]]);
});

test('a stored choice of the option without a value keeps its label', async () => {
  const choices = [{ label: 'Undefined', item: undefined }];
  // JSON has no undefined: a list holding it is stored as `[null]`, so null has to find the option
  // whose item is undefined.
  await show({ filters: [{ type: 'multi-select', title, options: choices, defaultValue: [null] }] });
  expect(texts('mat-chip-row')).toEqual(['Undefined']);
});

test('edits wait for "Apply", outlast a rebuilt configuration and come back from the session', async () => {
  const filter = { filters: [even], hasApplyButton: true, saveStateInSession: true };
  const { fixture } = await show(filter);
  await toggle();
  // The copied configuration is a new object with equal content, as when a page rebuilds it; the
  // waiting edit must survive that.
  await setInputs(fixture, { datatableConfig: { uniqueId: 'test', columns, filter: { ...filter } } });
  // The filter is switched on in the panel, yet all rows remain until Apply.
  expect(columnTexts(0)).toHaveLength(4);
  await click('Apply');
  expect(columnTexts(0)).toEqual(['2', '4']);
  fixture.destroy();

  // A second table with the same configuration starts filtered, which can come from the session
  // alone because the first one is destroyed.
  await show(filter);
  expect(columnTexts(0)).toEqual(['2', '4']);
  await click('Reset');
  expect(columnTexts(0)).toHaveLength(4);
});

test('a saved filter follows the values, and is renamed to a free name only', async () => {
  const callbacks = {
    onSelectionFilterChange: vi.fn(),
    onEditSelectionFilter: vi.fn(),
    onDeleteSelectionFilter: vi.fn(),
  };
  const selectionFilters = [
    { id: 1, label: 'All (4)', storageName: 'All', filterValues: {}, defaultFilter: true },
    { id: 2, label: 'Pairs (2)', storageName: 'Pairs', filterValues: { Even: true } },
  ];
  // The page's callbacks are mocks and the held id stays 1, so what follows shows the panel going
  // by the values and not by that id.
  await show({ filters: [even], selectionFilters, selectedSelectionFilter: 1, ...callbacks });
  expect(control('Default Filter')).toHaveProperty('disabled', true);
  await toggle();
  await settle();
  // Switching `even` on gives exactly the values of the second saved filter, so it is reported
  // without being picked.
  expect(callbacks.onSelectionFilterChange).toHaveBeenLastCalledWith(2);

  await click('Edit Filter');
  // Names are compared trimmed and without regard to case, so this collides with the stored name
  // "All", not with the label "All (4)".
  await type('.form input', ' all ');
  expect(control('Save')).toHaveProperty('disabled', true);
  await type('.form input', 'Twos');
  await click('Save');
  expect(callbacks.onEditSelectionFilter).toHaveBeenCalledWith({
    id: 2,
    name: 'Twos',
    filterValues: { Even: true },
    showOnDashboard: false,
  });
  await click('Edit Filter');
  await click('Delete');
  expect(callbacks.onDeleteSelectionFilter).toHaveBeenCalledWith(2);

  await click(find('table-datatable-saved-filter-select mat-select'));
  await click('All (4)');
  // The picked filter has no values, so `even` is switched off and the rows return.
  expect(columnTexts(0)).toHaveLength(4);
});

// First, two filters have equal values and the held one wins. Second, the page adds `Even`: filter
// 2 matches by its own values and goes before filter 1, which matches with the page's help. Third,
// the values are `Odd` and `Even`, which no filter has alone, so filter 4 matches together with
// the page's part.
test.each([
  { held: 3, shown: 'Also pairs (2)', id: 3, extraFilterValues: undefined },
  { held: 1, shown: 'Pairs (2)', id: 2, extraFilterValues: { Even: true } },
  { held: 4, shown: 'Odd (2)', id: 4, extraFilterValues: { Even: true } },
])('the select and the star are about "$shown" while the page holds $held', async ({ held, shown, id, ...config }) => {
  const onDeleteSelectionFilter = vi.fn();
  const odd: DatatableFilter<Row> = { type: 'boolean', title: 'Odd', filter: ({ id }) => id % 2 === 1 };
  const selectionFilters = [
    { id: 2, label: 'Pairs (2)', filterValues: { Even: true } },
    { id: 3, label: 'Also pairs (2)', filterValues: { Even: true } },
    { id: 1, label: 'All (4)', filterValues: {} },
    { id: 4, label: 'Odd (2)', filterValues: { Odd: true } },
  ];
  const filter = { filters: [even, odd], selectionFilters, selectedSelectionFilter: held, onDeleteSelectionFilter };
  await show({ ...filter, ...config });
  expect(texts('table-datatable-saved-filter-select mat-select')).toEqual([shown]);
  await click('Edit Filter');
  await click('Delete');
  expect(onDeleteSelectionFilter).toHaveBeenCalledWith(id);
});

// The page's part covers the values of all three saved filters, so the current values are the
// page's own list whichever filter is held. None may count as chosen, or the star would offer to
// edit it instead of saving a new one.
test.each([1, 2, 3])('what the page adds can be saved as a filter, whichever it holds (%s)', async (held) => {
  const onSaveSelectionFilter = vi.fn();
  const ids: DatatableFilter<Row> = { type: 'multi-select', title: 'Ids', options: [{ label: 'One', item: 1 }] };
  const selectionFilters = [
    { id: 1, label: 'All (4)', filterValues: {}, defaultFilter: true },
    { id: 2, label: 'One (1)', filterValues: { Ids: [1] } },
    { id: 3, label: 'Three (1)', filterValues: { Ids: [3] } },
  ];
  const filter = { selectionFilters, selectedSelectionFilter: held, extraFilterValues: { Ids: [1, 3] } };
  await show({ filters: [ids], onSaveSelectionFilter, ...filter });
  const shown = () => texts('table-datatable-saved-filter-select mat-select');
  expect(shown()).toEqual(['Select saved filter']);
  await click(find('table-datatable-saved-filter-select mat-select'));
  await click('All (4)');
  // Picking a filter without values changes nothing, as the page adds its list again.
  expect(shown()).toEqual(['Select saved filter']);
  await click('Save Filter');
  await type('.form input', 'Odd');
  await click('Save');
  expect(onSaveSelectionFilter).toHaveBeenCalledWith({
    name: 'Odd',
    filterValues: { Ids: expect.arrayContaining([1, 3]) },
    showOnDashboard: false,
  });
});

test('the dialog of a narrow window shows the values of the saved filter that the page falls back to', async () => {
  // Makes the window count as narrow, so the filters open in a dialog.
  vi.spyOn(TestBed.inject(MobileService), 'isOn').mockReturnValue(true);
  const all = { id: 1, label: 'All (4)', filterValues: {}, defaultFilter: true };
  const pairs = { id: 2, label: 'Pairs (2)', filterValues: { Even: true } };
  const { fixture } = await show({ filters: [even], selectionFilters: [all, pairs], selectedSelectionFilter: 2 });
  const isSwitchedOn = () => find('table-datatable-filter-dialog [role=switch]').getAttribute('aria-checked');
  await click('Toggle filters: 1');
  await eventually(() => expect(isSwitchedOn()).toBe('true'));

  // The held filter is gone from the list and the page falls back to the one without values, so
  // the open dialog must switch `even` off.
  const filter = { filters: [even], selectionFilters: [all], selectedSelectionFilter: 1 };
  await setInputs(fixture, { datatableConfig: { uniqueId: 'test', columns, filter } });
  await eventually(() => expect(isSwitchedOn()).toBe('false'));
});

test('the page learns which saved filter the dialog of a narrow window shows as chosen', async () => {
  vi.spyOn(TestBed.inject(MobileService), 'isOn').mockReturnValue(true);
  const onSelectionFilterChange = vi.fn();
  const selectionFilters = [{ id: 2, label: 'Pairs (2)', filterValues: { Even: true } }];
  await show({ filters: [{ ...even, defaultValue: true }], selectionFilters, onSelectionFilterChange });
  await click('Toggle filters: 1');
  // The page never takes over the reported id here, so this also checks that the report is not
  // repeated.
  await eventually(() => expect(onSelectionFilterChange).toHaveBeenCalledExactlyOnceWith(2));
});
