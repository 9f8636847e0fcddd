import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { Edit } from '#common/records/edits';
import type { DeploymentDto } from '#common/records/items/deployment';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { UserDao } from '#desktop/database/dao/user.dao';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { ItemEntity } from '#desktop/database/entities/items/item.entity';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ShareUploadEntity } from '#desktop/database/entities/uploads/share-upload.entity';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { useDatabase } from '#desktop/database/testing/use-database';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { SyncService } from '../sync.service';
import { useSynchronisation } from '../testing/use-synchronisation';
import { UploadHelp } from './upload.help';

const cloud = await useStandIns('small');
const home = useDatabase();
const { run, signIn } = useSynchronisation(home, cloud);
/**
 * The numbers 8 and 7 exist in the home database alone, as for anything made offline, while collar
 * 41004 is one that the cloud knows. An accepted addition has to swap such local numbers for the
 * cloud's wherever waiting entries mention them.
 */
const deployment: DeploymentDto = { id: 8, animalId: 7, collarId: 41004, startDate: '2026-01-01T00:00:00.000Z' };
const reader = [{ email: COLLEAGUE_EMAIL, role: 'READER' as const }];

/**
 * The order of the arguments is part of a test's meaning: an older entry that waits holds back
 * younger ones about the same thing, so an addition has to come before whatever refers to it.
 */
async function queue(...rows: object[]): Promise<void> {
  for (const row of rows) await InsertQuery.do(row);
}
const queueLength = async () => (await UploadHelp.getList()).length;
/**
 * Looks up by name because the cloud numbers what it makes itself, so a test cannot know the id
 * beforehand.
 */
const named = (kind: 'animal' | 'animalGroup', name: string) =>
  cloud.store.items(kind).filter(({ record }) => record.name === name);

beforeEach(run);

// Both faults hit the request for the group. Of the four entries the animal alone gets through in
// the first run; the group, the share and the deployment edit remain, hence 3.
test.each([
  { fault: { cut: true }, waiting: 3 },
  { fault: { status: 504 }, waiting: 3 },
])(
  'offline work reaches the cloud once and under its ids, although $fault keeps $waiting entries in the first run',
  async ({ fault, waiting }) => {
    await queue(
      new ItemUploadEntity('add', 'animal', 7, { id: 7, name: 'Nova', deployments: [deployment] }),
      new ItemUploadEntity('add', 'animalGroup', 9, { id: 9, name: 'Newcomers', membersIds: [7] }),
      new ShareUploadEntity('add', 'animal', 7, reader),
      new DeploymentUploadEntity('update', 8, { ...deployment, comment: 'edited' }),
    );
    cloud.control.addFault({ path: 'animals/groups', method: 'POST', ...fault });
    // The run may resolve or reject here. If it rejects, the message has to name the request with
    // the fault, so an unrelated failure still breaks the test.
    await run().catch((failure: unknown) => expect(failure).toMatch('animals/groups'));
    expect(await queueLength()).toBe(waiting);

    cloud.control.clearFaults();
    // The group was stored with isSent before its request went out, so settle first asks findMade
    // whether the cloud has it after all. If not, takeAsUnsent makes it a fresh entry, which the
    // loop in uploadEntities picks up again within this run. That look is what prevents a second
    // group.
    await run();
    expect(named('animal', 'Nova')).toMatchObject([
      { shares: expect.arrayContaining([expect.objectContaining(reader[0])]) },
    ]);
    // From here on the cloud's id stands for the local 7: the group's members and the deployment
    // must both carry it. As toMatchObject also compares the length of arrays, a list with one
    // element rules out duplicates too.
    const { id } = named('animal', 'Nova')[0].record;
    expect(named('animalGroup', 'Newcomers')).toMatchObject([{ record: { membersIds: [id] } }]);
    expect(cloud.store.state.deployments.filter(({ animalId }) => animalId === id)).toMatchObject([
      { comment: 'edited' },
    ]);
    expect(await queueLength()).toBe(0);
  },
);

