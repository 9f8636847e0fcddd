/*
 * Tests the dialogs for several selected items: permissions, groups and notifications. Most tests
 * set up stored items and a fake shell, open a dialog through MultiItemActionService and click as
 * a user would. They then compare the counts in the table, such as "2/3", and the calls that
 * reached the shell. Many cases mix items that the user may change with others that he may only
 * read, or let one call of several fail.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { ShareRole } from '#common/records/enumerations/item';
import { type Edit, withEdit } from '#common/records/edits';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { GroupDto } from '#common/records/items/item';
import {
  click,
  control,
  eventually,
  find,
  mayWindowClose,
  openDialog,
  settle,
  texts,
  type,
} from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { AddNotificationRuleDialogComponent } from '../notifications/add-notification-rule-dialog/add-notification-rule-dialog.component';
import { SelectionPermissions } from '../permissions/selection-permissions';
import { answer, me, refuse, setUpItems } from '../testing/item-test-bed';
import { MultiItemActionService } from './multi-item-action.service';

const ann = 'ann@example.org';
/**
 * Compares the counts of all rows in their order, and tries again until they fit, since a dialog
 * may still be loading or storing.
 */
const counts = (expected: string[]) => eventually(() => expect(texts('table-datatable-tooltip')).toEqual(expected));

/**
 * Builds an item on which the test's own user has the given role. Ann has a share in it only when
 * a role is given for her.
 */
function collar(id: number, role: ShareRole, annsRole?: ShareRole): AnyItemDto {
  return { id, role, shares: [{ email: me, role }, ...(annsRole ? [{ email: ann, role: annsRole }] : [])] };
}

function rule(collarId: number, notificationAddressId = 9) {
  const address = { notificationAddressId, notificationAddressValue: ann, notificationAddressType: 'EMAIL' } as const;
  // The id joins collar and address, so rule(1) has 1 * 100 + 9 = 109. The test on deleting rules
  // relies on that number.
  return { id: collarId * 100 + notificationAddressId, collarId, ...address };
}

test('"Manage Permission" adds a user to the rest of the selection, and shows what was stored when that fails halfway', async () => {
  const stored = [collar(1, 'OWNER', 'READER'), collar(2, 'OWNER'), collar(3, 'OWNER')];
  const mayClose: boolean[] = [];
  const add = (_kind: string, id: number) => {
    // Asked in the middle of the call. During the first one collar 3 is still waiting for its
    // turn, so the window may not close; during the last one nothing is waiting any more.
    mayClose.push(mayWindowClose());
    // A successful call also replaces collar 2 in the list that getAll serves. A reload then finds
    // Ann on 1 and 2 but not on the refused 3, hence 2/3.
    return id === 3 ? refuse('no') : ((stored[1] = collar(2, 'OWNER', 'READER')).shares ?? []);
  };
  fakeDesktopBridge({ share: { add }, item: { getAll: () => stored, getMyRequestedShares: () => [] } });
  setUpItems({ collar: stored });
  TestBed.inject(MultiItemActionService).openManagePermissionModal('collar', [1, 2, 3], 'OWNER');
  // The first row is Ann, who has only collar 1, and the second is the user with all three. Collar
  // 1 needs no call, so add runs for 2 and 3 alone.
  await counts(['1/3', '3/3']);
  await click('Add to all selected');
  await counts(['2/3', '3/3']);
  // The shell sees to what it has been given, also when the pages end.
  expect(mayClose).toEqual([false, true]);
});

