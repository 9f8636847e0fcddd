/*
 * Draws real tables and checks which component fills a cell and which row that component is bound
 * to. One test loads the registry's components, takes their selectors and compares them by
 * position with the elements in a one-row table, before and after the compact mode is toggled. The
 * other scrolls through a thousand rows and clicks a cell that was not drawn at the start.
 */
import { reflectComponentType } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import { click, find, settle } from '#web/shared/testing/screen';
import type { DatatableColumn } from '../config/datatable-column';
import { showTable, tableProviders } from '../testing/table-screen';
import { cellRegistry, type DatatableCellComponentName } from './cell-registry';
import type { DatatableColumnComponent } from './column-component';

interface Row {
  id: number;
}

// The compiler does not spread this many names over the members of the union.
const withoutInputs = (name: DatatableCellComponentName) => ({ name }) as DatatableColumnComponent<Row>;

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [...tableProviders, { provide: LoggedInUserService, useValue: {} }] });
});

test('every name draws its own component, in both row heights', async () => {
  const names = Object.keys(cellRegistry) as DatatableCellComponentName[];
  const componentOf = (name: DatatableCellComponentName): DatatableColumnComponent<Row> =>
    name === 'MultiRoleSelectorComponent'
      ? { name, input: { row: () => ({ userName: 'ann' }), item: () => 'collar' } }
      : withoutInputs(name);
  // Promise.all keeps the order of `names`, and the columns are built from the same list, so the
  // selector at position n belongs to the column at position n.
  const types = await Promise.all(
    names.map(async (name) => reflectComponentType<unknown>(await cellRegistry[name].load())),
  );
  const columns = names.map((name) => ({ fieldName: name, component: componentOf(name) }));
  const { table } = await showTable<Row>({ columns }, [{ id: 1 }]);
  const drawn = () =>
    [...document.querySelectorAll('td[data-col-idx]')].map((cell) => cell.firstElementChild?.localName);

  expect(drawn()).toEqual(types.map((type) => type?.selector));
  table.columnService.toggleCompactMode();
  await settle();
  expect(drawn()).toEqual(types.map((type) => type?.selector));
}, 60_000);

test('a cell that scrolls into view reads from its own row and reports it', async () => {
  const clicks: unknown[] = [];
  const column: DatatableColumn<Row> = {
    fieldName: 'id',
    component: {
      name: 'DatatableStringWithActionComponent',
      input: { value: ({ id }) => `Open ${id}`, key: ({ id }) => `key ${id}` },
      output: { cellActionClick: ({ key }, row) => clicks.push([key, row]) },
    },
  };
  await showTable(
    { columns: [column] },
    Array.from({ length: 1000 }, (_, id) => ({ id })),
  );
  const viewport = find('#innerVirtualScrollViewport');
  // This scrolls to 26000 pixels. The event is dispatched by hand so that the listeners run before
  // `settle`.
  viewport.scrollTop = 500 * 52;
  viewport.dispatchEvent(new Event('scroll'));
  await settle();
  await click('Open 503');
  // Ids equal the array index. Key and row must both come from 503, and a second entry would mean
  // a doubled click.
  expect(clicks).toEqual([['key 503', { id: 503 }]]);
});
