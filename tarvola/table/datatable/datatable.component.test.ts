/*
 * Drives the table through its rendered page: a test shows a table with a configuration and rows,
 * clicks, types or swaps the rows, and then compares cells, headings, reported page events and the
 * selection. The selection is read from the injected service, not from the table, because it lives
 * outside the component. Providers are set up anew before each test, and a test that stores or
 * mocks something does so before it shows the table concerned.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { TimeService } from '#web/shared/dates/time.service';
import { click, emitted, eventually, find, setInputs, settle, texts, type } from '#web/shared/testing/screen';
import { DatatableColumnStorageService, type TableSettings } from '../columns/datatable-column-storage.service';
import type { DatatableColumn } from '../config/datatable-column';
import type { DatatableFilterValues } from '../filters/filter-values';
import { TableSelectionService } from '../selection/table-selection.service';
import { columnTexts, showTable, tableProviders } from '../testing/table-screen';

/**
 * An id is one more than its index, so expected ids can be worked out: page index 9 at size 25
 * starts with 9 * 25 + 1 = 226.
 */
const rows = Array.from({ length: 250 }, (_, index) => ({ id: index + 1, name: `Wolf ${index + 1}` }));
type Wolf = (typeof rows)[number];
const columns: DatatableColumn<Wolf>[] = [
  { fieldName: '#', columnId: 0, component: { name: 'DatatableCheckboxComponent' } },
  { fieldName: 'id', columnId: 1 },
  { fieldName: 'name', columnId: 2 },
  { fieldName: 'time.desktop', columnId: 3 },
];
const internal = { internal: true };
const selected = () => TestBed.inject(TableSelectionService).selectionSignal();

beforeEach(() => {
  TestBed.configureTestingModule({ providers: tableProviders });
});

test('select-all covers all pages; paging and searching clear the selection', async () => {
  // The ids are ticked in the order given, 7 then 3, while the rows moved to the top keep the
  // order of the data, 3 then 7.
  const select = { key: 'id', initial: [7, 3] };
  const { pages } = await showTable(
    { columns, select, pagination: internal, search: { ...internal, expand: true } },
    rows,
  );
  expect([columnTexts(1).slice(0, 3), selected()]).toEqual([
    ['3', '7', '1'],
    [7, 3],
  ]);
  expect(columnTexts(1).length).toBeLessThan(25);
  await click(find('th input'));
  expect(selected()).toHaveLength(250);
  // The page index stays 0 here, so the ticks go because 25 is less than the size before.
  await click(find('mat-paginator mat-select'));
  await click('25');
  expect(selected()).toEqual([]);
  await click(find('th input'));

  // 250 rows at 25 a page make ten pages, so 99 is brought down to the last one, index 9.
  await type('.page-number input', '99');
  expect([columnTexts(1)[0], pages.at(-1), selected()]).toEqual([
    '226',
    { pageIndex: 9, pageSize: 25, length: 250 },
    [],
  ]);
  // The blank separates two terms, and a row that matches either is kept. The search begins on the
  // last page, so the hits appear only because the page goes back to the first.
  await type('table-datatable-search input', '123 234 ');
  await eventually(() => expect(columnTexts(1)).toEqual(['123', '234']));
});

test('a table whose rows become fewer stays within its last page', async () => {
  const { fixture, pages } = await showTable({ columns, pagination: internal }, rows);
  await type('.page-number input', '3');
  // At 100 rows a page, typing 3 led to index 2. With 101 rows two pages are left, so the table
  // moves to index 1, which holds row 101 alone.
  await setInputs(fixture, { data: rows.slice(0, 101) });
  expect([columnTexts(1), pages.at(-1)?.pageIndex]).toEqual([['101'], 1]);
  // No rows make zero pages, yet the index stops at 0 and the field still reads 1.
  await setInputs(fixture, { data: [] });
  expect([find<HTMLInputElement>('.page-number input').value, pages.at(-1)?.pageIndex]).toEqual(['1', 0]);
});