test('an accepted addition leaves alone what a colleague has been told meanwhile', async () => {
  await queue(
    new ItemUploadEntity('add', 'animal', 7, { id: 7, name: 'Nova' }),
    new ItemUploadEntity('add', 'animal', 8, { id: 8, name: 'Hers' }),
    new ItemUploadEntity('add', 'animalGroup', 9, { id: 9, name: 'Hers', membersIds: [8] }),
  );
  const entries = await UploadHelp.getAll();
  // Forces an overlap: while the first acceptance reads the queue, the second one completes, and
  // the first then goes on with the outdated list. The replacement works once, so the nested
  // accept reads the real queue.
  vi.spyOn(UploadHelp, 'getAll').mockImplementationOnce(async () => {
    await UploadHelp.accept(entries[1], { id: 1008 });
    return entries;
  });
  await UploadHelp.accept(entries[0], { id: 1007 });
  // The outdated list still has member 8. Had the first acceptance written that copy back, 1008
  // would be lost and the group would point to a number that the cloud has never given.
  expect(await UploadHelp.getList()).toMatchObject([{ dto: { membersIds: [1008] } }]);
});

test('an accepted entry without content leaves the queue at once, a command that meets no cloud stays', async () => {
  await queue(
    new ShareUploadEntity('delete', 'collar', 41001, reader),
    WriteCommandUploadEntity.fromVirtualFence(41001),
  );
  // A success with an empty body has to count as acceptance, although there is nothing in it to
  // parse.
  cloud.control.addFault({ path: 'shares/delete', status: 200, body: '' });
  cloud.control.addFault({ path: 'commands/offline', cut: true });
  await expect(run()).rejects.toMatch('commands/offline');
  expect(await UploadHelp.getList()).toMatchObject([{ class: 'WriteCommandUpload' }]);
  cloud.control.clearFaults();
  // The command was marked as sent before its connection was cut, so this run first asks the cloud
  // whether it has the command already, and uploads it only if that is not confirmed.
  await run();
  expect(cloud.control.requests('commands/offline')).toMatchObject([{ status: 200 }]);
});

test('a command of the same millisecond follows what was made offline', async () => {
  const group = new ItemUploadEntity('add', 'animalGroup', 9, { id: 9, name: 'Newcomers', membersIds: [101] });
  // Overwrites the command's time with the group's, so time alone cannot tell the two apart.
  // Neither may hide the other or be left behind: one command request and an empty queue are
  // expected.
  await queue(group, Object.assign(WriteCommandUploadEntity.fromVirtualFence(41001), { time: group.time }));
  await run();
  expect(cloud.control.requests('commands/offline')).toHaveLength(1);
  expect(await queueLength()).toBe(0);
});

