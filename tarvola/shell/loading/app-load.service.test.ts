/*
 * Tests of the start, reload and synchronisation against a fake desktop shell that records its
 * calls and can emit events. Each test overrides the answers it needs with serve, triggers a
 * service, and then checks the recorded calls or the text on screen. Two helpers deal with timing:
 * eventually waits for something to happen, while settle gives unwanted effects time to show
 * before a check that they did not.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import * as L from 'leaflet';
import { beforeEach, expect, test, vi } from 'vitest';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { BaseLayerSets } from '#web/map/library/base-layer-sets';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { click, eventually, settle, texts } from '#web/shared/testing/screen';
import { fakeDesktopBridge, type FakeShell } from '#web/testing/fake-bridges';
import { frameProviders } from '../testing/frame-providers';
import { AppLoadService } from './app-load.service';
import { getRegion } from './map-script.service';

/**
 * The order is part of the expectation, as toEqual compares position by position. Animals come
 * first because a local host requests them before the dashboard has answered.
 */
const kinds = ['animal', 'collar', 'trap', 'dropOff', 'camera', 'collarGroup', 'animalGroup', 'trapGroup'];

const snackbar = { info: vi.fn(), error: vi.fn(), success: vi.fn() };
let shell: FakeShell;
/**
 * Takes the first argument of each recorded getAll call, so a kind requested twice would appear
 * twice.
 */
const loadedKinds = () => shell.callsTo('item', 'getAll').map(([kind]) => kind);

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [frameProviders(), { provide: SnackbarService, useValue: snackbar }] });
  // The spies are shared by all tests, so calls from an earlier one must be forgotten. Of the
  // three, info is the only one that is checked.
  snackbar.info.mockClear();
  shell = fakeDesktopBridge({
    item: { getAll: () => [], getDashboardCollars: () => [] },
    app: { isOfflineMode: () => true, netIsOnline: () => true, getLatestSyncUploadLimitReachedCollarIds: () => [] },
  });
});

test('the other collections wait until the dashboard has answered, also with a failure', async () => {
  // Stays pending until the test rejects it, which holds the dashboard in its loading state.
  const dashboard = Promise.withResolvers<never>();
  shell.serve({ item: { getDashboardCollars: () => dashboard.promise } });
  TestBed.inject(AppLoadService).init();
  // Gives the other collections a chance to load too early, which the next line would reveal.
  await settle();
  expect(loadedKinds()).toEqual(['animal']);

  dashboard.reject(new Error('broken'));
  await eventually(() => expect(loadedKinds()).toEqual(kinds));
});

test('F5 fetches all that the start has fetched again, under the open page; the map key is asked for until it arrives', async () => {
  const router = TestBed.inject(Router);
  // Opened before init, so that there is a page with a query that the reload has to preserve.
  await router.navigateByUrl('/collars/12?tab=map');
  TestBed.inject(AppLoadService).init();
  await eventually(() => expect(loadedKinds()).toEqual(kinds));

  // A set, since what matters is which reads happen and not how often.
  const readings = () => new Set(shell.calls.map(([name]) => name).filter((name) => name.includes('.get')));
  const atStart = readings();
  // Emptied in place, so that everything counted from here on belongs to the reload.
  shell.calls.length = 0;
  // The key gets an answer only now. The request at the start had failed, which left the map
  // script free to ask again.
  shell.serve({ app: { gmak: () => ({ k: 'key' }) } });
  shell.emit('app', 'onReload');
  await eventually(() => expect(loadedKinds()).toEqual(kinds));
  // Lists reads of the start that the reload left out. Additional reads during the reload are
  // allowed.
  expect([...atStart.difference(readings())]).toEqual([]);
  await settle();
  expect(router.url).toBe('/collars/12?tab=map');

  shell.emit('app', 'onSwitchToOnline');
  // The one call came from the reload. Going online adds none, because the script is already on
  // its way.
  expect(shell.callsTo('app', 'gmak')).toHaveLength(1);
});

