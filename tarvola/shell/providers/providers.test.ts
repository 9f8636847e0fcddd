/*
 * Checks that columns chosen for a table reach the user's preferences and come back from them, and
 * that a request to view logs opens the right page. Three places hold state here: a faked desktop
 * bridge, the preferences in `UserPreferencesState` and the browser's storage. A test fills some
 * of them, then reads what the store answers, what the bridge was sent or where the router went.
 * The table tests fake the bridge before they inject a service.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, test } from 'vitest';
import { currentlyLoggedInUserKey } from '#web/core/storage/storage-version';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { UserPreferencesState } from '#web/items/user/user-preferences.state';
import { eventually } from '#web/shared/testing/screen';
import type { TableSettings } from '#web/table/columns/datatable-column-storage.service';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { frameProviders } from '../testing/frame-providers';
import { AppDesktopFrontendProviderService } from './app-desktop-frontend-provider.service';
import { DatatableColumnPreferenceService } from './datatable-column-preference.service';

beforeEach(() => {
  // The signed-in user's key outlives a test and would decide in the next one whose columns count
  // as the user's own.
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
  // A sent record may hold other entries too, so the columns are found by their value: [3, 1] is
  // joined to "3;1" in the order chosen. `traps_tarvola` has no preference key, so nothing with
  // that value may be sent.
  const sent = shell.callsTo('user', 'setPreferences').flatMap(([record]) => Object.entries(record));
  expect(sent.filter(([, value]) => value === '3;1').map(([key]) => key)).toEqual(keys);
});

test('the preferred columns win over those of this computer, which stand for whoever has chosen them', async () => {
  fakeDesktopBridge();
  const store = TestBed.inject(DatatableColumnPreferenceService);
  const preferences = TestBed.inject(UserPreferencesState);
  const columns = async () => (await firstValueFrom(store.get('collars_tarvola')))?.visibleColumns;
  localStorage.setItem(currentlyLoggedInUserKey, 'Me@example.org');
  store.set('collars_tarvola', { visibleColumns: [9], pageSize: 50 });
  // Only the case differs from the name under which the columns were stored. Both are put in lower
  // case before they are compared, so the columns still belong to this user.
  localStorage.setItem(currentlyLoggedInUserKey, 'me@example.org');
  expect(await columns()).toEqual([9]);
  // The doubled separator leaves an empty part, which must be dropped: as a number it would become
  // column 0.
  preferences.set({ collarTableColumns: '1;;3' });
  expect(await columns()).toEqual([1, 3]);
  preferences.set({});
  expect(await columns()).toEqual([9]);

  localStorage.setItem(currentlyLoggedInUserKey, 'colleague@example.org');
  // Without columns in the change, no owner is written. The stored columns stay those of the
  // former user and are withheld, while the page size of 50 is shared.
  store.set('collars_tarvola', { compactMode: true });
  expect(await columns()).toBeUndefined();
  expect(await firstValueFrom(store.get('collars_tarvola'))).toMatchObject({ pageSize: 50, compactMode: true });
});

test('late preferences bring the columns of an open table, unless the user has changed them meanwhile', () => {
  // The promise never settles, so both tables are opened before there are preferences and go on
  // waiting for them.
  fakeDesktopBridge({ user: { getPreferences: () => new Promise(() => undefined) } });
  const store = TestBed.inject(DatatableColumnPreferenceService);
  const answers: [string, TableSettings['visibleColumns']][] = [];
  for (const table of ['collars_tarvola', 'animals_tarvola']) {
    store.get(table).subscribe((settings) => answers.push([table, settings?.visibleColumns]));
  }
  store.set('animals_tarvola', { visibleColumns: [9] });
  answers.length = 0;
  TestBed.inject(UserPreferencesState).set({ collarTableColumns: '1;3', animalTableColumns: '1;3' });
  // `toObservable` emits from an effect, which runs only with this tick.
  TestBed.tick();
  expect(answers).toEqual([['collars_tarvola', [1, 3]]]);
});

test('columns whose save is under way win over the preferred ones', async () => {
  fakeDesktopBridge({ user: { setPreferences: () => new Promise(() => undefined) } });
  TestBed.inject(UserPreferencesState).set({ collarTableColumns: '1;3' });
  const store = TestBed.inject(DatatableColumnPreferenceService);
  // The save never ends. Preferred columns go before stored ones, so [9] can come out only if the
  // preferences no longer answer "1;3".
  store.set('collars_tarvola', { visibleColumns: [9] });
  expect(await firstValueFrom(store.get('collars_tarvola'))).toMatchObject({ visibleColumns: [9] });
});

test('viewing downloaded logs opens their table on that collar and those hours', async () => {
  TestBed.inject(AppDesktopFrontendProviderService).onViewData(12, 'COLLAR_LOGS', 3);
  await eventually(() => expect(TestBed.inject(Router).url).toBe('/events/collarLog'));
  expect(TestBed.inject(TreeSelectionService).selection()).toEqual([12]);
  // The 3 passed above becomes a span of three hours. A missing entry fails as well, because an
  // empty text is not valid JSON.
  expect(JSON.parse(sessionStorage.getItem('CollarLog_tarvola-filter-state') ?? '')).toEqual({
    'Download Time': { mode: 'recent', recent: { value: 3, unit: 'h' } },
    'Show System Log': true,
  });
});
