/*
 * Checks the item cache from outside: each test reads or changes collections, then compares the
 * cached items, the calls that reached a fake bridge, or the HTTP requests of a browser. Where no
 * fake bridge is installed, requests take the browser's road, on which a change to an animal or
 * animal group reads the stored record with GET before it writes with PUT. Bridge answers arrive
 * later, so those tests wait with settle() before they look at a result, while flush() answers a
 * browser's request on the spot.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, test } from 'vitest';
import type { AnyItemDto } from '#common/records/items/any-item';
import { MapService } from '#web/map/library/map.service';
import { defaultColors } from '#web/shared/colors/default-colors';
import { settle } from '#web/shared/testing/screen';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { fakeDesktopBridge, fakePhoneBridge } from '#web/testing/fake-bridges';
import { idsOf, refuse, setUpItems } from '../testing/item-test-bed';
import { TreeSelectionService } from '../tree/tree-selection.service';
import { DashboardService } from '../user/dashboard.service';
import { DataChangesService } from './data-changes.service';
import type { ItemEntityServices } from './item-entity-services';

// Desktop and phone have to behave alike, so the tests inside run once for each bridge.
describe.each([
  { road: 'desktop', fakeBridge: fakeDesktopBridge },
  { road: 'phone', fakeBridge: fakePhoneBridge },
])('over the $road bridge', ({ fakeBridge }) => {
  // Natural order puts 2 before 10. The two names that differ only in case come out as 3, 5
  // although the list brings 5 first, so the incoming order does not settle a tie.
  test('a list replaces the last one, keeps what was read of single items, and sorts naturally', async () => {
    fakeBridge({
      item: {
        get: () => ({ id: 5, parameterDataList: [] }),
        getAll: () => [
          { id: 7, name: 'Collar 10' },
          { id: 5, name: 'collar 2' },
          { id: 3, name: 'Collar 2' },
        ],
      },
    });
    // Collar 9 is not in the list and has to vanish. The label of 5 is in neither answer, so it
    // must not outlive them.
    const { cache } = setUpItems({ collar: [{ id: 9 }, { id: 5, label: 'cleared since' }] });
    cache.collar.getByKey(5);
    await settle();
    cache.collar.getAll();
    // Loading is true from the call on, not only once the bridge has been reached.
    expect(cache.collar.loading()).toBe(true);
    await settle();
    expect(idsOf(cache.collar.entities())).toEqual([3, 5, 7]);
    // The name comes from the list and parameterDataList from the earlier single read, which the
    // list does not mention. Neither answer has notifications, so the empty list was filled in.
    expect(cache.collar.byId().get(5)).toMatchObject({ name: 'collar 2', parameterDataList: [], notifications: [] });
    expect(cache.collar.byId().get(5)).not.toHaveProperty('label');
    expect(cache.collar.loading()).toBe(false);
  });

  test('a deletion shows at once, and is taken back when it fails', async () => {
    // Only the deletion of 1 is refused; that of 2 succeeds with an empty answer.
    fakeBridge({ item: { delete: (_kind, id) => void (id === 1 && refuse('no')) } });
    const { cache } = setUpItems({ animal: [{ id: 1 }, { id: 2 }] });
    cache.animal.delete(1);
    // An id given as text has to find the item stored under the number 2.
    cache.animal.delete('2');
    // Looked at before settle(), so both animals are gone before any answer is in.
    expect(cache.animal.entities()).toEqual([]);
    await settle();
    expect(idsOf(cache.animal.entities())).toEqual([1]);
  });
});

test('a partial group change is sent whole, and its removal flag does not stick', async () => {
  // The answer holds nothing but the id. Whatever the second call sends beyond that must come from
  // the cached group with the first edit applied.
  const shell = fakeDesktopBridge({ item: { update: (_kind, { id }) => ({ id }) } });
  const group = { id: 1, name: 'North', label: 'notes', membersIds: [1, 2] };
  const { cache } = setUpItems({ collarGroup: [group] });
  cache.collarGroup.update(group, { removedMembers: [1] }, true);
  await settle();
  // The third argument is left out here and has to arrive as false, although the call before
  // passed true.
  cache.collarGroup.update(group, { name: 'South' });
  // The bridge gets the group as it was before the edit, with the edit beside it: first members
  // [1, 2] with 1 to be removed, then members [2]. The empty description is added because a group
  // is sent with all its fields.
  expect(shell.callsTo('item', 'update')).toMatchObject([
    ['collarGroup', { ...group, description: '' }, true, { removedMembers: [1] }],
    ['collarGroup', { name: 'North', membersIds: [2] }, false, { name: 'South' }],
  ]);
});

test('a list that was asked for before a change does not undo it', async () => {
  // Held open by hand, so that the list can be answered after the update and the deletion are
  // done.
  const early = Promise.withResolvers<AnyItemDto[]>();
  // The first request for the list gets the held promise, the second one the newer list.
  const lists = [early.promise, [{ id: 1, name: 'new' }, { id: 3 }]];
  fakeDesktopBridge({
    item: { getAll: () => lists.shift() ?? [], update: (_kind, { id }) => ({ id }), delete: () => undefined },
  });
  const { cache } = setUpItems({ trap: [{ id: 1, name: 'old' }, { id: 2 }] });
  cache.trap.getAll();
  cache.trap.update({ id: 1 }, { name: 'new' });
  cache.trap.delete(2);
  await settle();
  // This answer still has the old name and the deleted trap 2; storing it would undo both changes.
  early.resolve([{ id: 1, name: 'old' }, { id: 2 }]);
  await settle();
  // Trap 3 occurs only in the second answer, which proves that the outdated list was dropped and
  // asked for again. Without a name it sorts before "new".
  expect(cache.trap.entities()).toMatchObject([{ id: 3 }, { id: 1, name: 'new' }]);
});

test('of an item that only the dashboard knows, a change leaves the rest as it is', () => {
  const { cache, http } = setUpItems();
  // The cache now holds just an id and a name for this animal, far less than the cloud has stored.
  cache.animal.addLightToCache([{ id: 1, name: 'Freya' }]);
  cache.animal.update({ id: 1 }, { colorRgbCode: '#123456' });
  const stored = { id: 1, name: 'Freya', dateOfBirth: '2020-05-01' };
  http.expectOne({ method: 'GET', url: '/user/animals/1' }).flush(stored);
  const { request } = http.expectOne({ method: 'PUT', url: '/user/animals/1' });
  // The date of birth was never cached. It is in the body only because the record was read first;
  // a write from the cache alone would have lost it.
  expect(request.body).toEqual({ id: 1, name: 'Freya', dateOfBirth: '2020-05-01', colorRgbCode: '#123456' });
});

test('what a colleague has changed since the page was loaded stays, and what the cloud leaves out is told', () => {
  const { cache, http, notices } = setUpItems({
    animal: [{ id: 1, name: 'Freya', description: 'old', colorRgbCode: '#123456' }],
    animalGroup: [{ id: 2, name: 'North', membersIds: [1, 3] }],
  });
  cache.animal.update({ id: 1 }, { name: 'Frida' });
  // The description differs from the cached "old", as if someone else had saved in between, and
  // the colour is missing.
  http.expectOne({ method: 'GET', url: '/user/animals/1' }).flush({ id: 1, name: 'Freya', description: 'hers' });
  const animal = http.expectOne({ method: 'PUT', url: '/user/animals/1' });
  // Three sources meet here: the name from the edit, the description from the cloud, and the
  // colour from the cache because the cloud's record has none.
  expect(animal.request.body).toEqual({ id: 1, name: 'Frida', description: 'hers', colorRgbCode: '#123456' });
  animal.flush({ id: 1, name: 'Frida' });
  // The answer also lacks description and colour, but the edited name was taken over, so nothing
  // is reported.
  expect(notices).toEqual([]);

  cache.animalGroup.update({ id: 2 }, { addedMembers: [4] });
  const inCloud = { id: 2, name: 'South', membersIds: [3, 5] };
  http.expectOne({ method: 'GET', url: '/user/animals/groups/2' }).flush(inCloud);
  const group = http.expectOne(({ method }) => method === 'PUT');
  // The added member joins the cloud's list, not the cached [1, 3]: [3, 5] and 4 give [3, 5, 4],
  // and member 1, removed meanwhile, does not return.
  expect(group.request.body).toMatchObject({ name: 'South', membersIds: [3, 5, 4] });
  group.flush(inCloud);
  // The answer lacks member 4, which was part of the edit, and that triggers the notice.
  expect(notices).toEqual(['Tarvola Web has not taken over all of this.']);
});

test('changes that follow each other quickly all stay, also those of a dialog that opened before an answer', () => {
  const shown = { id: 1, name: 'Freya', description: 'old', label: 'notes' };
  const { cache, http } = setUpItems({ animal: [shown] });
  const answerRead = (stored: object) => http.expectOne({ method: 'GET', url: '/user/animals/1' }).flush(stored);
  const expectWrite = () => http.expectOne({ method: 'PUT', url: '/user/animals/1' });
  // The null clears the description, which is why the body expected below has none.
  cache.animal.update(shown, { colorRgbCode: '#123456', description: null });
  answerRead(shown);
  const first = expectWrite();
  // Both calls still pass the animal as first shown, with its old description and without the
  // colour. These outdated fields must not be written back.
  cache.animal.update(shown, { name: 'Frida' });
  cache.animal.update(shown, { label: 'limps' });
  // Changes to one animal wait their turn: the next one reads the record only after the first
  // write is answered, or it would start from a state without that write.
  http.expectNone({ method: 'GET', url: '/user/animals/1' });
  const stored = { id: 1, name: 'Freya', label: 'notes', colorRgbCode: '#123456' };
  expect(first.request.body).toEqual(stored);
  first.flush(stored);
  answerRead(stored);
  // Refusing the second write must not hold up the third.
  expectWrite().flush({ message: 'no' }, { status: 400, statusText: 'No' });
  answerRead(stored);
  // The colour of the first change is kept and the new label added, while the name stays Freya
  // because that change was refused.
  expect(expectWrite().request.body).toEqual({ ...stored, label: 'limps' });
});

test('an item that is being read is asked for only once, unless it has changed since', async () => {
  const shell = fakeDesktopBridge({ item: { get: (_kind, id) => ({ id }) } });
  const { cache } = setUpItems();
  cache.collar.getByKey(1);
  // The number and the text mean the same item, so this call joins the read that is under way.
  cache.collar.getByKey('1');
  expect(shell.callsTo('item', 'get')).toHaveLength(1);
  // A refresh cannot use the read under way, whose answer may be older than the change.
  cache.collar.refresh(1);
  expect(shell.callsTo('item', 'get')).toHaveLength(2);
  await settle();
  // Only reads under way are shared; once settled, the item is fetched anew.
  cache.collar.getByKey(1);
  expect(shell.callsTo('item', 'get')).toHaveLength(3);
});

test('a list leaves the telemetry that was read before anything may have changed', async () => {
  fakeDesktopBridge({
    item: {
      get: (_kind, id) => ({ id, schedules: [] }),
      getAll: () => [{ id: 1 }, { id: 2 }],
      getMyRequestedShares: () => [],
    },
  });
  const { cache } = setUpItems();
  // Tells for each collar whether schedules are known. Only the single read delivers them, the
  // list does not.
  const known = () => cache.collar.entities().map(({ schedules }) => schedules !== undefined);
  for (const id of [1, 2]) cache.collar.getByKey(id);
  await settle();
  cache.collar.getAll();
  await settle();
  expect(known()).toEqual([true, true]);

  // From here on, earlier telemetry counts as outdated. Collar 2 is read again before the list
  // arrives and keeps its schedules; collar 1 is not and loses them.
  TestBed.inject(DataChangesService).everythingChanged();
  cache.collar.getByKey(2);
  cache.collar.getAll();
  await settle();
  expect(known()).toEqual([false, true]);
});

test('an emptied group is gone, an empty one may be renamed', async () => {
  // Both groups are answered with no members, so the answer alone cannot tell the emptied group
  // from the one that was empty before.
  fakeDesktopBridge({ item: { update: (_kind, { id }) => ({ id, membersIds: [] }) } });
  const { cache } = setUpItems({
    collarGroup: [
      { id: 1, membersIds: [5] },
      { id: 2, membersIds: [] },
    ],
  });
  cache.collarGroup.update({ id: 1 }, { removedMembers: [5] });
  cache.collarGroup.update({ id: 2 }, { name: 'Spare' });
  await settle();
  expect(idsOf(cache.collarGroup.entities())).toEqual([2]);
});

test('a deleted animal is no longer sent with its group, even when the groups cannot be loaded again', async () => {
  // With the list refused, member 2 can only disappear if the cached group itself is corrected.
  const shell = fakeDesktopBridge({ item: { getAll: () => refuse('offline'), update: (_kind, item) => item } });
  const { cache } = setUpItems({ animalGroup: [{ id: 5, membersIds: [1, 2] }] });
  TestBed.inject(DataChangesService).animalsDeleted([2]);
  await settle();
  cache.animalGroup.update({ id: 5 }, { label: 'notes' });
  expect(shell.callsTo('item', 'update')).toMatchObject([
    ['animalGroup', { membersIds: [1] }, false, { label: 'notes' }],
  ]);
});

test('an animal made offline stays shown and selected under the number that the cloud gives it', () => {
  fakeDesktopBridge({ item: { getAll: () => refuse('busy') } });
  const { cache } = setUpItems({ animal: [{ id: 5 }, { id: 1_000_000_007, name: 'Nova' }] });
  const tree = TestBed.inject(TreeSelectionService);
  const table = TestBed.inject(TableSelectionService);
  const map = TestBed.inject(MapService);
  tree.setSelection([1_000_000_007, 5]);
  table.selectMultiple([1_000_000_007]);
  map.selectItem(1_000_000_007);
  // Offline numbers are unique only within a kind. The group's entry comes first with the same
  // number, and applying it to the animal would give 3 instead of 12.
  TestBed.inject(DataChangesService).numbersGiven([
    { kind: 'animalGroup', offlineId: 1_000_000_007, onlineId: 3 },
    { kind: 'animal', offlineId: 1_000_000_007, onlineId: 12 },
  ]);
  expect(cache.animal.byId().get(12)).toEqual({ id: 12, name: 'Nova' });
  expect(tree.selection()).toEqual([12, 5]);
  expect([table.selectionSignal(), table.singleSelectionSignal(), map.selectedMapItemId()]).toEqual([[12], 12, 12]);
});

test('reading a collar clears a drop-off that has been detached', async () => {
  fakeDesktopBridge({ item: { get: (_kind, id) => ({ id }) } });
  const { cache } = setUpItems({ collar: [{ id: 1, internalDropOffId: 9 }] });
  cache.collar.getByKey(1);
  await settle();
  // The single read leaves the drop-off out, and here that means it is gone, so the cached 9 must
  // not be kept.
  expect(cache.collar.entities()[0].internalDropOffId).toBeUndefined();
});

test('an added collar gets a colour and its count, is selected, and survives a failed count', async () => {
  fakeDesktopBridge({
    item: { add: (_kind, { id, colorRgbCode }) => ({ id: id ?? 0, colorRgbCode }) },
    event: { countByCollar: (_type, { deviceIds }) => (deviceIds?.[0] === 1 ? 40 : refuse('busy')) },
  });
  const { cache } = setUpItems();
  cache.collar.add({ id: 1 });
  cache.collar.add({ id: 2 });
  cache.trap.add({ id: 3 });
  await settle();
  expect(cache.collar.entities().map((collar) => collar.positionCount)).toEqual([40, undefined]);
  expect(defaultColors).toContain(cache.collar.entities()[0].colorRgbCode);
  // The added trap 3 is not selected, unlike the collars.
  expect(TestBed.inject(TreeSelectionService).selectedIdSet()).toEqual(new Set([1, 2]));
});

test.each<[string, (cache: ItemEntityServices) => unknown]>([
  ['GET /web/devices/drop-offs?withAdditionalFields=true&withParameterData=true', (cache) => cache.dropOff.getAll()],
  ['GET /web/animals?withAdditionalFields=true', (cache) => cache.animal.getAll()],
  ['GET /user/traps/groups', (cache) => cache.trapGroup.getAll()],
  ['GET /user/animals/4', (cache) => cache.animal.getByKey(4)],
  ['POST /user/animals?applyCollarRoles=true', (cache) => cache.animal.add({ applyCollarRoles: true })],
  ['PUT /web/devices/collars/4', (cache) => cache.collar.update({ id: 4 }, {})],
  ['PUT /user/collars/groups/4?removeAccess=true', (cache) => cache.collarGroup.update({ id: 4 }, {}, true)],
  ['DELETE /user/cameras/4', (cache) => cache.camera.delete(4)],
])('a browser sends %s', (expected, act) => {
  const { cache, http } = setUpItems();
  act(cache);
  // expectOne also fails on a second request, so each action may send just one at first. For the
  // collar that is the PUT itself, without a read before it.
  const { method, urlWithParams } = http.expectOne(() => true).request;
  expect(`${method} ${urlWithParams}`).toBe(expected);
});

test('dashboard records fill only an empty collection, and are classed by their last reception', () => {
  // The animal collection is not empty, so the dashboard's animal 1 must not enter it; the collars
  // start empty and are filled.
  const { cache, http } = setUpItems({ animal: [{ id: 9 }] });
  const dashboard = TestBed.inject(DashboardService);
  const collar = (id: number, days: number) => ({
    id,
    color: '#123456',
    networkStatus: 'ACTIVATED',
    lastReception: new Date(Date.now() - days * 86_400_000).toISOString(),
  });
  dashboard.load();
  // Received 3 days ago counts as recent and 8 days ago as old. Collar 3 has no reception and
  // belongs to neither group.
  http
    .expectOne('/web/devices/collars/dashboard')
    .flush([collar(1, 3), collar(2, 8), { ...collar(3, 0), lastReception: null }]);
  // The animals are still unanswered, so one finished request does not end the loading.
  expect([dashboard.isLoading(), dashboard.isFirstLoad()]).toEqual([true, true]);
  http.expectOne('/web/animals/dashboard').flush([{ id: 1 }]);

  expect(dashboard.isLoading()).toBe(false);
  dashboard.load();
  expect([dashboard.isLoading(), dashboard.isFirstLoad()]).toEqual([true, false]);
  expect(cache.collar.entities()[0].colorRgbCode).toBe('#123456');
  expect(idsOf(dashboard.dashboardAnimals())).toEqual([9]);
  expect([dashboard.recentReceptionCollars(), dashboard.oldReceptionCollars()].map(idsOf)).toEqual([[1], [2]]);
});