test('the next map that opens asks again for a map script that has failed, but not for one on its way', async () => {
  shell.serve({ app: { gmak: () => ({ k: 'key' }) } });
  // A function, because querySelectorAll returns a fixed list that does not follow later changes.
  const scripts = () => document.head.querySelectorAll('script');
  const openMap = () => TestBed.inject(BaseLayerSets).of(L.map(document.createElement('div')));
  // The document outlives a single test, so scripts added by earlier ones have to go.
  scripts().forEach((script) => script.remove());
  TestBed.inject(AppLoadService).init();
  // Opened while the key request from init is under way, so this must not lead to a second script.
  openMap();
  await eventually(() => expect(scripts()).toHaveLength(1));
  // The error handler removes the script synchronously, so the next check needs no waiting.
  scripts()[0].dispatchEvent(new Event('error'));
  expect(scripts()).toHaveLength(0);
  openMap();
  await eventually(() => expect(scripts()).toHaveLength(1));
  // One request from init and one from the second map. The first map made none.
  expect(shell.callsTo('app', 'gmak')).toHaveLength(2);
});

test.each([
  { failure: 'api get to /web/events failed with error: reject.', reloaded: kinds },
  { failure: 'already synchronizing', reloaded: [] },
])(
  'a synchronisation that fails with "$failure" reloads $reloaded.length collections',
  async ({ failure, reloaded }) => {
    shell.serve({ app: { sync: () => Promise.reject(new Error(failure)) } });
    TestBed.inject(DesktopService).sync();
    // Needed for the case with no reload: an empty list would match at once, before a wrong reload
    // could show itself.
    await settle();
    await eventually(() => expect(loadedKinds()).toEqual(reloaded));
  },
);

test("the shell's state and its upload limit reach the user", async () => {
  shell.serve({ app: { getLatestSyncUploadLimitReachedCollarIds: () => [17, 18] } });
  const desktop = TestBed.inject(DesktopService);
  // Subscribing precedes loading, in the same order as in AppLoadService.
  desktop.subscribe();
  desktop.load();
  await eventually(() => expect(snackbar.info).toHaveBeenCalledWith('The app is offline. Synchronize ↻ to go online.'));
  await settle();
  expect(texts('desktop-uploadlimit-dialog p')).toEqual([
    'Some data for collars 17, 18 was not uploaded and is only available locally.',
  ]);
  expect(desktop.isShellOffline()).toBe(true);
  shell.emit('app', 'onSwitchToOnline');
  expect(desktop.isShellOffline()).toBe(false);
});

test('what the cloud has not taken over stays in its dialog until it is closed; what comes meanwhile follows', async () => {
  // Plays the shell's store of notices, which the functions below read and shorten.
  let notices = [{ title: 'Animal Freya', text: 'You may not do this.' }];
  const removeWorkNotices = (read: typeof notices) =>
    void (notices = notices.filter(({ title }) => !read.some((notice) => notice.title === title)));
  shell.serve({ app: { getWorkNotices: () => notices, removeWorkNotices } });
  const desktop = TestBed.inject(DesktopService);
  desktop.subscribe();
  desktop.load();
  const shown = () => texts('desktop-work-notices-dialog strong');
  await eventually(() => expect(shown()).toEqual(['Animal Freya']));
  notices = [...notices, { title: 'Deployment of Sif', text: '' }];
  shell.emit('app', 'onWorkNotice');
  await settle();
  // The new notice is in the store, but the open dialog keeps its content. Both are still stored,
  // as nothing has been confirmed.
  expect([shown(), notices.length]).toEqual([['Animal Freya'], 2]);

  // Confirms only the notice that was shown, so the store goes from two to one, and the second Ok
  // empties it.
  await click('Ok');
  await eventually(() => expect(shown()).toEqual(['Deployment of Sif']));
  await click('Ok');
  await eventually(() => expect([shown(), notices]).toEqual([[], []]));
});

test('a language names its region, or implies one', () => {
  // "de-AT" carries its region, while "de" gets DE through maximize. "no language" is not a valid
  // tag, so Intl.Locale throws and the result is undefined.
  expect(['de-AT', 'de', '', 'no language'].map(getRegion)).toEqual(['AT', 'DE', undefined, undefined]);
});
