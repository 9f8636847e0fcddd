/*
 * Drives the events table through a fake desktop bridge that records the requests for pages and
 * counts, so the tests check what is asked for as well as what is shown. The last tests build the
 * paging state alone, without a component.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { DataChangesService } from '#web/items/cache/data-changes.service';
import { PagedTableState } from '#web/items/events/paging/paged-table-state';
import { setUpItems } from '#web/items/testing/item-test-bed';
import { click, eventually, find, mayWindowClose, render, setInputs, settle, texts } from '#web/shared/testing/screen';
import { columnTexts } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { EventsTableComponent } from './events-table.component';

/**
 * Renders the table for device 5 and returns once the rows are on screen, so the first page
 * request is already recorded when a test starts to click.
 */
async function showEvents(eventType: EventType, rows: AnyEventDto[] = [{ idDevice: 5 }]) {
  const pages: EventRequestDto[] = [];
  const counts: EventRequestDto[] = [];
  fakeDesktopBridge({
    event: {
      // Records the request and answers with a copy, so changes made to the answer cannot reach
      // the test's own rows.
      getByCollar: (_type, request) => (pages.push(request), structuredClone(rows)),
      // A count far above one page keeps "Next page" usable.
      countByCollar: (_type, request) => (counts.push(request), 5000),
    },
  });
  setUpItems();
  const fixture = await render(EventsTableComponent, { eventType, device: { id: 5 } });
  await eventually(() => expect(texts('tr[data-row-idx]')).toHaveLength(rows.length));
  return { fixture, pages, counts };
}

test('each step asks for one page, and another order or device for the first', async () => {
  const { fixture, pages, counts } = await showEvents('Mortality');
  await click('Next page');
  await click(find('#table-header-scts'));
  await click('Next page');
  // The same id under another name must cause no request, so nothing is expected for this step.
  await setInputs(fixture, { device: { id: 5, name: 'renamed' } });
  await setInputs(fixture, { device: { id: 6 } });
  await settle();

  // The new order goes from page 1 back to 0, and so does device 6, which keeps the order by scts.
  expect(pages.map(({ deviceIds, page, orderBy }) => `${deviceIds} ${page} ${orderBy}`)).toEqual([
    '5 0 acquisitionTime',
    '5 1 acquisitionTime',
    '5 0 scts',
    '5 1 scts',
    '6 0 scts',
  ]);
  // Five pages but two counts: only the change of device alters the total.
  expect(counts).toEqual([{ deviceIds: [5] }, { deviceIds: [6] }]);
});

test('new events are asked for without leaving the page that is shown, or its highlighted row', async () => {
  const { pages, counts } = await showEvents('Mortality');
  await click('Next page');
  await click(find('tr[data-row-idx] td'));
  TestBed.inject(DataChangesService).eventsStored();
  await settle();
  // Page 1 is asked for twice, the second time because of the stored events, which also cause the
  // second count.
  expect(pages.map(({ page }) => page)).toEqual([0, 1, 1]);
  expect(counts).toHaveLength(2);
  expect(texts('tr.clicked')).toHaveLength(1);
});

// Applying "Recent" untouched still moves the table from page 1 to page 0.
test('a filter that is applied without a value leads to the first page, too', async () => {
  const { pages } = await showEvents('Mortality');
  await click('Next page');
  await click('Recent');
  await click('Apply');
  expect(pages.map(({ page }) => page)).toEqual([0, 1, 0]);
});

test('the first page is asked for with the filters of the session', async () => {
  const filters = { 'Acq. Time': { mode: 'recent', recent: { value: 2, unit: 'd' } }, 'Last X Records': 5 };
  // The key is the table's unique id for traps with a suffix. It must be stored before rendering,
  // as the very first request has to carry the filters.
  sessionStorage.setItem('details_Trap_tarvola-filter-state', JSON.stringify(filters));
  const { pages } = await showEvents('Trap');

  expect(pages).toMatchObject([{ lastX: 5, orderBy: 'scts', orderDirection: 'desc' }]);
  // Two days make 172,800,000 milliseconds between the two limits.
  expect(Date.parse(pages[0].beforeSCTS ?? '') - Date.parse(pages[0].afterSCTS ?? '')).toBe(2 * 86_400_000);
});

test('a fence event that is no entry is out of bounds', async () => {
  await showEvents(
    'VirtualFence',
    [true, false, undefined].map((vfEntered) => ({ idDevice: 5, vfEntered })),
  );
  // Only true counts as within bounds; false and undefined read the same.
  expect(columnTexts(4)).toEqual(['within bounds', 'out of bounds', 'out of bounds']);
});

/**
 * Gives the state the injection context that it has as a field of a component.
 */
const makeState = () =>
  TestBed.runInInjectionContext(
    () =>
      new PagedTableState(
        () => ({ itemType: 'collar', ids: [5] }),
        () => 'acquisitionTime',
      ),
  );

test('the end is asked about until an export has ended', async () => {
  const mayClose: boolean[] = [];
  async function* read() {
    // Noted in the middle of the export, where closing must not be allowed yet.
    mayClose.push(mayWindowClose());
    yield [];
  }
  const exportOptions = { exportType: 'kml', csvSeparator: ',', isSingleFile: true } as const;
  await makeState().exportAll(read, { exportOptions, datatableConfig: { columns: [] } });
  expect([...mayClose, mayWindowClose()]).toEqual([false, true]);
});

test('a filter and a sort by a display column go back to the first page', () => {
  const state = makeState();
  // No query exists before the page size and the filters are set.
  expect(state.pageQuery()).toBeUndefined();
  state.onSort({ active: 'downloadTs.desktop', direction: 'asc' });
  // Set after the sort, so the page 0 expected below must come from a later step.
  state.pageIndex.set(3);
  state.pageSize.set(50);
  state.filterState.set({ vfEntered: false });
  // The part after the dot is gone from the column name: "downloadTs.desktop" is ordered by
  // "downloadTs".
  expect(state.pageQuery()?.request).toEqual({
    vfEntered: false,
    orderBy: 'downloadTs',
    orderDirection: 'asc',
    page: 0,
    count: 50,
  });
});
