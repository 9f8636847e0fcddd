/*
 * Drives the chip cells the way a user does: a cell is rendered, opened through its summary, typed
 * into and answered in its dialogs, and the emitted events are compared. The events are collected
 * from before the action, because outputs do not replay earlier values. The inputs stay as
 * rendered unless a test changes them, so an emitted update does not alter the groups or members
 * on offer.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import {
  click,
  emitted,
  eventually,
  find,
  press,
  render,
  screenProviders,
  settle,
  texts,
  type,
} from '#web/shared/testing/screen';
import { TableCollapseService } from '../../selection/table-collapse.service';
import { GroupChipsCellComponent } from './group-chips-cell/group-chips-cell.component';
import { MemberChipsCellComponent } from './member-chips-cell/member-chips-cell.component';
import { NotificationChipsCellComponent } from './notification-chips-cell/notification-chips-cell.component';

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [screenProviders, { provide: LoggedInUserService, useValue: { isAdmin: () => false } }],
  });
});

const typed = () => find<HTMLInputElement>('input').value;

/**
 * The cell reads `code` on key up. The event types no character, so the blank has to be in the
 * text beforehand.
 */
async function releaseSpace(): Promise<void> {
  find('input').dispatchEvent(new KeyboardEvent('keyup', { code: 'Space' }));
  await settle();
}

describe('groups of a member', () => {
  const member = { id: 7, name: 'Luna', role: 'OWNER' };
  const pack = { id: 1, name: 'Northern valley pack', membersIds: [7, 8] };
  const alone = { id: 2, name: 'Alone', membersIds: [7] };
  // Namesakes with different ids, 3 and 4, show whether a choice goes by the group or merely by
  // its label.
  const twins = [3, 4].map((id) => ({ id, name: 'Twin', membersIds: [9] }));

  async function show(shown = member) {
    const groups = [pack, alone, ...twins, { id: 5, name: 'Foreign', role: 'READER' }];
    return (await render(GroupChipsCellComponent, { member: shown, groupsWithMember: [pack, alone], groups }))
      .componentInstance;
  }

  test('shows the first group cut short; a reader cannot open it, and one row is open at a time', async () => {
    await show({ ...member, role: 'READER' });
    // Twelve characters and three dots make 15, so the group cell's collapsed limit differs from
    // the shared default of 12, which would give 'Northern ...'. The '+1' stands for the second
    // group.
    expect(texts('.chip')).toEqual(['Northern val...', '+1']);
    await click(find('.summary'));
    expect(texts('.editor')).toEqual([]);

    TestBed.inject(TableCollapseService).setGroupSelectedMemberId(7);
    await settle();
    expect(texts('.chip')).toEqual(['Northern valley pack', 'Alone']);
    // The service holds one member id for the group editors, so naming member 8 closes the editor
    // of member 7.
    TestBed.inject(TableCollapseService).setGroupSelectedMemberId(8);
    await settle();
    expect(texts('.editor')).toEqual([]);
  });

  test('a typed name may hold blanks and means the group that has it, and the second of two namesakes can be chosen', async () => {
    const cell = await show();
    const [added, updated] = [emitted(cell.addGroup), emitted(cell.updateGroup)];
    await click(find('.summary'));
    await type('input', 'Red ');
    await releaseSpace();
    // A blank does not end the text in this cell, so group names of several words can be typed.
    expect(typed()).toBe('Red ');
    await type('input', 'Red deer');
    await press('Enter');
    expect(added).toEqual([{ id: null, name: 'Red deer', label: '', description: '', membersIds: [7] }]);

    await type('input', 'i');
    // 'Foreign' also contains an i, but its READER role keeps it out of the suggestions.
    expect(texts('mat-option')).toEqual(['Twin', 'Twin']);
    await press('ArrowDown');
    await press('ArrowDown');
    await press('Enter');
    await type('input', 'Twin');
    await press('Enter');
    // Two steps down highlight the second twin, so Enter picks id 4. Typing the full name without
    // a highlight then finds the first offered namesake, id 3. Member 7 is appended to [9] in
    // both, and no further group is added.
    expect(updated).toEqual([4, 3].map((id) => ({ id, name: 'Twin', membersIds: [9, 7] })));
    expect([added.length, typed()]).toEqual([1, '']);
  });

  test('leaving a group asks first, and deletes a group that would be empty', async () => {
    const cell = await show();
    const [updated, deleted] = [emitted(cell.updateGroup), emitted(cell.deleteGroup)];
    await click(find('.summary'));
    await click('Remove Northern valley pack');
    await click('Remove permission to Luna for any user with a share to this group');
    // Ticking the option emits nothing yet; the update follows once the dialog's last button is
    // pressed. Taking 7 out of [7, 8] leaves [8].
    expect(updated).toEqual([]);
    await click(find('quillmark-dialog-actions button:last-of-type'));
    await eventually(() => expect(updated).toEqual([{ ...pack, membersIds: [8], removeAccess: true }]));

    // Looked for while the first removal has just been confirmed, so that the same words found
    // below must belong to the dialog for 'Alone'.
    expect(document.body.textContent).not.toContain('last member');
    await click('Remove Alone');
    expect(document.body.textContent).toContain('It is the last member, and the group is deleted with it.');
    await click('Remove permission to Luna for any user with a share to this group');
    await click(find('quillmark-dialog-actions button:last-of-type'));
    // Taking 7 out of [7] leaves nobody, so the same update arrives through `deleteGroup`.
    await eventually(() => expect(deleted).toEqual([{ ...alone, membersIds: [], removeAccess: true }]));
  });
});