test('a refused entry is skipped, and waits with what it would have made for its user to read it', async () => {
  // The first five entries meet a refusal, directly or through what they belong to. The last one
  // is about a collar that no fault touches, and shows that refusals do not stop the replay.
  await queue(
    new DeploymentUploadEntity('delete', 1, { ...deployment, id: 1, animalName: 'Ylva' }),
    new ItemUploadEntity('update', 'animal', 101, { id: 101, name: 'Freya', edit: { name: 'Freya II' } }),
    new ItemUploadEntity('add', 'animal', 7, { id: 7, name: 'Nova', deployments: [{ ...deployment, weight: 41.5 }] }),
    new DeploymentUploadEntity('add', 9, { ...deployment, id: 9, animalName: 'Nova', startDate: '2025-01-01' }),
    new ItemUploadEntity('add', 'animalGroup', 9, { id: 9, name: 'Newcomers', membersIds: [7, 101, 102] }),
    new ItemUploadEntity('update', 'collar', 41004, { id: 41004, label: 'Spare' }),
  );
  for (const [method, path] of Object.entries({ POST: 'animals', PUT: 'animals', DELETE: 'deployments' })) {
    cloud.control.addFault({ path: `^/user/${path}`, method, status: 403, message: 'You may not do this.' });
  }
  // Cuts a request that comes after the replay, so the run as a whole fails. The notices and the
  // emptied queue must outlast that.
  cloud.control.addFault({ path: '/web/events/', cut: true });
  await expect(run()).rejects.toMatch('/web/events/');
  await SyncService.end();
  expect(home.log()).toContain('item add AnimalEntity userUpload skipped');
  expect([await queueLength(), await SelectQuery.share.own('collar', 41004)]).toMatchObject([0, { label: 'Spare' }]);

  // Notices belong to the user whose entries were refused: a colleague who signs in on the same
  // database sees none, and they are there again when their owner returns.
  await signIn(COLLEAGUE_EMAIL);
  expect(await WorkNoticeDao.getWorkNotices()).toEqual([]);
  await signIn(DEMO_EMAIL);
  const notices = await WorkNoticeDao.getWorkNotices();
  const capture = 'Collar: 41004\nStart Deployment: 2026-01-01\nWeight (kg): 41.5';
  // The refusal of Nova reaches what depends on it. Deployment 9 belongs to animal 7 and is told
  // as refused along with it, and the group loses member 7, so its notice lists just 101 and 102,
  // Freya and Kira. Freya keeps her old name there, as the renaming was refused too. The collar's
  // label went through and has no notice.
  expect(notices).toMatchObject([
    { title: 'Deployment of Ylva', text: 'You may not do this.\nYou had deleted it.' },
    { title: 'Animal Freya', text: 'You may not do this.\nYou had entered:\nName: Freya II' },
    { title: 'Animal Nova', text: `You may not do this.\nYou had entered:\nName: Nova\n${capture}` },
    {
      title: 'Deployment of Nova',
      text: expect.stringMatching(/^What this belongs to was refused.\n.*\nCollar: 41004/),
    },
    { title: 'Animal group Newcomers', text: expect.stringMatching(/\nMembers: Freya, Kira$/) },
  ]);
  cloud.control.clearFaults();
  await run();
  // Nothing waits any more, yet the summary keeps reporting leftovers as long as notices are
  // unread. It turns undefined in the run after their removal.
  expect(SyncService.getLatestSyncLeftovers()).toMatch(/^Synchronized .*, but not all was taken over/);
  await WorkNoticeDao.removeWorkNotices(notices);
  await run();
  expect([SyncService.getLatestSyncLeftovers(), await WorkNoticeDao.getWorkNotices()]).toEqual([undefined, []]);
});

test('a deletion whose answer was lost is done, and leaves no notice', async () => {
  await queue(
    new ItemUploadEntity('delete', 'animal', 102, { id: 102 }),
    new ItemUploadEntity('delete', 'animalGroup', 201, { id: 201 }),
    // As earlier versions have queued it.
    new DeploymentUploadEntity('delete', 1),
  );
  // Each round loses the answer to one deletion that the cloud has carried out. When the entry is
  // sent again the cloud reports the thing as missing, which settleRefused takes as success for a
  // deletion, before it would come to dropping the entry with a notice.
  for (const path of ['deletion', 'animals/groups', 'deployments/']) {
    cloud.control.addFault({ path, method: path === 'deletion' ? 'POST' : 'DELETE', loseAnswer: true, outage: true });
    await run().catch((failure: unknown) => expect(failure).toMatch('failed with error'));
    cloud.control.clearFaults();
  }
  await run();
  expect([await queueLength(), await WorkNoticeDao.getWorkNotices()]).toEqual([0, []]);
});