test('a row that leaves the table loses its tick, but not while the table loads', async () => {
  const { fixture } = await showTable({ columns, select: { key: 'id' } }, rows.slice(0, 4));
  const service = TestBed.inject(TableSelectionService);
  const selection = () => [selected(), service.singleSelectionSignal()];
  service.selectMultiple([1, 2, 3]);
  // The empty rows of a loading table must not count as rows that left, or a reload would lose the
  // ticks. Once it is done only id 1 is missing, and just that tick goes.
  await setInputs(fixture, { data: [], isLoading: true });
  await setInputs(fixture, { data: rows.slice(1, 4), isLoading: false });
  expect(selection()).toEqual([[2, 3], undefined]);
  await setInputs(fixture, { data: rows.slice(2, 4) });
  expect(selection()).toEqual([[3], 3]);
  // The click makes row 4 the single selection. When row 3 leaves, its tick goes, but the single
  // selection stays because its row is still there.
  await click(find('[data-row-idx="1"] td:last-child'));
  await setInputs(fixture, { data: rows.slice(3, 4) });
  expect(selection()).toEqual([[], 4]);
});

test('the ticks go with a change of the filters, but not with their order', async () => {
  const filters = ['One', 'Two'].map((title) => ({ title, type: 'boolean' as const }));
  const { table } = await showTable<Wolf>({ columns, select: { key: 'id' }, filter: { filters } }, rows.slice(0, 4));
  const ticksAfter = async (values: DatatableFilterValues) => {
    table.filterService.activeFilters.set(values);
    await settle();
    return selected();
  };
  // Set before anything is ticked, because going from no values to these is itself a change that
  // clears the ticks.
  await ticksAfter({ Two: true, One: true });
  TestBed.inject(TableSelectionService).selectMultiple([1, 2]);
  expect(await ticksAfter({ One: true, Two: true })).toEqual([1, 2]);
  expect(await ticksAfter({ One: true, Two: false })).toEqual([]);
});

test('a server-side table reports its wishes, and scrolls up once the new rows are there', async () => {
  // The size has to be stored before the table is created, since the first page event already
  // carries it.
  TestBed.inject(LocalStorageService).set('columns-test', { pageSize: 50 });
  const { fixture, table, pages } = await showTable({ columns }, rows.slice(0, 50), {
    dataCount: Number.MAX_SAFE_INTEGER,
  });
  expect(pages).toEqual([{ pageIndex: 0, pageSize: 50 }]);
  expect(texts('.mat-mdc-paginator-range-label')).toEqual(['1 – 50 of unknown']);
  const sorts = emitted(table.tableSort);
  await click(find('#table-header-id'));
  await click(find('#table-header-id'));
  expect([sorts.at(-1), columnTexts(1)[0]]).toEqual([{ active: 'id', direction: 'desc' }, '1']);

  const viewport = find('#innerVirtualScrollViewport');
  viewport.scrollTop = 500;
  // The old rows stay on screen after the click, so the scroll position must remain at 500 until
  // the next page arrives.
  await click('Next page');
  expect([pages.at(-1)?.pageIndex, viewport.scrollTop]).toEqual([1, 500]);
  await setInputs(fixture, { data: rows.slice(50, 100) });
  expect(viewport.scrollTop).toBe(0);
});

test('the column choice and compact mode come back; unreadable settings count as none', async () => {
  // A lone brace is not valid JSON, so reading the settings fails; the spy below silences one
  // logged error.
  TestBed.inject(LocalStorageService).set('columns-test', '{', false);
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  const config = { columns, showCompactModeIcon: true };
  const { fixture } = await showTable(config, rows);
  await click('Toggle compact view');
  await click('Edit columns');
  await eventually(async () => {
    await click('Hide all');
    expect(texts('th')).toEqual(['', 'Id']);
  });
  expect(texts('.column.hidden')).toEqual(['Name']);
  // Column state lives in a service that each table provides for itself, so the second table can
  // know the choice only from what was stored.
  fixture.destroy();

  await showTable(config, rows);
  expect([texts('th'), find('table-datatable-body').className]).toEqual([['', 'Id'], 'compact']);
});

