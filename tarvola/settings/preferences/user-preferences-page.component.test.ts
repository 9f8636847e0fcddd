/*
 * Drives the whole preferences page through its rendered fields and buttons, with a fake desktop
 * bridge in place of the real one. Most checks compare what reaches the bridge's `setPreferences`:
 * the full record as first argument and the edit alone as second. Some tests replace the bridge's
 * answers midway to hold a save open or refuse it, so the order of serving, clicking and settling
 * matters. The last ones cover stored time spans and the receiver address, which have their own
 * ways out of the page.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { Settings } from 'luxon';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { UserService } from '#web/items/user/user.service';
import { UserPreferencesState } from '#web/items/user/user-preferences.state';
import { EsriService } from '#web/map/esri/esri.service';
import { click, eventually, find, press, render, settle, texts, type } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { esriUrlValidator } from './forms/forwarding-forms';
import { UserPreferencesPageComponent } from './user-preferences-page.component';

/**
 * Matches the attribute as it stands in the DOM. The Dashboard and Map tabs both have a
 * `lastXRecords`, so a test opens the tab it means before it types.
 */
const field = (name: string) => `[formControlName=${name}]`;
const lessThanDays = 'input[maxlength="4"]';
const shownTab = () => texts('[role=tab][aria-selected=true]').join();

// The page and its services use both storages, so a span or a copy left by one test would change
// the next.
beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
  TestBed.configureTestingModule({ providers: frameProviders() });
});

/**
 * The record is set before rendering, so the forms start from it. `preferences` is spread last and
 * can override the defaults, even with `undefined`. The bridge answers with a copy of what it
 * gets, so saves succeed until a test serves something else. `saved` reads the calls anew each
 * time and lists all records so far.
 */
async function openPage(preferences: UserPreferencesDto = {}) {
  const shell = fakeDesktopBridge({ user: { setPreferences: (record) => ({ ...record }) } });
  TestBed.inject(UserPreferencesState).set({ id: 1, mapMostRecentAmount: 50, ...preferences });
  await render(UserPreferencesPageComponent);
  return { shell, saved: () => shell.callsTo('user', 'setPreferences').map(([record]) => record) };
}

/**
 * A tab's content can appear some time after the click, so this waits for an element of it before
 * the test goes on.
 */
async function openTab(label: string, content: string): Promise<void> {
  await click(label);
  await eventually(() => find(content));
  await settle();
}

test('only a change is saved, with the chosen mode alone and whole numbers as numbers', async () => {
  const { saved } = await openPage({ unit: 'w', amount: 3 });
  await click('Apply');
  expect(saved()).toEqual([]);

  // Equal days are refused, so the first Apply saves nothing. Moving From to 1 May mends the span,
  // but "abc" in the days field then keeps the second Apply from saving.
  await type(field('timeSpanFilterFrom'), '2024-05-03');
  await type(field('timeSpanFilterTo'), '2024-05-03');
  expect(texts('mat-error')).toEqual(['Needs to be later than From']);
  await click('Apply');
  await type(field('timeSpanFilterFrom'), '2024-05-01');
  await type(lessThanDays, 'abc');
  await click('Apply');
  expect(saved()).toEqual([]);

  await type(lessThanDays, '14');
  await click('Apply');
  // `unit` and `amount` came from the stored record and are cleared, because the time span is now
  // the chosen mode. The typed "14" arrives as the number 14.
  expect(saved()).toMatchObject([
    {
      id: 1,
      acquisitionTimeAfter: '2024-05-01T00:00:00.000Z',
      acquisitionTimeBefore: '2024-05-03T00:00:00.000Z',
      unit: undefined,
      amount: undefined,
      lastReceptionSmallerXDays: 14,
      oldestMarkerColor: '00ff00',
      oldestMarkerIcon: 1,
    },
  ]);
});

