import { TestBed } from '@angular/core/testing';
import { MatIconTestingModule } from '@angular/material/icon/testing';
import { ActivatedRoute } from '@angular/router';
import { expect, test } from 'vitest';
import type { ShareRole } from '#common/records/enumerations/item';
import type { GroupDto } from '#common/records/items/item';
import { MobileService } from '#web/core/services/mobile.service';
import { answer, me, setUpItems } from '#web/items/testing/item-test-bed';
import { click, eventually, find, render, settle, texts } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { GroupsPageComponent } from './groups-page.component';

const group = (id: number, name: string, role: ShareRole = 'OWNER'): GroupDto => ({
  id,
  name,
  role,
  membersIds: [1, 2],
  shares: [{ email: me, role }],
});
const open = (name: string) =>
  click(find(`tr[data-row-idx="${texts('td:nth-child(2)').indexOf(name)}"] td:nth-child(2)`));
const opened = () => texts('quillmark-group-details-card quillmark-details-item')[0];

async function showGroups(...groups: GroupDto[]) {
  TestBed.configureTestingModule({
    imports: [MatIconTestingModule],
    providers: [{ provide: ActivatedRoute, useValue: { snapshot: { routeConfig: { path: 'collars/groups' } } } }],
  });
  const { cache } = setUpItems({ collar: [{ id: 1 }, { id: 2 }], collarGroup: groups });
  await render(GroupsPageComponent);
  await eventually(() => expect(texts('tr[data-row-idx]')).toHaveLength(groups.length));
  return cache;
}

test('the answer to a change leaves the group open that the user has gone on to', async () => {
  const update = Promise.withResolvers<GroupDto>();
  fakeDesktopBridge({ item: { update: () => update.promise } });
  await showGroups(group(1, 'Alpha'), group(2, 'Beta'));
  await click('Remove Member');
  await answer('Delete');
  await open('Beta');
  update.resolve(group(1, 'Alpha'));
  await settle();
  expect(opened()).toContain('Beta');
});

test('in a narrow window, the table takes the place of an opened group that is gone', async () => {
  fakeDesktopBridge({});
  const cache = await showGroups(group(1, 'Alpha'), group(2, 'Beta'));
  TestBed.inject(MobileService).windowWidth.set(900);
  await settle();
  await open('Beta');
  expect([opened(), texts('quillmark-groups-table')]).toEqual([expect.stringContaining('Beta'), []]);
  cache.collarGroup.removeOneFromCache(2);
  await settle();
  expect([opened(), texts('td:nth-child(2)')]).toEqual([undefined, ['Alpha']]);
});

test.each([false, true])('a reader asks for a higher role on a group, in a browser: %s', async (isBrowser) => {
  const shell = isBrowser ? undefined : fakeDesktopBridge({ item: { getMyRequestedShares: () => [] } });
  await showGroups(group(4, 'Alpha', 'READER'));
  await click(find('table-user-roles-table .mat-mdc-select-trigger'));
  await click('Request Upgrade');
  await answer('Proceed');
  expect(shell?.callsTo('item', 'requestPermission')).toEqual([]);
});