test('a group offers only the members that it may take', async () => {
  const members = [
    { id: 1, name: 'Ada' },
    { id: 2, name: 'Aki' },
    { id: 3, name: 'Alf', role: 'READER' },
  ];
  const fixture = await render(MemberChipsCellComponent, { group: { id: 5, membersIds: [1] }, members });
  const updated = emitted(fixture.componentInstance.updateGroup);
  await click(find('.summary'));
  await type('input', 'a');
  // All three names match 'a' regardless of case. Ada is already in the group and Alf is a READER,
  // which leaves Aki.
  expect(texts('mat-option')).toEqual(['Aki']);
  await click('Aki');
  expect(updated).toEqual([{ id: 5, membersIds: [1, 2] }]);
});

describe('notification addresses', () => {
  // `rules` lists the ids of known addresses that get a rule, `created` the new addresses, and
  // `left` what stays in the field. A list can be taken in part: the broken piece stays while its
  // neighbour is created. The same kind of number with blanks is kept whole on Space, blank at the
  // end included.
  test.each([
    {
      text: 'known@example.org;new@example.org',
      end: 'Enter',
      rules: [3],
      created: ['EMAIL new@example.org'],
      left: '',
    },
    { text: 'new@example.org broken@', end: 'Enter', rules: [], created: ['EMAIL new@example.org'], left: 'broken@' },
    { text: 'new@example.org ', end: 'Space', rules: [], created: ['EMAIL new@example.org'], left: '' },
    { text: '+49 30 123456 ', end: 'Space', rules: [], created: [], left: '+49 30 123456 ' },
    { text: '+49 171 2345678', end: 'Enter', rules: [], created: ['SMS +491712345678'], left: '' },
  ])('"$text" ended by $end', async ({ text, end, rules, created, left }) => {
    const addresses = [{ addressId: 3, type: 'EMAIL', value: 'known@example.org' }];
    const cell = (await render(NotificationChipsCellComponent, { device: { id: 42 }, addresses })).componentInstance;
    const [addedRules, addedAddresses] = [emitted(cell.addRule), emitted(cell.addAddressAndRules)];
    await click(find('.summary'));
    await type('input', text);
    await (end === 'Space' ? releaseSpace() : press('Enter'));

    // toMatchObject ignores extra fields of a rule but still compares the array's length, so an
    // empty `rules` also asserts that no rule was emitted.
    expect(addedRules).toMatchObject(rules.map((id) => ({ collarId: 42, notificationAddressId: id, mortality: true })));
    expect(addedAddresses.map(({ address }) => `${address.type} ${address.value}`)).toEqual(created);
    expect(typed()).toBe(left);
  });
});