// No collar has the id 0, so in the first case nothing fails. In the second the update of collar 3
// is refused.
test.each([
  { failing: 0, notice: '1 device skipped: user already has a higher role' },
  { failing: 3, notice: 'Updating permissions failed. Please try again.' },
])('a role change spares higher roles, reloads what it touched, and says "$notice"', async ({ failing, notice }) => {
  const shell = fakeDesktopBridge({
    share: { update: (_kind, id) => (id === failing ? refuse('no') : []) },
    item: { get: (_kind, id) => ({ id }), getAll: () => [] },
  });
  const { notices } = setUpItems({
    collar: [
      collar(1, 'DATA_MANAGER', 'OWNER'),
      collar(2, 'DATA_MANAGER', 'DATA_MANAGER'),
      collar(3, 'OWNER', 'DATA_MANAGER'),
    ],
  });
  const selection = { type: 'collar', memberIds: [1, 2, 3], role: 'DATA_MANAGER' } as const;
  const permissions = TestBed.runInInjectionContext(() => new SelectionPermissions(selection));
  // Ann owns collar 1 and is a data manager of the other two, so her row has no single role. The
  // user is no owner of collar 1 and cannot change her role there.
  expect(permissions.rows()[0]).toMatchObject({ role: 'MULTI', highestRole: 'OWNER', canModifyOwner: false });
  permissions.changeRole(permissions.rows()[0], 'READER');
  // Checked before anything is awaited: the row has to be locked from the click on, not from the
  // first answer.
  expect(permissions.isBusy()).toBe(true);
  await settle();
  // Collar 1 is missing because Ann's role there is higher than the one the change was meant for.
  // Collar 3 is read again even when its update was refused, and the groups are reloaded in both
  // cases.
  expect(shell.calls.map(([name, kind, id]) => `${name} ${kind} ${id}`)).toEqual([
    'share.update collar 2',
    'share.update collar 3',
    'item.get collar 2',
    'item.get collar 3',
    'item.getAll collarGroup false',
  ]);
  // Exactly one notice appears. A failure is told in place of the skipped device, although collar
  // 1 is skipped both times.
  expect(notices).toEqual([notice]);
  expect(permissions.isBusy()).toBe(false);
});

test('"Manage Group" adds the selection without duplicates, and takes it out without blanking the group', async () => {
  // The fake shell answers with the edited group, so the removal starts from the members that the
  // adding left behind.
  const update = (_kind: string, group: GroupDto, _removeAccess?: boolean, edit: Edit = {}) => withEdit(group, edit);
  const shell = fakeDesktopBridge({ item: { update } });
  setUpItems({
    collarGroup: [
      { id: 1, name: 'North', label: 'notes', membersIds: [9, 1] },
      { id: 2, membersIds: [9] },
    ],
  });
  TestBed.inject(MultiItemActionService).openManageGroupModal('collar', [1, 2]);
  // Only the first group has a selected collar. The second has none and therefore gets no row.
  await counts(['1/2']);
  await click('Add to all selected');
  await counts(['2/2']);
  await click('Remove from all selected');
  await answer('Delete');
  await counts([]);
  // The edits name just the members to add or take out, and the name and notes are still in the
  // group that goes with them. Collar 9 remains a member, so the third argument, which takes
  // access from others, stays false.
  expect(shell.callsTo('item', 'update')).toMatchObject([
    ['collarGroup', { id: 1 }, false, { addedMembers: [1, 2] }],
    ['collarGroup', { name: 'North', label: 'notes' }, false, { removedMembers: [1, 2] }],
  ]);
});

test('"Manage Group" changes no group that the user may only read', async () => {
  const shell = fakeDesktopBridge({ item: { add: () => ({ id: 3 }) } });
  setUpItems({
    collarGroup: [
      { id: 1, name: 'North', role: 'READER', membersIds: [1] },
      { id: 2, name: 'South', role: 'READER', membersIds: [9] },
    ],
  });
  TestBed.inject(MultiItemActionService).openManageGroupModal('collar', [1, 2]);
  await counts(['1/2']);
  // The only row is a group that the user reads, so neither of the two actions for the whole
  // selection may be offered.
  expect(document.querySelector('[aria-label$="all selected"]')).toBeNull();
  await click('Add a new group');
  // A group with this name exists, but the user may only read it. The members must go into a new
  // group instead of that one.
  await type('[formControlName="name"]', 'South');
  await click('Submit');
  expect(shell.callsTo('item', 'add')).toMatchObject([
    ['collarGroup', { name: 'South', membersIds: [1, 2] }, undefined],
  ]);
});

