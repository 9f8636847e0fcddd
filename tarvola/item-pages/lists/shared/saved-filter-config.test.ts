/*
 * Checks how deleting a saved filter affects the active one, with a fake bridge that holds three
 * filters in memory and answers a deletion when the test says so.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { StoredDatatableFiltersService } from '#web/items/filters/stored-datatable-filters.service';
import { setUpItems } from '#web/items/testing/item-test-bed';
import { settle } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { savedFilterConfig } from './saved-filter-config';

test('a filter that was picked while another one is deleted stays; a deleted one gives way to the default', async () => {
  let stored = [1, 2, 3].map((id) => ({ id, name: `Filter ${id}`, filter: {} }));
  let answer = Promise.withResolvers<void>();
  // Reads answer at the time of the call, so each deletion waits for the promise that is current
  // then.
  const remove = (id: number) => answer.promise.then(() => void (stored = stored.filter((filter) => filter.id !== id)));
  fakeDesktopBridge({ storedFilter: { get: () => stored, delete: remove } });
  setUpItems();
  const filters = TestBed.inject(StoredDatatableFiltersService);
  const config = TestBed.runInInjectionContext(() => savedFilterConfig('collar'));
  await settle();

  filters.setActiveFilter('collar', 3);
  config().onDeleteSelectionFilter?.(3);
  // Picked while the deletion of filter 3 is still waiting, so the later reload must not reset it.
  filters.setActiveFilter('collar', 2);
  answer.resolve();
  await settle();
  await settle();
  expect(filters.activeFilter('collar')).toBe(2);

  // The first promise is already resolved and would let this deletion through at once.
  answer = Promise.withResolvers();
  config().onDeleteSelectionFilter?.(2);
  answer.resolve();
  await settle();
  await settle();
  // Filters 2 and 3 are deleted, which leaves 1 as the default.
  expect(filters.activeFilter('collar')).toBe(1);
});