describe('what a colleague has entered too gets what it lacks, and keeps the rest', () => {
  const span = { collarId: 41004, startDate: '2025-01-01T00:00:00.000Z', endDate: '2025-02-01T23:59:59.999Z' };
  const entered = { ...span, weight: 41.5, comment: 'Torn left ear', startLatitude: 60.1, startLongitude: 15.2 };
  const theirs = { ...span, startPerson: 'Eva', startLatitude: 60 };
  const numbers = { id: expect.any(Number), animalId: expect.any(Number) };
  // What the merge should give: weight and comment fill gaps in their deployment, while their
  // person and latitude 60 stay. The longitude 15.2 is not filled in although theirs has none,
  // since beside their latitude it would make a place that nobody entered. Both coordinates are
  // told in the notice instead.
  const completed = { ...entered, ...theirs, startLongitude: undefined, ...numbers };
  const text = expect.stringMatching(/: 60.1 \(Tarvola Web: 60\)\nStart Longitude: 15.2 \(Tarvola Web: none\)$/);
  const deployments = () => cloud.store.state.deployments.filter(({ collarId }) => collarId === 41004);
  const asColleague = async (request: string, body: object) =>
    (await CloudClient.signIn(cloud.url)).call(request, body);

  test('a new animal', async () => {
    await asColleague('POST /user/animals', { name: 'Nova', description: 'Theirs', deployments: [theirs] });
    const first = { ...entered, id: 8, animalId: 7 };
    const nova = { id: 7, name: 'Nova', animalSex: 'FEMALE' as const, description: 'Ours', deployments: [first] };
    await queue(new ItemUploadEntity('add', 'animal', 7, nova));
    await run();
    // The sex was missing in their animal and is added; the description was there and stays
    // Theirs, so Ours is found in the notice alone.
    expect(named('animal', 'Nova')).toMatchObject([{ record: { animalSex: 'FEMALE', description: 'Theirs' } }]);
    expect(deployments()).toEqual([completed]);
    expect(await WorkNoticeDao.getWorkNotices()).toMatchObject([
      { title: 'Deployment of Nova', text },
      { title: 'Animal Nova', text: expect.stringMatching(/\nDescription: Ours \(Tarvola Web: Theirs\)$/) },
    ]);
  });

  test('a new deployment', async () => {
    await asColleague('POST /user/animals/101/deployments', theirs);
    await queue(new DeploymentUploadEntity('add', 8, { ...entered, id: 8, animalId: 101 }));
    await run();
    // A list with exactly one deployment for the collar shows that the entry was merged into
    // theirs and not added beside it.
    expect(deployments()).toEqual([completed]);
    expect(await WorkNoticeDao.getWorkNotices()).toMatchObject([{ title: 'Deployment of Freya', text }]);
  });

  test('who may not change it is told all that it lacks', async () => {
    await asColleague('POST /user/animals/101/deployments', span);
    cloud.control.addFault({ path: 'user/deployments/', method: 'PUT', status: 403 });
    await queue(new DeploymentUploadEntity('add', 8, { ...entered, id: 8, animalId: 101 }));
    await run();
    const [{ text: told }] = await WorkNoticeDao.getWorkNotices();
    // Their deployment has just the span, so weight, comment, latitude and longitude are the four
    // values that it lacks. As the completing PUT is refused, all four must be told, each against
    // none.
    expect(told.match(/: .* \(Tarvola Web: none\)$/gm)).toHaveLength(4);
  });
});

