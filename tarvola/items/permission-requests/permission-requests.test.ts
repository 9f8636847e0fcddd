/*
 * Drives the request dialog, the withdrawal question and the device import through the rendered
 * screen, with a fake desktop bridge or a fake HTTP backend answering the calls. The tests check
 * both the texts a user reads and the calls that leave the app. Each one opens its dialog through
 * `ItemService` and lets the screen settle before reading it.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { click, settle, texts, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { ItemService } from '../item/item.service';
import { answer, idsOf, refuse, setUpItems } from '../testing/item-test-bed';

test('each device is requested under its own kind, unless it is pending already', async () => {
  // Only the collar with id 3 is pending. The trap with the same id has to stay requestable, which
  // would fail if ids were compared without their kind.
  const shell = fakeDesktopBridge({
    item: { getMyRequestedShares: (kind) => (kind === 'collar' ? [{ deviceId: 3 }] : []), requestPermission: () => [] },
  });
  const { notices } = setUpItems({ collar: [{ id: 4, shares: [{ email: 'owner@example.org', role: 'OWNER' }] }] });
  TestBed.inject(DesktopService).isOnline.set(true);
  TestBed.inject(ItemService).openRequestDevicePermissionModal([
    { target: 'collar', ids: [3, 4] },
    { target: 'trap', ids: [3] },
  ]);
  await settle();
  await settle();
  // The first text joins the ids of both entries, so 3 appears twice; the second counts just the
  // pending collar.
  expect(texts('p')).toEqual([
    'You have no access to Devices 3,4,3. Would you like to send a permission request to the owner?',
    'Access has already been requested for 1 device. You can withdraw the existing request.',
  ]);
  await click('Confirm');
  // Collar 3 has dropped out because it is pending. The cache was given no shares for trap 3, so
  // the collar's owner is the sole recipient.
  expect(texts('.prose')).toEqual([
    'You are requesting Data Manager access for collar (ID: 4), trap (ID: 3). The permission request email will be sent to: owner@example.org.',
  ]);
  await answer('Proceed');
  // One call goes out per kind, with names built from the ids and the preselected role, as the
  // test never changes the selector.
  expect(shell.callsTo('item', 'requestPermission')).toEqual([
    ['collar', [{ id: 4, name: 'device 4', role: 'DATA_MANAGER' }]],
    ['trap', [{ id: 3, name: 'device 3', role: 'DATA_MANAGER' }]],
  ]);
  // Two calls, yet one notice, since their results are joined first.
  expect(notices).toEqual(['Permission request sent.']);
});

test('offline, the dialog can only be closed', async () => {
  // The bridge reports a network, but the test never sets `isOnline`, and the dialog still shows
  // its offline text.
  fakeDesktopBridge({ app: { netIsOnline: () => true } });
  setUpItems();
  TestBed.inject(ItemService).openRequestDevicePermissionModal([{ target: 'dropOff', ids: [3] }]);
  await settle();
  await settle();
  expect(texts('p')).toEqual([
    'You have no access to Drop Off 3. Only available in online mode. Synchronize ↻ to go online.',
  ]);
  expect(texts('.card-footer button')).toEqual(['Close']);
});

test('a withdrawal names each device once', async () => {
  const { http, notices } = setUpItems();
  // Device 5 is passed twice and out of order, to show that the question removes duplicates and
  // sorts.
  TestBed.inject(ItemService).confirmAndWithdrawRequestedShares(
    'collar',
    [9, 5, 5].map((deviceId) => ({ deviceId })),
  );
  await settle();
  expect(texts('.prose')).toEqual(['You are about to withdraw your permission request for 2 collars (IDs: 5, 9).']);
  await answer('Proceed');
  // The notice depends on this answer: it appears once the withdrawal has emitted.
  http.expectOne('/user/collars/shares/requests/withdraw').flush(null);
  expect(notices).toEqual(['Permission request withdrawn.']);
});

test('importing adds the new collar, lists the others, and asks for the foreign one', async () => {
  // Keyed by collar id. The wording matters, because the import tells the two cases apart: collar
  // 2 ends up listed with access, collar 3 without.
  const refusals: Partial<Record<number, string>> = {
    2: 'You already registered this collar',
    3: 'You may request permission from the owner',
  };
  const shell = fakeDesktopBridge({
    item: {
      add: (_kind, { id, name }) => (id === 1 ? { id, name } : refuse(refusals[id ?? 0] ?? '')),
      getMyRequestedShares: () => [],
      requestPermission: () => [],
    },
  });
  const { cache } = setUpItems();
  TestBed.inject(ItemService).importDevice('collar');
  await settle();
  // The range stands for ids 1, 2 and 3, one for each outcome: added, already registered, and
  // foreign.
  await type('[formcontrolname=ids]', '1-3');
  await click('Add');
  expect(idsOf(cache.collar.entities())).toEqual([1]);
  expect(texts('li')).toEqual(['Collar 2 - Access', 'Collar 3 - No Access']);
  await click('Confirm');
  await answer('Proceed');
  // Collar 2 was refused as well but must not be asked for, so the single request holds id 3
  // alone.
  expect(shell.callsTo('item', 'requestPermission')).toMatchObject([['collar', [{ id: 3 }]]]);
});
