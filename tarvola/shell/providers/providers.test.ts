import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, test } from 'vitest';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { UserPreferencesState } from '#web/items/user/user-preferences.state';
import { UserService } from '#web/items/user/user.service';
import { eventually } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { frameProviders } from '../testing/frame-providers';
import { AppDesktopFrontendProviderService } from './app-desktop-frontend-provider.service';
import { DatatableColumnPreferenceService } from './datatable-column-preference.service';

beforeEach(() => {
  localStorage.clear();
  TestBed.configureTestingModule({ providers: frameProviders() });
});

test.each([
  { table: 'collars_tarvola', keys: ['collarTableColumns'] },
  { table: 'details_Activity_tarvola', keys: ['activitiesTableColumns'] },
  { table: 'Trap_tarvola', keys: ['trapTableColumns'] },
  { table: 'traps_tarvola', keys: [] },
])('the columns of $table are mirrored to $keys', ({ table, keys }) => {
  const shell = fakeDesktopBridge();
  TestBed.inject(UserPreferencesState).set({ id: 1 });
  TestBed.inject(DatatableColumnPreferenceService).set(table, { visibleColumns: [3, 1] });
  const sent = shell.callsTo('user', 'setPreferences').flatMap(([record]) => Object.entries(record));
  expect(sent.filter(([, value]) => value === '3;1').map(([key]) => key)).toEqual(keys);
});

test("local columns, which may be another user's, give way to the preferences, while the page size stays", async () => {
  fakeDesktopBridge();
  const store = TestBed.inject(DatatableColumnPreferenceService);
  const stored = () => firstValueFrom(store.get('collars_tarvola'));
  store.set('collars_tarvola', { visibleColumns: [9], pageSize: 50 });
  expect(await stored()).toEqual({ visibleColumns: [9], pageSize: 50 });
  TestBed.inject(UserPreferencesState).set({ collarTableColumns: '1;;3' });
  expect(await stored()).toEqual({ visibleColumns: [1, 3], pageSize: 50 });
  TestBed.inject(UserPreferencesState).set({});
  expect(await stored()).toEqual({ visibleColumns: [], pageSize: 50 });
});

test("a compact view chosen while the preferences load leaves the user's own columns alone, which are then shown", async () => {
  const answer = Promise.withResolvers<UserPreferencesDto>();
  const shell = fakeDesktopBridge({ user: { getPreferences: () => answer.promise } });
  TestBed.inject(UserService).load();
  const store = TestBed.inject(DatatableColumnPreferenceService);
  const settings = firstValueFrom(store.get('animals_tarvola'));
  store.set('animals_tarvola', { compactMode: true });
  answer.resolve({ animalTableColumns: '7;2' });
  expect(await settings).toEqual({ visibleColumns: [7, 2], compactMode: true });
  expect(shell.callsTo('user', 'setPreferences')).toEqual([]);
});

test('viewing downloaded logs opens their table on that collar and those hours', async () => {
  TestBed.inject(AppDesktopFrontendProviderService).onViewData(12, 'COLLAR_LOGS', 3);
  await eventually(() => expect(TestBed.inject(Router).url).toBe('/events/collarLog'));
  expect(TestBed.inject(TreeSelectionService).selection()).toEqual([12]);
  expect(JSON.parse(sessionStorage.getItem('CollarLog_tarvola-filter-state') ?? '')).toEqual({
    'Download Time': { mode: 'recent', recent: { value: 3, unit: 'h' } },
    'Show System Log': true,
  });
});