test('a field chooses its mode when it is clicked or gets a value, but not when the Tab key passes it', async () => {
  await openPage({ unit: 'p', amount: 30 });
  const mode = () => find<HTMLInputElement>('input[type=radio]:checked').value;
  // Focusing by script does what the Tab key does: it brings focus without a click or a new value.
  // The mode stays at `last-x`, which the stored unit and amount gave.
  for (const name of ['timeSpanFilterFrom', 'recentFilterAmount', 'recentFilterUnit']) {
    find(field(name)).focus();
    await settle();
    expect(mode()).toBe('last-x');
  }
  // The loop leaves the focus on `recentFilterUnit`, so the arrow key changes that select's value,
  // and a new value does choose the mode.
  await press('ArrowDown');
  expect(mode()).toBe('recent');
  await click(find(field('timeSpanFilterFrom')));
  expect(mode()).toBe('time-span');
  await type(field('lastXRecords'), '20');
  expect(mode()).toBe('last-x');
});

test('each change builds on the one before, also while that is under way, and no older answer is shown', async () => {
  const { shell } = await openPage();
  const answers: PromiseWithResolvers<void>[] = [];
  // Every call adds a promise that the test resolves by hand, so answers can come late or be left
  // out. The fallback to `record` is there for the type only, as the list has just been given an
  // entry.
  const setPreferences = (record: UserPreferencesDto) => {
    answers.push(Promise.withResolvers());
    return answers.at(-1)?.promise.then(() => record) ?? record;
  };
  shell.serve({ user: { setPreferences } });
  const service = TestBed.inject(UserService);
  const known = service.userPreferences();
  for (const change of [{ showMarkers: false }, { animalTableColumns: '3' }, { showMarkers: true }]) {
    service.updatePreferences(change);
  }
  // `chosen` is the record after all three changes. The second call is expected with `showMarkers:
  // false`, since it already contains the first change but not yet the third.
  const chosen = { ...known, showMarkers: true, animalTableColumns: '3' };
  expect(shell.callsTo('user', 'setPreferences')).toEqual([
    [{ ...known, showMarkers: false }, { showMarkers: false }],
    [{ ...chosen, showMarkers: false }, { animalTableColumns: '3' }],
    [chosen, { showMarkers: true }],
  ]);
  // Two newer changes are still waiting when the first answer comes, so the shown preferences stay
  // as they were. The third answer is the newest and is shown, although the second never came.
  answers[0].resolve();
  await settle();
  expect(service.userPreferences()).toEqual(known);
  answers[2].resolve();
  await settle();
  expect(service.userPreferences()).toEqual(chosen);
});

test('what is edited while a save is under way stays, and can be saved next', async () => {
  const { shell, saved } = await openPage();
  const answer = Promise.withResolvers<void>();
  // The answer is held back so that the second field can be typed in while the first save is still
  // open.
  shell.serve({ user: { setPreferences: (record) => answer.promise.then(() => ({ ...record })) } });
  await type(field('lastXRecords'), '20');
  await click('Apply');
  await type(lessThanDays, '14');
  answer.resolve();
  await settle();
  expect(find<HTMLInputElement>(lessThanDays).value).toBe('14');
  // Three clicks on Apply give two records: the middle one sends the later edit on top of the
  // saved amount, and the last finds nothing left to save.
  await click('Apply');
  await click('Apply');
  expect(saved()).toMatchObject([{ amount: 20 }, { amount: 20, lastReceptionSmallerXDays: 14 }]);
});