test('a group that loses its last members takes them from its other users', async () => {
  const shell = fakeDesktopBridge({ item: { update: (_kind, group) => group } });
  // Ann is the other user whose access is at stake when the group runs empty.
  const shares = [me, ann].map((email) => ({ email, role: 'OWNER' as const }));
  setUpItems({ collarGroup: [{ id: 1, membersIds: [2, 1], shares }] });
  TestBed.inject(MultiItemActionService).openManageGroupModal('collar', [1, 2, 3]);
  // The group has 2 and 1 but not 3. Taking out the selection therefore leaves no member at all.
  await counts(['2/3']);
  await click('Remove from all selected');
  expect(document.body.textContent).toContain('Its other users lose their access to its members, too.');
  await answer('Delete');
  // With the last members gone the third argument is true, in keeping with the warning that was
  // confirmed.
  expect(shell.callsTo('item', 'update')).toMatchObject([['collarGroup', { id: 1 }, true, {}]]);
});

test('"Manage Notifications" leaves the rules of a reader\'s device alone', async () => {
  const shell = fakeDesktopBridge({
    notification: { deleteRules: () => [] },
    item: { getAll: () => [{ id: 1 }, { id: 2, notifications: [rule(2)] }] },
  });
  setUpItems({
    trap: [
      { id: 1, role: 'OWNER', notifications: [rule(1)] },
      { id: 2, role: 'READER', notifications: [rule(2)] },
    ],
  });
  TestBed.inject(MultiItemActionService).openNotificationModal('trap', [1, 2]);
  await counts(['2/2']);
  await click('Remove from all selected');
  await answer('Delete');
  // Both devices had a rule for the same address, hence 2/2 before. Only rule 109 of the owned
  // device is deleted; the reader's device keeps 209, and so the row stays.
  await counts(['1/2']);
  expect(shell.calls).toEqual([
    ['notification.deleteRules', [109]],
    ['item.getAll', 'trap', false],
  ]);
});

test('a full list of e-mail addresses still takes a phone number; the devices are reloaded although a rule fails', async () => {
  const mayClose: boolean[] = [];
  const shell = fakeDesktopBridge({
    notification: {
      // Notes whether the window may close while the address is being stored. The rules are yet to
      // follow, so the answer must be no; after the last step it is yes again.
      addAddress: (address) => (mayClose.push(mayWindowClose()), { ...address, addressId: 77 }),
      addRule: (added) => (added.collarId === 1 ? refuse('no') : { ...added, id: 1 }),
    },
  });
  // Collar 1 has twenty rules, all for e-mail addresses, which is enough to block another e-mail
  // address. A phone number is of another kind and is still accepted.
  setUpItems({
    collar: [{ id: 1, notifications: Array.from({ length: 20 }, (_, index) => rule(1, index + 1)) }, { id: 2 }],
  });
  await openDialog(AddNotificationRuleDialogComponent, { deviceIds: [1, 2], type: 'collar' });
  await type('input', 'new@example.org');
  expect(texts('[role=alert]')[0]).toContain('Collar 1 reached to its notification limits.');
  expect(control('Submit').hasAttribute('disabled')).toBe(true);

  await type('input', '004915123456789');
  await answer('Submit');
  // Both rules are for the address id 77 that the shell has just given out. The refusal for collar
  // 1 keeps neither the rule for collar 2 nor the reload from happening.
  expect(shell.calls).toMatchObject([
    ['notification.addAddress', { type: 'SMS', value: '004915123456789' }],
    ['notification.addRule', { collarId: 1, notificationAddressId: 77, mortality: true }],
    ['notification.addRule', { collarId: 2 }],
    ['item.getAll', 'collar', false],
  ]);
  expect([...mayClose, mayWindowClose()]).toEqual([false, true]);
});

test('a step down that is called off shows the stored role again', async () => {
  fakeDesktopBridge({ item: { getMyRequestedShares: () => [] } });
  setUpItems({ collar: [collar(1, 'DEVICE_MANAGER'), collar(2, 'DEVICE_MANAGER')] });
  TestBed.inject(MultiItemActionService).openManagePermissionModal('collar', [1, 2], 'DEVICE_MANAGER');
  // The user is the only one with a share in the two collars, so there is just one role to be
  // seen.
  await eventually(() => expect(texts('table-role-list')).toEqual(['Device Manager']));
  await click(find('table-role-list .mat-mdc-select-trigger'));
  await click(find('mat-option:nth-of-type(3)'));
  await answer('Cancel');
  // Choosing an option changes the field at once, before the question is answered. After "Cancel"
  // the field has to be set back, or it would show a role that was never stored.
  await eventually(() => expect(texts('table-role-list .mat-mdc-select-value')).toEqual(['Device Manager']));
});
