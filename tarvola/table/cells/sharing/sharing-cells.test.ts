/*
 * Renders the sharing cells with small hand-made inputs, then checks the text on screen and what
 * the outputs emit. Both `show` helpers render a role selector with default inputs that a test can
 * override. The array from `emitted` keeps filling, so a test takes it before it clicks and reads
 * it afterwards.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import { click, emitted, eventually, find, render, screenProviders, settle, texts } from '#web/shared/testing/screen';
import { DatatableIdsTooltipComponent } from './ids-tooltip/datatable-ids-tooltip.component';
import { DatatableMovebankSwitchComponent } from './movebank-switch/datatable-movebank-switch.component';
import { MultiRoleSelectorComponent } from './multi-role-selector/multi-role-selector.component';
import { RoleSelectorComponent } from './role-selector/role-selector.component';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: screenProviders });
});

const openList = () => click(find('.mat-mdc-select-trigger'));
/**
 * The options are in the document only while the panel is open, so `openList` has to come first.
 */
const choosable = () => texts('mat-option[aria-disabled="false"]');

describe('role of one share', () => {
  const show = (email: string, role: string, ownRole: string, more = {}) =>
    render(RoleSelectorComponent, {
      row: { email, role },
      ownRole,
      currentUserEmail: 'me',
      allowOwner: true,
      numberOfOwners: 1,
      ...more,
    });

  // Three different reasons for plain text: the last owner cannot step down, a reader manages
  // nobody else, and DEVICE_MANAGER outranks DATA_MANAGER.
  test.each([
    ['me', 'OWNER', 'OWNER', 'Owner'],
    ['other', 'READER', 'READER', 'Reader'],
    ['other', 'DEVICE_MANAGER', 'DATA_MANAGER', 'Device Manager'],
  ])('%s as %s is plain text to a %s', async (email, role, ownRole, text) => {
    const fixture = await show(email, role, ownRole);
    expect([fixture.nativeElement.textContent.trim(), texts('mat-select')]).toEqual([text, []]);
  });

  // Two owners, unlike the default of 1, leave the first owner free to step down. The own READER
  // row opens as well, although READER is its sole choosable role, because the higher ones can be
  // requested there.
  test.each([
    ['me', 'OWNER', 'OWNER', ['Owner', 'Device Manager', 'Data Manager', 'Reader']],
    ['other', 'READER', 'DATA_MANAGER', ['Data Manager', 'Reader']],
    ['me', 'READER', 'READER', ['Reader']],
  ])('%s as %s can be changed by a %s', async (email, role, ownRole, roles) => {
    await show(email, role, ownRole, { numberOfOwners: 2 });
    await openList();
    expect(choosable()).toEqual(roles);
  });

  test('a pending request can be withdrawn, and bars another', async () => {
    const pendingRequestedShares = [{ requestedRole: 'DEVICE_MANAGER' }];
    const fixture = await show('me', 'READER', 'READER', { pendingRequestedShares });
    const withdrawn = emitted(fixture.componentInstance.withdrawRequestedShares);
    await openList();
    // The other manager role has no request link while this request is pending, so Withdraw is the
    // one button left.
    expect(texts('mat-option button')).toEqual(['Withdraw']);
    await click('Withdraw');
    // One emission, whose payload is the list of the requests for that role.
    expect(withdrawn).toEqual([pendingRequestedShares]);
  });
});

describe('role over several items', () => {
  const show = (row: object, more = {}) =>
    render(MultiRoleSelectorComponent, {
      row: { userName: 'other', memberIds: [1, 2], ...row },
      item: 'collar',
      currentUserEmail: 'me',
      ownRole: 'OWNER',
      ...more,
    });

  test('a manager role is given only after Proceed; Cancel shows the old role again', async () => {
    const updates = emitted((await show({ role: 'READER' })).componentInstance.updateShares);
    await openList();
    await click('Data Manager');
    // The list shows the new role while the question is still open, so Cancel has to bring the old
    // one back.
    expect(texts('.mat-mdc-select-trigger')).toEqual(['Data Manager']);
    await click('Cancel');
    await eventually(() => expect(texts('.mat-mdc-select-trigger')).toEqual(['Reader']));
    expect(updates).toEqual([]);

    await openList();
    await click('Data Manager');
    await click('Proceed');
    await eventually(() =>
      expect(updates).toMatchObject([{ ids: [1, 2], share: { email: 'other', role: 'DATA_MANAGER' } }]),
    );
  });

  // With READER on item 1 and OWNER on item 2, either manager role is a rise for the first and a
  // fall for the second, hence the double wording. With DATA_MANAGER and DEVICE_MANAGER, the role
  // of Device Manager raises one item and lowers none, so its link is a plain upgrade.
  test.each([
    ['READER', 'OWNER', ['Request & Downgrade', 'Request & Downgrade'], ['Reader']],
    ['DATA_MANAGER', 'DEVICE_MANAGER', ['Request Upgrade'], ['Data Manager', 'Reader']],
  ])('the own row with %s and %s', async (first, second, links, roles) => {
    await show({ userName: 'me', role: 'MULTI', collarRoles: { 1: first, 2: second } });
    await openList();
    expect([texts('mat-option button'), choosable()]).toEqual([links, roles]);
  });

  test('requests for only some of the items disable the list', async () => {
    // One request stands against two `memberIds`, so the items no longer agree.
    await show({ role: 'READER' }, { pendingRequestedShares: [{ requestedRole: 'DATA_MANAGER' }] });
    expect(find('mat-select').getAttribute('aria-disabled')).toBe('true');
  });
});

test('the Movebank switch reports its old state and stays there', async () => {
  const fixture = await render(DatatableMovebankSwitchComponent, {
    dataRow: { id: 4 },
    movebankAccount: { movebankUsername: 'ada' },
  });
  const toggles = emitted(fixture.componentInstance.toggleMovebankDevice);
  await click(find('[role="switch"]'));
  expect(toggles).toEqual([{ id: 4, isInMovebank: false }]);
  // The click alone does not turn the switch on: `dataRow` is unchanged, and the switch keeps to
  // it.
  expect(find('[role="switch"]').getAttribute('aria-checked')).toBe('false');
});

test('hovering a member count lists the ids, strongest role first', async () => {
  await render(DatatableIdsTooltipComponent, {
    row: { memberCount: 4, collarIds: [5, 9, 7, 8], collarRoles: { 5: 'READER', 9: 'OWNER' } },
  });
  find('.origin').dispatchEvent(new MouseEvent('mouseenter'));
  await settle();
  // Ids 7 and 8 have no role in `collarRoles`, so they follow the two that have one.
  expect(texts('.id')).toEqual(['9', '5', '8', '7']);
});
