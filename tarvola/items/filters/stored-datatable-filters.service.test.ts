/*
 * Tests the stored filters service together with the active state in local storage, over a fake
 * desktop bridge and a small item cache. The table of cases checks which ids a saved filter keeps.
 * The other tests follow active groups, renamed groups, a repeated load and a failed fetch.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { StoredFilterDto } from '#common/records/account/stored-filter';
import { checkLocalStorageVersion } from '#web/core/storage/storage-version';
import { settle } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { refuse, setUpItems } from '../testing/item-test-bed';
import { UserService } from '../user/user.service';
import type { FilterKind } from './saved-filters';
import { StoredDatatableFiltersService } from './stored-datatable-filters.service';

/**
 * Shared by collar 1 and animal 7 and without an end date, so both count as deployed, while
 * collars 2 and 3 and animal 8 don't.
 */
const deployments = [{ id: 1, animalId: 7, collarId: 1, startDate: '2020-01-01T00:00:00.000Z' }];

/**
 * Collar 3 is in neither group and has no mortality status, which the combined case below relies
 * on. Injecting the service starts the fetches, so they have to settle before a test reads the
 * filters.
 */
async function setUp(get: () => StoredFilterDto[]) {
  const shell = fakeDesktopBridge({ storedFilter: { get } });
  const { cache } = setUpItems({
    collar: [
      { id: 1, deployments, lastReception: '2024-05-01T00:00:00Z', lastPositionMortalityStatus: 'NOTHING_DETECTED' },
      { id: 2, networkStatus: 'ACTIVATED', airtimeNetworkStatusChangeRequested: 'DEACTIVATED' },
      { id: 3, networkStatus: 'ACTIVATED' },
    ],
    collarGroup: [
      { id: 1, name: 'North', membersIds: [1] },
      { id: 2, name: 'South', membersIds: [2] },
    ],
    animal: [{ id: 7, deployments, animalSex: 'MALE' }, { id: 8 }],
  });
  const filters = TestBed.inject(StoredDatatableFiltersService);
  await settle();
  return { shell, filters, cache };
}

// An empty list and a null count as unset and keep everything. In the combined case, the empty
// mortality status leaves collars 2 and 3, the groups leave 1 and 3, and both together leave 3.
// The reception bound equals the date of collar 1, which shows that it is inclusive.
test.each<[FilterKind, StoredFilterDto['filter'], number[]]>([
  ['collar', { 'Device ID': [], 'Deployed Only': null }, [1, 2, 3]],
  ['collar', { 'Network Status': ['changeRequested'] }, [2]],
  ['collar', { 'Last Reception': { afterDate: '2024-05-01T00:00:00.000Z' } }, [1]],
  ['collar', { 'Mortality Status': [''], Groups: ['Without group', 'North'] }, [3]],
  ['collar', { 'Deployed Only': true }, [1]],
  ['animal', { 'Collar Attached': false }, [8]],
  ['animal', { Sex: [null] }, [8]],
  ['animal', { 'Device ID': [1] }, [7]],
])('%s filter %j keeps %j', async (kind, filter, ids) => {
  const { filters } = await setUp(() => [{ id: 1, name: 'Test', filter }]);
  expect([...filters.getIdsBySavedSelectionFilter(kind, 1)]).toEqual(ids);
});

test('active groups widen a saved filter, but not its count', async () => {
  const { filters } = await setUp(() => [
    { id: 1, name: 'Last Reception in the north', filter: { Groups: ['North'] } },
  ]);
  // One name is repeated and one belongs to no group, so a single South remains to be stored.
  filters.setActiveGroupValues('collar', ['South', 'Gone', 'South']);
  expect(localStorage.getItem('selectedStatusFilter')).toBe('{"groups":["South"]}');
  // North comes from the saved filter and South from the active groups, so the members of both
  // pass. The label still counts collar 1 alone.
  expect([...filters.getIdsByEffectiveSelectionFilter('collar', 1)]).toEqual([1, 2]);
  expect(filters.selectedFilterLabel('collar')).toBe('Reception in the no... (1)');
  filters.setActiveGroupValues('collar', []);
  // With neither a filter nor a group active, the entry is removed rather than stored empty.
  expect(localStorage.getItem('selectedStatusFilter')).toBeNull();
});

test('an active group that has been renamed hides nothing', async () => {
  const { filters, cache } = await setUp(() => []);
  // With the group cache cleared, South can't be checked and is kept. Once the groups are back
  // without that name, it no longer counts, and all three collars pass.
  cache.collarGroup.clearCache();
  filters.setActiveGroupValues('collar', ['South']);
  expect(filters.activeGroupValues('collar')).toEqual(['South']);
  cache.collarGroup.addAllToCache([{ id: 2, name: 'Far south', membersIds: [2] }]);
  expect(filters.activeGroupFilterValues('collar')).toEqual({});
  expect([...filters.getIdsByActiveGroupFilter('collar')]).toEqual([1, 2, 3]);
});

test('the saved filters and the active one stay while they load again', async () => {
  const { filters } = await setUp(() => [{ id: 1, name: 'One', filter: {} }]);
  filters.setActiveFilter('collar', 1);
  filters.loadFilters('COLLARS');
  // Nothing settles between the load and this line, so the expectation sees the state while the
  // new fetch is still under way.
  expect([filters.activeFilter('collar'), filters.savedSelectionFilters('collar')]).toMatchObject([1, [{ id: 1 }]]);
});

test('the stored active filter outlasts a failed fetch, and gives way to the default one once it is gone', async () => {
  checkLocalStorageVersion();
  localStorage.setItem('selectedStatusFilter', '{"filter":5,"groups":[]}');
  localStorage.setItem('selectedStatusFilterAnimal', '{broken');
  const { shell, filters } = await setUp(() => refuse('busy'));
  // The refused fetch leaves no list to check against, so id 5 stays although nothing confirms it.
  expect(filters.activeFilter('collar')).toBe(5);

  const stored = [
    { id: 1, name: 'One', filter: {} },
    { id: 2, name: 'All', filter: {}, defaultFilter: true },
  ];
  shell.serve({
    storedFilter: { get: () => stored },
    user: {
      getPreferences: () => ({ id: 3, mapProvider: 2, acquisitionTimeAfter: '2024' }),
      setPreferences: (sent) => sent,
    },
  });
  TestBed.inject(UserService).updatePreferences({ amount: 0 });
  await settle();
  expect(TestBed.inject(UserService).userPreferences()).toMatchObject({
    id: 3,
    mapProvider: 2,
    amount: 0,
    oldestMarkerColor: '00ff00',
    acquisitionTimeAfter: '2024',
  });
  // The new list has no filter 5, so the flagged filter 2 takes its place in storage too. The test
  // itself never asks for a reload after the refusal.
  expect(localStorage.getItem('selectedStatusFilter')).toBe('{"filter":2,"groups":[]}');
  // The unreadable entry for animals counts as no active filter.
  expect(filters.activeFilter('animal')).toBeUndefined();
});