describe('a waiting edit', () => {
  const rename = { name: 'Mine', description: 'Limps', label: 'Check' };
  const animal = {
    ...rename,
    animalSex: 'MALE' as const,
    dateOfBirth: '2020-05-01T00:00:00.000Z',
    dateOfDeath: '2026-01-02T23:59:59.999Z',
    deathComment: 'Road',
  };
  const capture = {
    collarId: 41004,
    startDate: '2025-01-02T00:00:00.000Z',
    startLatitude: 60.123_456,
    startLongitude: 0,
    startPerson: 'Eva',
    endDate: '2025-02-02T23:59:59.999Z',
    endType: 'REMOVED' as const,
    endLatitude: 60,
    endLongitude: 15.5,
    endPerson: 'Jan',
    age: 'YEARLING' as const,
    weight: 41.5,
    comment: 'Torn left ear',
  };
  // Turns an edit into one that clears its fields, except for name, collar and start date, which
  // keep their values. The rename above becomes name Mine with description and label null.
  const emptied = (edit: Edit): Edit =>
    Object.fromEntries(
      Object.entries(edit).map(([field, value]) => [
        field,
        ['name', 'collarId', 'startDate'].includes(field) ? value : null,
      ]),
    );
  const edit = (kind: 'animal' | 'collar' | 'animalGroup', id: number, made: Edit) =>
    new ItemUploadEntity('update', kind, id, { id, edit: made });
  const notices = async () => (await WorkNoticeDao.getWorkNotices()).map(({ title, text }) => `${title}: ${text}`);

  test('that the cloud has taken over needs no notice', async () => {
    const [{ id }] = cloud.store.state.deployments.filter(({ animalId }) => animalId === 101);
    const animalSpeciesId = cloud.store.item('animal', 102)?.record.animalSpeciesId;
    // The first round sets values and the second clears them again. The member lists stay outside
    // change, as emptied would turn them into null; in the second round they ask for what is
    // already so, which must not cause a notice either.
    for (const change of [(made: Edit) => made, emptied]) {
      await queue(
        edit('animal', 101, change({ ...animal, animalSpeciesId })),
        edit('collar', 41004, change(rename)),
        edit('animalGroup', 201, { ...change(rename), addedMembers: [102], removedMembers: [101] }),
        new DeploymentUploadEntity('update', id, { ...deployment, id, edit: change(capture) }),
      );
      await run();
      expect([await queueLength(), await notices()]).toEqual([0, []]);
    }
    // Guards against an empty success: without it, an edit that never arrived but raised no notice
    // would pass.
    expect(cloud.store.state.deployments.find((one) => one.id === id)).toMatchObject({ startDate: capture.startDate });
  });

  test('of somebody who may only read by now is told, apart from the personal notes', async () => {
    const shares = [{ email: DEMO_EMAIL, role: 'READER' as const }];
    const cloudSays = { name: 'Freya', dateOfDeath: '2026-01-01T00:00:00.000Z', description: undefined };
    // Takes the user's right to write away in the cloud while the edits still wait at home.
    cloud.control.putItem({ kind: 'animal', record: { id: 101, ...cloudSays }, shares });
    cloud.control.putItem({ kind: 'animalGroup', record: { id: 201, name: 'Herd', membersIds: [101] }, shares });
    await queue(
      edit('animal', 101, { ...rename, dateOfDeath: null }),
      edit('animalGroup', 201, { addedMembers: [102], removedMembers: [101] }),
    );
    await run();
    const start = 'Tarvola Web has not taken over all of this.\nYou had entered:';
    expect(await notices()).toEqual([
      `Animal Freya: ${start}\nName: Mine (Tarvola Web: Freya)\nDescription: Limps (Tarvola Web: none)\n` +
        'Date of Death: none (Tarvola Web: 2026-01-01)',
      expect.stringMatching(/\nMembers: Kira\nRemoved Members: Freya$/),
    ]);
    // The label is personal, so a reader may still set it. It is taken over and therefore does not
    // appear in the notice above.
    expect(await SelectQuery.share.own('animal', 101)).toMatchObject({ label: 'Check' });
  });
});

test('a group reaches the cloud without a member that a colleague has deleted, unless it has no other', async () => {
  const group = (id: number, name: string, membersIds: number[]) =>
    new ItemUploadEntity('add', 'animalGroup', id, { id, name, membersIds });
  const extended = { name: 'Herd', addedMembers: [102, 103] };
  await queue(
    group(7, 'Pack', [101, 102]),
    group(8, 'Alone', [102]),
    new ItemUploadEntity('update', 'animalGroup', 201, { id: 201, edit: extended }),
  );
  // Deletes the animal directly in the cloud, so the home database still knows 102 and the queued
  // groups still name it.
  await (await CloudClient.signIn(cloud.url, DEMO_EMAIL)).call('DELETE /user/animals/102');
  await run();
  // In withoutLost, Pack has lost 102 out of 101 and 102, so it goes out again with 101. The edit
  // of Herd goes on with 103 in the same way. Alone has lost its one member, so nothing is left to
  // send, and it is dropped with a notice.
  expect(named('animalGroup', 'Pack')).toMatchObject([{ record: { membersIds: [101] } }]);
  expect(named('animalGroup', 'Herd')).toMatchObject([{ record: { membersIds: expect.arrayContaining([101, 103]) } }]);
  expect(named('animalGroup', 'Alone')).toEqual([]);
  expect(await WorkNoticeDao.getWorkNotices()).toMatchObject([
    { title: 'Animal group Alone', text: expect.stringMatching(/not found.*\nMembers: Kira$/s) },
  ]);
});

test('a deployment whose answer was lost is found, although its animal was deleted later', async () => {
  await queue(
    new DeploymentUploadEntity('add', 8, {
      id: 8,
      animalId: 102,
      collarId: 41004,
      startDate: '2001-01-01',
      endDate: '2001-02-01',
    }),
    new ItemUploadEntity('delete', 'animal', 102, { id: 102 }),
  );
  // The cloud makes the deployment, but the answer to this one request is lost. It has to be found
  // again before the queued deletion takes its animal away; otherwise the user would get a notice
  // about a deployment that had in fact arrived.
  cloud.control.addFault({ path: 'animals/102/deployments', method: 'POST', loseAnswer: true, times: 1 });
  await run();
  expect(await WorkNoticeDao.getWorkNotices()).toEqual([]);
  expect(cloud.store.item('animal', 102)).toBeUndefined();
});