test('what another computer has changed replaces all but the edited fields, which alone are the edit', async () => {
  const { saved, shell } = await openPage({ detailPositionCount: 5 });
  await type(lessThanDays, '14');
  // Plays the part of another computer: the map amount goes from 50 to 60 and the position count
  // from 5 to 6, while the typed 14 is not yet saved.
  TestBed.inject(UserPreferencesState).set({ id: 1, mapMostRecentAmount: 60, detailPositionCount: 6 });
  await settle();
  await click('Apply');
  expect(saved()).toMatchObject([{ lastReceptionSmallerXDays: 14, mapMostRecentAmount: 60, detailPositionCount: 6 }]);
  await type(field('lastXRecords'), '20');
  await click('Apply');
  const span = { acquisitionTimeAfter: undefined, acquisitionTimeBefore: undefined };
  // The strict comparison tells a missing key from one that is `undefined`. The first edit may
  // hold nothing but the days, while the second must name both span bounds as `undefined` to clear
  // them.
  expect(shell.callsTo('user', 'setPreferences').map(([, edit]) => edit)).toStrictEqual([
    { lastReceptionSmallerXDays: 14 },
    { ...span, unit: 'p', amount: 20 },
  ]);
});

test('a reload during a save does not bring the old values back', async () => {
  const { shell } = await openPage();
  // The save never gets an answer, and the reload returns a record without the days field. If that
  // record were taken as it is, the typed 14 would vanish.
  shell.serve({ user: { setPreferences: () => new Promise(() => undefined), getPreferences: () => ({ id: 1 }) } });
  await type(lessThanDays, '14');
  await click('Apply');
  TestBed.inject(UserService).load();
  await settle();
  expect(find<HTMLInputElement>(lessThanDays).value).toBe('14');
});

test('a span begins with its first day, also where the clock skips midnight', async () => {
  // On this day the clocks in Santiago go from 00:00 straight to 01:00, so a local midnight does
  // not exist. The bound is expected at midnight UTC of the chosen day, whatever the zone. The
  // default zone is global to Luxon and is put back even if the test fails.
  Settings.defaultZone = 'America/Santiago';
  onTestFinished(() => void (Settings.defaultZone = 'system'));
  const { saved } = await openPage();
  await click(find('input[value=time-span]'));
  await type(field('timeSpanFilterFrom'), '2026-09-06');
  await click('Apply');
  expect(saved()).toMatchObject([{ acquisitionTimeAfter: '2026-09-06T00:00:00.000Z' }]);
});

test('a span with only one day is shown again', async () => {
  // There is no `acquisitionTimeBefore`; one bound has to be enough to bring back the time-span
  // mode.
  await openPage({ acquisitionTimeAfter: '2024-05-01T00:00:00.000Z' });
  expect(find<HTMLInputElement>(field('timeSpanFilterFrom')).value).toBe('2024-05-01');
  expect(find<HTMLInputElement>('input[value=time-span]').checked).toBe(true);
});

test('an error on another tab blocks the save and comes into view; Reset drops the edits', async () => {
  const { saved } = await openPage();
  // The faulty field is on the shown tab, so Apply stays there and shows the error. Reset then
  // brings back 10, the value for a user without a stored amount.
  await type(field('lastXRecords'), '');
  await click('Apply');
  expect([shownTab(), ...texts('mat-error')]).toEqual(['Dashboard', 'cannot be empty']);
  await click('Reset');
  expect([find<HTMLInputElement>(field('lastXRecords')).value, ...texts('mat-error')]).toEqual(['10']);

  await openTab('Map', 'quillmark-map-preferences');
  // Now the fault is on Map while the shown Dashboard is valid and edited. Apply has to switch to
  // Map and must not save the Dashboard's 20 by itself.
  await type(field('lastXRecords'), '');
  await openTab('Dashboard', 'quillmark-dashboard-preferences');
  await type(field('lastXRecords'), '20');
  await click('Apply');
  expect(shownTab()).toBe('Map');
  expect(saved()).toEqual([]);
});

test('the dashboard is saved for a user who has never set a map filter', async () => {
  // Overrides the 50 that `openPage` sets by default, so the map filter has no stored amount.
  const { saved } = await openPage({ mapMostRecentAmount: undefined });
  await type(field('lastXRecords'), '20');
  await click('Apply');
  expect(saved()).toMatchObject([{ unit: 'p', amount: 20 }]);
});