test.each([
  ['Restore default', ['', 'Id', 'Time', 'Time [LMT]', 'Name']],
  ['Hide all', ['', 'Id', 'Time [LMT]']],
])('"%s" chooses no column away that is not on offer', async (button, headings) => {
  const times = [
    { fieldName: 'time', columnId: 4 },
    { fieldName: 'time.lmt', headerName: 'Time [LMT]', columnId: 5 },
  ];
  const config = { columns: [columns[0], columns[1], ...times, columns[2]] };
  const showsLocalTime = vi.spyOn(TestBed.inject(TimeService), 'shouldShowLocalTime').mockReturnValue(false);
  const { fixture } = await showTable(config, rows);
  await click('Edit columns');
  await eventually(() => click(button));
  expect(texts('th')).toEqual(headings.filter((heading) => !heading.includes('LMT')));
  fixture.destroy();

  // The local-time column was not on offer when the button was clicked, so even "Hide all" must
  // not have removed it: the second table shows '', Id and Time [LMT].
  showsLocalTime.mockReturnValue(true);
  await showTable(config, rows);
  expect(texts('th')).toEqual(headings);
});

test('columns can be neither edited nor dragged before the stored ones are there, and follow later ones', async () => {
  // A subject in place of the store lets the test decide when the settings arrive, and send them
  // twice.
  const stored = new Subject<TableSettings>();
  vi.spyOn(TestBed.inject(DatatableColumnStorageService), 'get').mockReturnValue(stored);
  await showTable({ columns }, rows);
  // Counts the edit button and the draggable headings together, so 0 means that neither way of
  // changing the columns is open yet.
  const editors = () => document.querySelectorAll('#edit-columns, th.cdk-drag:not(.cdk-drag-disabled)').length;
  expect(editors()).toBe(0);
  stored.next({ visibleColumns: [2] });
  await settle();
  expect([texts('th'), editors()]).toEqual([['', 'Name'], 2]);
  stored.next({ visibleColumns: [1] });
  await settle();
  expect(texts('th')).toEqual(['', 'Id']);
});

test('an editable cell holds the whole value, and a cut one shows it on hover', async () => {
  const onEdit = vi.fn();
  await showTable<Wolf>({ columns: [{ fieldName: 'name', trim: 3, editable: ({ id }) => id === 1, onEdit }] }, rows);
  // Leaving the field unchanged still reports its text. If the input held the cut text, this would
  // overwrite the name with "Wol...".
  find('td input').dispatchEvent(new Event('blur'));
  expect(onEdit).toHaveBeenCalledWith(rows[0], 'Wolf 1');
  find('[data-row-idx="1"] td').dispatchEvent(new MouseEvent('mousemove', { bubbles: true }));
  await settle();
  expect([columnTexts(0)[1], texts('.hover-box')]).toEqual(['Wol...', ['Wolf 2']]);
});

test("a right click offers the row's actions", async () => {
  const onClick = vi.fn();
  const rowActions = [
    { label: 'Open', onClick },
    { label: 'Remove', onClick, doHide: ({ id }: Wolf) => id === 2 },
  ];
  await showTable({ columns, rowActions }, rows);
  // Index 1 is the row with id 2, for which "Remove" is hidden.
  find('[data-row-idx="1"]').dispatchEvent(new MouseEvent('contextmenu'));
  await settle();
  expect(texts('[role="menuitem"]')).toEqual(['Open']);
  await click('Open');
  expect(onClick).toHaveBeenCalledExactlyOnceWith(rows[1]);
});
