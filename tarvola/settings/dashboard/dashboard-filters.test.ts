/*
 * Runs the dashboard filters against stored filters and a small set of items, starting from an
 * active filter that the dashboard does not offer. It checks the labels and counts, the
 * replacement filter, the selected records and the tree selection together.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { MobileService } from '#web/core/services/mobile.service';
import { StoredDatatableFiltersService } from '#web/items/filters/stored-datatable-filters.service';
import { setUpItems } from '#web/items/testing/item-test-bed';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { eventually } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { DashboardFilters } from './dashboard-filters';

test('an active filter that is not on the dashboard gives way to the first that is', async () => {
  // Filter 1 lacks `showOnDashboard`, so only 2 and 3 are offered, and with no default among them
  // 2 comes first.
  const filters = [
    { id: 1, name: 'A', filter: {} },
    { id: 2, name: 'Last Reception by GSM', filter: { 'Com Type': ['GSM'] }, showOnDashboard: true },
    { id: 3, name: 'C', filter: {}, showOnDashboard: true },
  ];
  fakeDesktopBridge({ storedFilter: { get: () => filters } });
  setUpItems({ collar: [{ id: 5, comType: 'GSM' }, { id: 7 }], animal: [{ id: 70 }] });
  const stored = TestBed.inject(StoredDatatableFiltersService);
  const tree = TestBed.inject(TreeSelectionService);
  // The stored filters arrive asynchronously, and the active one should be set only once they are
  // there.
  await eventually(() => expect(stored.savedSelectionFilters('collar')).toHaveLength(3));
  stored.setActiveFilter('collar', 1);
  tree.setSelection([5, 70]);
  // This width counts as narrow, which shortens `Reception` to `Recp` in the label.
  TestBed.inject(MobileService).windowWidth.set(800);

  // The class calls `inject` in its field initialisers, so it must be created in an injection
  // context.
  const dashboard = TestBed.runInInjectionContext(() => new DashboardFilters('collar'));
  // Runs the pending effect that swaps the active filter.
  TestBed.tick();

  // Only collar 5 has the type GSM, which gives 1; the empty filter C matches both collars, which
  // gives 2.
  expect(dashboard.filters().map(({ label, count }) => `${label} ${count}`)).toEqual(['Recp by GSM 1', 'C 2']);
  expect(stored.activeFilter('collar')).toBe(2);
  expect(dashboard.dataIds()).toEqual([5]);
  // Collar 5 leaves the selection while animal 70 stays, because only the collar part is cleared.
  expect(tree.selection()).toEqual([70]);
});