test('a new zone moves the stored local-time spans, but only once it is saved', async () => {
  // `utcMode` is a local-time span, with one bound under the key ending in `Date` and one under
  // the plain key, as both are read. `sctsMode` is not a local-time span, so its odd `x` has to
  // survive untouched.
  const span = {
    utcMode: 'time-span-lmt',
    lmtFromDate: '2024-05-01',
    lmtTo: '2024-05-03',
    sctsMode: 'time-span',
    sctsFrom: 'x',
  };
  const storedSpan = () => JSON.parse(sessionStorage.getItem('filters-form-map') ?? '');
  const storedCopy = () => TestBed.inject(LocalStorageService).get('dashboard-preferences');
  sessionStorage.setItem('filters-form-map', JSON.stringify(span));
  const { shell } = await openPage();
  await openTab('Timezone', 'quillmark-timezone-picker');
  await click(find('input[value=custom]'));
  await type('quillmark-timezone-picker input', 'Tokyo');
  await click('Apply');
  // "Tokyo" is not a zone name, so the error shows and nothing is sent.
  expect([...texts('mat-error'), ...shell.calls]).toEqual(['Unknown time zone. Choose one from the list.']);
  await type('quillmark-timezone-picker input', 'Asia/Tokyo');

  // A refused save must leave both the stored span and the local copy alone.
  shell.serve({ user: { setPreferences: () => Promise.reject(new Error('refused')) } });
  await click('Apply');
  expect([storedSpan(), storedCopy()]).toEqual([span, null]);

  shell.serve({ user: { setPreferences: (record) => ({ ...record }) } });
  await click('Apply');
  await eventually(() => expect(storedCopy()).toContain('Asia/Tokyo'));
  // Tokyo is nine hours ahead of UTC: 1 May 00:00 becomes 30 April 15:00, and the end of 3 May,
  // 23:59:59.999, becomes 14:59:59.999 of the same day.
  expect(storedSpan()).toEqual({ ...span, utcFrom: '2024-04-30T15:00:00.000Z', utcTo: '2024-05-03T14:59:59.999Z' });
});

test('a receiver address stays on screen while it is typed, and only then is it sent', async () => {
  const { shell } = await openPage();
  const { esri } = TestBed.inject(EsriService);
  const address = (name: string) => `https://${name}.arcgis.com/a/b/receiver/c`;
  esri.set({ url: address('old') });
  await openTab('Data Forwarding', 'section');
  await click('Edit Esri Url');
  await type('section:last-child input', address('new'));
  // The stored address changes while the user is typing. The field must keep "new", and Apply must
  // send that one alone.
  esri.set({ url: address('other') });
  await settle();
  expect(find<HTMLInputElement>('section:last-child input').value).toBe(address('new'));
  await click('Apply');
  expect(shell.callsTo('esri', 'changeEsriProjectUrl')).toEqual([[address('new')]]);
});

test('a malformed receiver address is named and not sent', async () => {
  const { shell } = await openPage();
  await openTab('Data Forwarding', 'section');
  await type('section:last-child input', 'https://example.org');
  await click('Apply');
  expect(texts('mat-error')).toEqual(['Invalid ESRI URL format.']);
  expect(shell.calls).toEqual([]);
});

// Letter case does not matter, but the scheme must be https, two path segments must come before
// `receiver`, and one after it. A trailing slash or space fails, and so does a host that merely
// contains `arcgis.com`.
test.each([
  ['HTTPS://A-1.ARCGIS.COM/a/b/RECEIVER/c', true],
  ['http://a.arcgis.com/a/b/receiver/c', false],
  ['https://a.arcgis.com/a/receiver/c', false],
  ['https://a.arcgis.com/a/b/receiver/c/', false],
  ['https://a.arcgis.com/a/b/receiver/c ', false],
  ['https://a.arcgis.com.example.org/a/b/receiver/c', false],
])('%s is a receiver address: %s', (address, isValid) => {
  expect(new FormControl(address, esriUrlValidator).valid).toBe(isValid);
});
