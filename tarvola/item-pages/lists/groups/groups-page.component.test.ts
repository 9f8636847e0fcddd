/*
 * Runs the groups page against a fake desktop bridge and a prepared item cache, and checks what
 * the user sees in the table and the details card. A test that depends on timing holds the
 * bridge's answer back in a promise and resolves it by hand, so the state before and after the
 * answer can both be looked at. The helpers read names and details from the rendered page, not
 * from the component.
 */
import { TestBed } from '@angular/core/testing';
import { MatIconTestingModule } from '@angular/material/icon/testing';
import { ActivatedRoute } from '@angular/router';
import { expect, test } from 'vitest';
import type { ShareRole } from '#common/records/enumerations/item';
import type { GroupDto } from '#common/records/items/item';
import { MobileService } from '#web/core/services/mobile.service';
import { GroupService } from '#web/items/groups/group.service';
import { answer, me, setUpItems } from '#web/items/testing/item-test-bed';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { click, eventually, find, render, settle, texts } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { GroupsPageComponent } from './groups-page.component';

/**
 * The role goes into the group and into the user's own share alike, so the two cannot disagree.
 * Members 1 and 2 are the collars that showGroups caches.
 */
const group = (id: number, name: string, role: ShareRole = 'OWNER'): GroupDto => ({
  id,
  name,
  role,
  membersIds: [1, 2],
  shares: [{ email: me, role }],
});
const names = () => texts('quillmark-groups-table td:nth-child(2)');
/**
 * The row is found by the place of its name among the rendered names, so the name must be in the
 * table when this is called.
 */
const open = (name: string) =>
  click(find(`quillmark-groups-table tr[data-row-idx="${names().indexOf(name)}"] td:nth-child(2)`));
/**
 * Undefined when no details card is rendered, which is how the narrow window test tells that the
 * table has the page to itself.
 */
const opened = () => texts('quillmark-group-details-card quillmark-details-item')[0];

/**
 * The module and the route are set before setUpItems and render, because TestBed takes no more
 * configuration once something has been injected. The page reads its kind from the route's path
 * while it is created. Waiting for the row count ensures that the tests start with a filled table.
 */
async function showGroups(...groups: GroupDto[]) {
  TestBed.configureTestingModule({ imports: [MatIconTestingModule] });
  const route = { snapshot: { routeConfig: { path: 'collars/groups' } } };
  TestBed.overrideProvider(ActivatedRoute, { useValue: route });
  const items = setUpItems({ collar: [{ id: 1 }, { id: 2 }], collarGroup: groups });
  await render(GroupsPageComponent);
  await eventually(() => expect(names()).toHaveLength(groups.length));
  return items;
}

test('the answer to a change leaves the group open that the user has gone on to', async () => {
  const update = Promise.withResolvers<GroupDto>();
  fakeDesktopBridge({ item: { update: () => update.promise } });
  await showGroups(group(1, 'Alpha'), group(2, 'Beta'));
  // This change to group 1 stays pending while Beta, group 2, is opened. Its answer must not pull
  // the details back to group 1.
  TestBed.inject(GroupService).update('collarGroup', group(1, 'Alba'), group(1, 'Alpha'));
  await open('Beta');
  update.resolve(group(1, 'Alpha'));
  await settle();
  expect(opened()).toContain('Beta');
});

test('the next member cannot be removed before the last change is stored, which may have made it the last', async () => {
  const update = Promise.withResolvers<GroupDto>();
  fakeDesktopBridge({ item: { update: () => update.promise } });
  await showGroups(group(1, 'Alpha'));
  await click('Remove Member');
  await click('Delete');
  // The promise is still open, so the dialog must count as saving and hold back a second removal.
  expect(TestBed.inject(DialogService).isSaving()).toBe(true);
  // Of members 1 and 2, only 2 is left after this answer, so the next removal must bring the last
  // member warning.
  update.resolve({ ...group(1, 'Alpha'), membersIds: [2] });
  await eventually(() => expect(texts('quillmark-confirm-deletion')).toEqual([]));
  await click('Remove Member');
  expect(texts('quillmark-confirm-deletion')[0]).toContain('It is the last member');
});

test('in a narrow window, only an opened group takes the place of the table, until it is gone', async () => {
  fakeDesktopBridge({});
  const { cache } = await showGroups(group(1, 'Alpha'), group(2, 'Beta'));
  await open('Beta');
  // Beta was selected while the window was wide, which does not count as opening it. Narrowing
  // must therefore show the table first.
  TestBed.inject(MobileService).windowWidth.set(900);
  await settle();
  expect([opened(), names()]).toEqual([undefined, ['Alpha', 'Beta']]);
  await open('Beta');
  expect([opened(), names()]).toEqual([expect.stringContaining('Beta'), []]);
  // With Beta gone the page selects Alpha, but Alpha's id is not the opened one, so the table
  // returns instead of Alpha's details.
  cache.collarGroup.removeOneFromCache(2);
  await settle();
  expect([opened(), names()]).toEqual([undefined, ['Alpha']]);
});

test('a reader asks for a higher role on the group, not on a collar of the same number', async () => {
  const { http } = await showGroups(group(4, 'Alpha', 'READER'));
  await click(find('table-user-roles-table .mat-mdc-select-trigger'));
  await click('Request Upgrade');
  await answer('Proceed');
  // The body names the target by its number alone, so the path has to say that 4 is a group.
  expect(http.expectOne('/user/collars/groups/send-permission-request').request.body).toMatchObject([
    { id: 4, role: 'DATA_MANAGER' },
  ]);
});
