/*
 * Drives the router through the application's routes and, for the guards, through small route
 * tables made for one case. The tests compare the address, the title, the collections requested
 * from the faked bridge and the dialogs on screen after a navigation. Tests of the real table call
 * `router()` without an argument; those about leaving a page pass their own routes and need a
 * rendered page, because the guard questions the component itself.
 */
import { Location } from '@angular/common';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Title } from '@angular/platform-browser';
import { Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { expect, test } from 'vitest';
import { DeviceConnectionService } from '#web/local/page/device-connection.service';
import { connectedCollar } from '#web/local/testing/connected-devices';
import { esriOAuthReturnUrlKey } from '#web/map/esri/auth/esri-sign-in';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { click, eventually, settle, texts } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { frameProviders } from '../testing/frame-providers';
import { appRoutes } from './app.routes';
import { openDialogGuard, unsavedConfigurationGuard } from './guards';

/**
 * Configures the test bed, so it must come before anything is injected from it.
 */
function router(routes = appRoutes): Router {
  TestBed.configureTestingModule({ providers: frameProviders(routes) });
  return TestBed.inject(Router);
}

// The matcher takes a single segment in any case, so "/unsubscribe/extra" falls through to the
// dashboard, as does the callback without a stored address. "/collars/groups" must reach the group
// page rather than a collar with the id "groups", and it loads two collections.
test.each([
  { address: '/Unsubscribe', title: 'Unsubscribe', loads: [] },
  { address: '/unsubscribe/extra', title: 'Dashboard', loads: [] },
  { address: '/esri-callback', title: 'Dashboard', loads: [] },
  { address: '/events/collarLog', title: 'Log Events', loads: [] },
  { address: '/collars/groups', title: 'Collar Groups', loads: ['collarGroup', 'collar'] },
  { address: '/collar/12', title: 'Collars', loads: ['collar'] },
  { address: '/dropOffs/3', title: 'Drop Offs', loads: ['dropOff'] },
])('$address opens $title after loading $loads', async ({ address, title, loads }) => {
  const shell = fakeDesktopBridge({ item: { getAll: () => [] } });
  await router().navigateByUrl(address);
  expect(TestBed.inject(Title).getTitle()).toBe(title);
  expect(shell.callsTo('item', 'getAll').map(([kind]) => kind)).toEqual(loads);
});

test('a page opens although its collection fails to load, and a loaded collection is not asked for again', async () => {
  const shell = fakeDesktopBridge();
  const pages = router();
  // The bridge serves no items yet. The resolver turns the failure into `false`, which is mere
  // route data and does not stop the navigation.
  expect(await pages.navigateByUrl('/animals/1')).toBe(true);
  shell.serve({ item: { getAll: () => [] } });
  await pages.navigateByUrl('/animals/2');
  await pages.navigateByUrl('/animals/3');
  // Each new id runs the resolver again. The two calls are the failed one and its repetition for
  // "/animals/2"; "/animals/3" finds the collection loaded.
  expect(shell.callsTo('item', 'getAll')).toHaveLength(2);
});

test('the ArcGIS callback returns once to the stored address', async () => {
  // The value is stored as JSON, hence the inner quotes.
  sessionStorage.setItem(esriOAuthReturnUrlKey, '"/map?layer=1"');
  const pages = router();
  await pages.navigateByUrl('/esri-callback?code=1');
  expect(pages.url).toBe('/map?layer=1');
  expect(sessionStorage.getItem(esriOAuthReturnUrlKey)).toBeNull();
});

/**
 * A page that always has unsaved changes. It has no `discardConfiguration`, which the guard treats
 * as optional.
 */
@Component({ template: '' })
class EditedPage {
  hasUnsavedConfiguration = () => true;
}

test.each([
  { answer: 'Cancel', address: '/local' },
  { answer: 'Confirm', address: '/map' },
])('leaving unsaved changes with $answer ends on $address', async ({ answer, address }) => {
  const pages = router([
    { path: 'local', component: EditedPage, canDeactivate: [unsavedConfigurationGuard] },
    { path: 'map', children: [] },
  ]);
  // The harness renders the page in an outlet. Without a component instance the guard would have
  // nothing to ask and would let the user go.
  await RouterTestingHarness.create('/local');
  // Not awaited yet, because the navigation stays open until the question is answered.
  const leaving = pages.navigateByUrl('/map');
  await eventually(() => expect(texts('h2')).toEqual(['Unsaved Changes']));
  await click(answer);
  await leaving;
  expect(pages.url).toBe(address);
});

test('"Back" leaves the page as it is beneath a dialog that stays open', async () => {
  const page = { path: '', canActivateChild: [openDialogGuard], children: [{ path: 'collars/:id', children: [] }] };
  const pages = router([page]);
  const location = TestBed.inject(Location);
  // This makes the router listen to the browser's history; without it, `location.back()` would
  // change the address unnoticed.
  pages.initialNavigation();
  await pages.navigateByUrl('/collars/1');
  await pages.navigateByUrl('/collars/2');
  const dialog = TestBed.inject(DialogService).open(EditedPage, { config: { disableClose: true } });
  location.back();
  await settle();
  // The router's address and the browser's are compared separately, since a refused "Back" has
  // already moved the browser.
  expect([pages.url, location.path()]).toEqual(['/collars/2', '/collars/2']);

  dialog.close();
  // Leads to the first collar only if the refused "Back" was fully undone in the history.
  location.back();
  await eventually(() => expect(pages.url).toBe('/collars/1'));
});

test('a connected device does not take the user away from unsaved changes', async () => {
  fakeDesktopBridge({ connection: { getDevices: () => [connectedCollar(11)] } });
  const pages = router([
    { path: 'preferences', component: EditedPage, canDeactivate: [unsavedConfigurationGuard] },
    { path: 'local', children: [] },
  ]);
  await RouterTestingHarness.create('/preferences');
  const connections = TestBed.inject(DeviceConnectionService);
  connections.refreshDevices();
  // The device has to be known first, or the page would stay open merely because nothing had
  // happened yet.
  await eventually(() => expect(connections.deviceConnections()).toHaveLength(1));
  await settle();
  // No heading means that no question was asked either: a move the user did not request is simply
  // refused.
  expect([pages.url, texts('h2')]).toEqual(['/preferences', []]);
});
