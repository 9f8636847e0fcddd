/*
 * Follows the sharing flows from the service call through the dialogs to the request and the
 * cache. Tests that call fakeDesktopBridge answer requests with its fakes. The others go over
 * HTTP, where the testing controller catches the request. setUpItems signs in `me` and fills the
 * cache, and `answer` presses the button that closes the dialog on top.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { expect, test, vi } from 'vitest';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import { click, eventually, settle, texts, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { GroupService } from '../groups/group.service';
import { ItemService } from '../item/item.service';
import { answer, idsOf, me, refuse, setUpItems } from '../testing/item-test-bed';
import { mayStopSharing } from './may-stop-sharing';
import { ShareService } from './share.service';

const other = 'other@example.org';

test('a new share for a manager is confirmed, sent, and the item read again', async () => {
  const share = { email: other, role: 'DATA_MANAGER' } as const;
  const shell = fakeDesktopBridge({
    share: { add: () => [] },
    item: { get: (_kind, id) => ({ id, shares: [share] }) },
  });
  // The collar starts without shares, so the share found in the cache at the end can only have
  // come from the faked `item.get`.
  const { cache } = setUpItems({ collar: [{ id: 1 }] });
  TestBed.inject(ShareService).createModal('collar', 1, 'OWNER');
  await settle();
  await type('input[type=email]', other);
  await answer('Share');
  // "Share" alone must send nothing, because a Data Manager's role needs a second agreement.
  expect(shell.calls).toEqual([]);
  await answer('Proceed');
  expect(shell.calls[0]).toEqual(['share.add', 'collar', 1, [share]]);
  expect(cache.collar.entities()[0].shares).toEqual([share]);
});

// Both emails already have a share on the collar, so createModal ends in an update instead of an
// add. For `me`, going from DEVICE_MANAGER to DATA_MANAGER is a downgrade, and "Cancel" there must
// send nothing.
test('a share for somebody who has one is a change of it, also of the own one', async () => {
  const shares = [me, other].map((email) => ({ email, role: 'DEVICE_MANAGER' as const }));
  const collar = { id: 1, role: 'DEVICE_MANAGER' as const, shares };
  const shell = fakeDesktopBridge({ share: { update: () => [] }, item: { get: () => collar } });
  setUpItems({ collar: [collar] });
  for (const [email, agreement] of [
    [me, 'Cancel'],
    ['Other@example.org', 'Proceed'],
  ]) {
    TestBed.inject(ShareService).createModal('collar', 1, 'OWNER');
    await settle();
    await type('input[type=email]', email);
    await answer('Share');
    await answer(agreement);
  }
  // One update is left, the other user's. The email was typed with a capital and is sent in lower
  // case, which is also what lets it match the existing share.
  expect(shell.callsTo('share', 'update')).toEqual([['collar', 1, [{ email: other, role: 'DATA_MANAGER' }]]]);
});

// An owner who lowers their own role gets the downgrade question and no second one. Somebody else
// is asked about from DATA_MANAGER upwards, so READER opens no dialog.
test.each<[string, ShareRole, string[]]>([
  [me, 'READER', ['Downgrade Permission']],
  [other, 'DATA_MANAGER', ['Data Manager Permission']],
  [other, 'READER', []],
])('giving %s the role %s asks %j', async (email, role, titles) => {
  setUpItems();
  TestBed.inject(ShareService).updateModal('collar', { id: 1, role: 'OWNER' }, { email, role });
  await settle();
  expect(texts('h2')).toEqual(titles);
});

// A refused request must leave collar 1 in the cache. The route changes in both cases, since
// navigation does not wait for the answer.
test.each([
  { revoke: () => [], left: [] },
  { revoke: () => refuse('no'), left: [1] },
])('revoking the own access leaves $left', async ({ revoke, left }) => {
  const get = vi.fn(() => refuse('no access'));
  fakeDesktopBridge({ share: { delete: revoke }, item: { get, getAll: () => [] } });
  const { cache } = setUpItems({ collar: [{ id: 1 }] });
  TestBed.inject(ShareService).deleteModal('collar', 1, { email: me });
  await answer('Delete');
  expect(idsOf(cache.collar.entities())).toEqual(left);
  expect(TestBed.inject(Router).url).toBe('/collars');
  // The user can no longer read the item after giving it up, so it must not be fetched again.
  expect(get).not.toHaveBeenCalled();
});

// Trap 1 is revoked, trap 2 is refused and trap 3 is not tried. The cache must still lose trap 1,
// although the series as a whole failed.
test('revoking several names them, and stops at the first failure', async () => {
  fakeDesktopBridge({ share: { delete: (_kind, id) => (id === 2 ? refuse('no') : []) } });
  const { cache } = setUpItems({ trap: ['Ford', 'Gate', 'Mill'].map((name, index) => ({ id: index + 1, name })) });
  TestBed.inject(ShareService).unsubscribeMultiple('trap', cache.trap.entities());
  await settle();
  expect(texts('.prose')[0]).toContain('Ford, Gate, Mill');
  await answer('Delete');
  expect(idsOf(cache.trap.entities())).toEqual([2, 3]);
});

// Ids start at 0 here, so 0 and 2 are Anna and Zora. This also covers an id that is falsy.
test('the question before several animals are deleted names them', async () => {
  setUpItems({ animal: ['Anna', 'Bo', 'Zora'].map((name, id) => ({ id, name })) });
  TestBed.inject(ItemService).delete('animal', [0, 2]);
  await settle();
  expect(texts('.prose')[1]).toBe('Anna, Zora');
});

// The ticked box must arrive as `removeAccess=true`, although ShareRestService takes the opposite
// flag, keepAccess, and negates it on this road.
test.each([false, true])('a user who is removed from a group loses its members: %s', async (ticked) => {
  const { http } = setUpItems();
  TestBed.inject(GroupService).deleteShareModal('collarGroup', { id: 4 }, { email: other });
  await settle();
  if (ticked) await click("Remove user's permission to collars of group as well");
  await answer('Proceed');
  expect(http.expectOne(`/user/collars/groups/4/shares/delete?removeAccess=${ticked}`).request.body).toEqual([
    { email: other },
  ]);
});

// The new owner's email is the bare request body. Once that request is answered, the drop-off has
// to be read again, as the user's own role has changed.
test('a new owner leaves the former one as Device Manager', async () => {
  const { http } = setUpItems();
  TestBed.inject(ItemService).changeOwnerModal('dropOff', 4);
  await settle();
  await type('input', other);
  await click('Change Owner');
  const request = http.expectOne('/user/drop-offs/pass-ownership?id=4&newSelfRole=DEVICE_MANAGER');
  expect(request.request.body).toBe(other);
  request.flush(null);
  await eventually(() => http.expectOne('/web/devices/drop-offs/4'));
});

// 'own' stands for the user's own share, whose role is then ownRole. The last four rows are about
// somebody else's: an equal role may be ended, a higher one may not, and an OWNER's share stays
// even when there are two.
test.each<[ItemTarget, ShareRole, ShareRole | 'own', number, boolean]>([
  ['collar', 'OWNER', 'own', 1, false],
  ['collar', 'OWNER', 'own', 2, true],
  ['collar', 'DEVICE_MANAGER', 'own', 1, true],
  ['dropOff', 'DATA_MANAGER', 'own', 1, false],
  ['collarGroup', 'READER', 'own', 1, true],
  ['collar', 'READER', 'READER', 1, false],
  ['collar', 'DATA_MANAGER', 'DATA_MANAGER', 1, true],
  ['collar', 'DATA_MANAGER', 'DEVICE_MANAGER', 1, false],
  ['collar', 'OWNER', 'OWNER', 2, false],
])('on a %s, a %s may end the share %s with %i owners: %s', (item, ownRole, share, numberOfOwners, allowed) => {
  const role = share === 'own' ? ownRole : share;
  expect(mayStopSharing({ item, ownRole, role, isOwn: share === 'own', numberOfOwners })).toBe(allowed);
});