test('a group that was made again outlives the one that it replaces, whose deletion has to wait', async () => {
  const { id, name, membersIds } = cloud.store.items('collarGroup')[0].record;
  await ItemDao.delete('collarGroup', id);
  // Old and new group share name and members, so a lookup by content could mistake one for the
  // other while the deletion waits.
  await queue(
    new ItemUploadEntity('delete', 'collarGroup', id, { id }),
    new ItemUploadEntity('add', 'collarGroup', 7, { id: 7, name, membersIds }),
  );
  cloud.control.addFault({ path: `groups/${id}`, method: 'DELETE', status: 504, times: 1 });
  await run();
  await run();
  const left = cloud.store.items('collarGroup').filter(({ record }) => record.name === name);
  // Two groups of that name would mean that the deletion was lost, none that it hit the new group.
  expect(left).toMatchObject([{ record: { membersIds } }]);
});

test.each([
  { status: 500, times: 2 },
  { status: 429, times: 1 },
])('a fault of the cloud ($status) keeps the changes of its subject in the queue and in view', async (fault) => {
  const rename = (name: string) => new ItemUploadEntity('update', 'animal', 101, { id: 101, edit: { name } });
  await queue(
    rename('First'),
    rename('Second'),
    new ItemUploadEntity('update', 'collar', 41004, { id: 41004, label: 'Spare' }),
  );
  // The fault is limited by times and is used up in the first run, so the second needs no
  // clearFaults.
  cloud.control.addFault({ path: 'animals/101$', method: 'PUT', ...fault });
  await run();
  // The first renaming waits because of the fault, and the second because it is about the same
  // animal; sent ahead, it would later be overwritten by First. The collar is another subject and
  // goes out.
  expect(SyncService.getLatestSyncLeftovers()).toContain('2 changes still wait.');
  expect(named('animal', 'First')).toEqual([]);
  // The download of the same run must not hide the waiting changes: the local row shows the result
  // of both edits, not the cloud's name.
  expect(await SelectQuery.oneById(ItemEntity, 'animal_101')).toMatchObject({ name: 'Second' });
  expect(await SelectQuery.share.own('collar', 41004)).toMatchObject({ label: 'Spare' });
  await run();
  expect([await queueLength(), named('animal', 'Second').length]).toEqual([0, 1]);
});

test('only the flagged account rows are sent, and only once', async () => {
  const writes = () => cloud.control.requests().filter(({ method }) => method === 'PUT');
  await UpdateQuery.own(UserEntity, { newsletter: true, doUpload: true });
  // Tab and both group ids are null, for which no request is made, so the nodes are the one part
  // of the selection that is sent.
  await UpdateQuery.own(UserSelectionEntity, {
    ids: '',
    tab: null,
    animalGroupId: null,
    collarGroupId: null,
    doUpload: true,
  });
  await run();
  expect(
    writes()
      .map(({ path }) => path)
      .toSorted(),
  ).toEqual(['/selection/treeview/nodes', '/user/account']);
  // The flag is cleared after a successful sending while the value stays, which is why the next
  // run writes nothing.
  expect(await SelectQuery.own(UserEntity)).toMatchObject({ newsletter: true, doUpload: false });
  await run();
  expect(writes()).toEqual([]);
});

test.each([
  { status: 200, body: 'null' },
  { status: 204, body: '' },
])(
  'a new user, for whom the cloud answers $status "$body", is synchronised, and chooses preferences',
  async (answer) => {
    // The anchored pattern keeps the fault to the selection itself and off the longer paths below
    // it. Both answers stand for a user without stored rows, and a local row must still come to
    // exist, so that preferences can be changed afterwards.
    for (const path of ['userpreferences', 'selection$']) cloud.control.addFault({ path, method: 'GET', ...answer });
    await run();
    expect(await SelectQuery.own(UserSelectionEntity)).toBeDefined();
    expect(await UserDao.setPreferences({ showMarkers: false })).toMatchObject({ showMarkers: false });
  },
);
