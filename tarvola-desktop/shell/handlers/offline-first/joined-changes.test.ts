import { beforeEach, describe, expect, test, vi } from 'vitest';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { useDatabase } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UserDownloadSync } from '#desktop/sync/user-data/user-download.sync';
import { kindOf } from '#desktop/sync/upload/entry-subjects';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');
const { run } = useSynchronisation(useDatabase(), cloud);
useHandlers();
// The run has to come before the flag is set, so that the local data match the cloud when the
// offline work begins. Later calls of `run` in the tests leave the flag alone.
beforeEach(async () => {
  await run();
  Lib.offline = true;
});

/** One is on animal 101 since February, the other on none. */
const [wornCollarId, freeCollarId] = [41001, 41004];
/**
 * Months count from zero in Date.UTC, so 2 is March and march(12) gives 2026-03-12T00:00:00.000Z,
 * whatever the time zone of the machine.
 */
const march = (day: number) => new Date(Date.UTC(2026, 2, day)).toISOString();
const ended = (day: number) => ({ endDate: march(day), endType: 'REMOVED' as const });

const deploymentsOf = (animalId: number) => call('deployment', 'getByAnimal', animalId);
/**
 * The record is read anew before each edit, so a second edit starts from what the first one left
 * locally. The edit itself travels apart, as the last argument, and names just the fields that
 * change.
 */
const editAnimal = async (id: number, edit: object) =>
  call('item', 'update', 'animal', await call('item', 'get', 'animal', id), false, edit);
const editGroup = async (id: number, edit: object) =>
  call('item', 'update', 'animalGroup', await call('item', 'get', 'animalGroup', id), false, edit);
/**
 * The id comes back even offline, when the cloud has not seen the group, so that later calls can
 * refer to it.
 */
const addGroup = async (...membersIds: number[]) =>
  (await call('item', 'add', 'animalGroup', { id: null, name: 'Pack', membersIds })).id;

/**
 * The defaults put the free collar on the animal from 10 March without an end. The cases below
 * choose their dates around that day: an end on the 12th leaves the collar free for the 13th.
 */
async function addAnimal(name = 'Nova', collarId = freeCollarId, day = 10) {
  const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
  const deployments = [{ collarId, startDate: march(day) }];
  const { id } = await call('item', 'add', 'animal', {
    id: null,
    name,
    animalSpeciesId,
    colorRgbCode: '#123456',
    deployments,
  });
  // The deployment is made along with the animal but has an id of its own, which has to be read
  // back. `first` is a snapshot and does not follow later edits.
  const [first] = await deploymentsOf(id);
  return { id, first };
}

/** Each entry as its action and what it is about. */
async function queue(): Promise<string[]> {
  // Entries without a channel are left out, since the channel is the first word of the result.
  const entries = (await UploadHelp.getList()).filter((entry) => 'channel' in entry);
  // A queued share of a group reads "add share of animalGroup", the group itself "add
  // animalGroup". The order of the list is kept, so the tests check the order of sending as well.
  return entries.map((entry) => `${entry.channel} ${entry.class === 'ShareUpload' ? 'share of ' : ''}${kindOf(entry)}`);
}

test.each<{ title: string; work: () => Promise<unknown>; waiting: string[] }>([
  {
    title: 'a new animal with all that was changed since',
    // Name, description, weight and end date are folded into the waiting addition and give no
    // entries of their own. The collar is known to the cloud and so needs its own update. The last
    // edit must not move the animal behind the group, which refers to it.
    work: async () => {
      const { id, first } = await addAnimal();
      await editAnimal(id, { name: 'Nova II' });
      const collar = await call('item', 'get', 'collar', freeCollarId);
      await call('item', 'update', 'collar', collar, false, { label: 'On Nova' });
      await call('deployment', 'update', first, false, { weight: 41.5, ...ended(12) });
      await addGroup(id);
      await editAnimal(id, { description: 'Limps' });
    },
    waiting: ['add animal', 'update collar', 'add animalGroup'],
  },
  {
    title: 'nothing of an animal that was taken back, but the group in which it was',
    // The collar can serve twice because the first deployment ends on the 12th and the second
    // starts on the 13th. Deleting the animal takes its addition and both deployments out of the
    // queue, but the group still has 101 and must go up.
    work: async () => {
      const { id, first } = await addAnimal();
      await addGroup(101, id);
      await call('deployment', 'update', first, false, ended(12));
      await call('deployment', 'add', { animalId: id, collarId: freeCollarId, startDate: march(13) });
      await call('item', 'delete', 'animal', id);
    },
    waiting: ['add animalGroup'],
  },
  {
    title: 'nothing of an animal whose only deployment was taken back',
    // The cloud has not heard of the animal, so addition and deletion cancel out instead of being
    // sent one after the other.
    work: async () => call('deployment', 'delete', (await addAnimal()).first.id, true),
    waiting: [],
  },
  {
    title: 'nothing of a group that was emptied',
    // Removing 101 leaves the group without members, so its waiting addition is dropped rather
    // than followed by an update.
    work: async () => editGroup(await addGroup(101), { removedMembers: [101] }),
    waiting: [],
  },
  {
    title: 'an edit that names an animal made since',
    // The group goes out before the animal, so its addition cannot name the animal without
    // pointing at something the cloud does not have yet. The new member therefore waits in an
    // update behind both. The change of name adds no fourth entry.
    work: async () => {
      const group = await addGroup(101);
      await editGroup(group, { addedMembers: [(await addAnimal()).id] });
      await editGroup(group, { name: 'Herd' });
    },
    waiting: ['add animalGroup', 'add animal', 'update animalGroup'],
  },
  {
    title: 'the removal of a member that is to stay with those who have got the group since',
    // Were 102 taken out of the waiting addition, the share would go out for a group of 101 alone
    // and the colleague would not get 102. The removal must thus follow the share.
    work: async () => {
      const group = await addGroup(101, 102);
      await call('share', 'add', 'animalGroup', group, [{ email: COLLEAGUE_EMAIL, role: 'READER' }]);
      await call('item', 'update', 'animalGroup', await call('item', 'get', 'animalGroup', group), false, {
        removedMembers: [102],
      });
    },
    waiting: ['add animalGroup', 'add share of animalGroup', 'update animalGroup'],
  },
  {
    title: 'an edit that needs a collar which another animal has given up since',
    // The worn collar is free from 9 March, but the cloud learns this from the first update. With
    // the new collar folded into the addition, which goes out earlier, the new deployment would
    // overlap the one of 101. The change of collar has to wait behind it.
    work: async () => {
      const { first } = await addAnimal();
      await call('deployment', 'update', (await deploymentsOf(101))[0], false, ended(9));
      await call('deployment', 'update', first, false, { collarId: wornCollarId });
    },
    waiting: ['add animal', 'update deployment', 'update deployment'],
  },
  {
    title: 'the deletion of the deployment with which an animal is made that stays',
    // The addition carries the first deployment, so that one goes up with the animal and is
    // deleted afterwards. The second is added in between, which keeps the animal from being
    // without a deployment. The end on the 12th is folded into the addition.
    work: async () => {
      const { id, first } = await addAnimal();
      await call('deployment', 'update', first, false, ended(12));
      await call('deployment', 'add', { animalId: id, collarId: freeCollarId, startDate: march(13) });
      await call('deployment', 'delete', first.id);
    },
    waiting: ['add animal', 'add deployment', 'delete deployment'],
  },
  {
    title: 'the deletion of an animal that has taken over a deployment which the cloud knows',
    // The deployment of 101 exists in the cloud and has to be moved there, which needs the new
    // animal to exist. Addition and deletion can therefore not cancel out, unlike in the cases
    // above. The end on the 9th keeps it clear of the animal's own deployment from the 10th.
    work: async () => {
      const { id } = await addAnimal();
      const [known] = await deploymentsOf(101);
      await call('deployment', 'update', known, true, { animalId: id, ...ended(9) });
      await call('item', 'delete', 'animal', id);
    },
    waiting: ['add animal', 'update deployment', 'delete animal'],
  },
  {
    title: 'the edit of an animal that the cloud was asked for without an answer',
    // Being online, the handler really sends the addition, and the cloud may have carried it out.
    // An edit folded into it could be lost when the animal is found there, so it stays an entry of
    // its own. The faults are cleared so that the run below gets through.
    work: async () => {
      Lib.offline = false;
      cloud.control.addFault({ path: 'user/animals$', method: 'POST', loseAnswer: true, outage: true });
      await editAnimal((await addAnimal()).id, { name: 'Nova II' });
      cloud.control.clearFaults();
    },
    waiting: ['add animal', 'update animal'],
  },
])('the queue holds $title', async ({ work, waiting }) => {
  await work();
  expect(await queue()).toEqual(waiting);
  // Ids are left out and members merely counted, because the cloud can give a record made offline
  // another id. Sorting makes the comparison independent of the order in which the records come.
  const view = async () => [
    (await call('item', 'getAll', 'animal')).map(({ name, description }) => [name, description]).sort(),
    (await call('item', 'getAll', 'animalGroup')).map(({ name, membersIds }) => [name, membersIds?.length]).sort(),
    (await call('deployment', 'getAll'))
      .map(({ collarId, startDate, endDate, weight }) => [collarId, startDate, endDate, weight].join())
      .sort(),
  ];
  // Taken before the run, so that the comparison at the end proves that uploading and downloading
  // again change nothing the user sees.
  const seen = await view();
  await run();
  expect([await queue(), await WorkNoticeDao.getWorkNotices()]).toEqual([[], []]);
  expect(await view()).toEqual(seen);
});

test('a refused animal is told once, as it was last corrected', async () => {
  const { id, first } = await addAnimal();
  await editAnimal(id, { name: 'Nova II' });
  // Both corrections start from the same snapshot, and the later one wins: the deployment ends on
  // the 18th, not on the 20th.
  for (const day of [20, 18]) await call('deployment', 'update', first, false, ended(day));
  // Starting on the 17th, this deployment overlaps ours, which runs from the 10th to the 18th, so
  // the cloud refuses our animal.
  const theirs = { name: 'Yara', deployments: [{ collarId: freeCollarId, startDate: march(17) }] };
  await (await CloudClient.signIn(cloud.url)).call('POST /user/animals', theirs);
  await run();
  // The array matches by length too, so a second notice would fail the test. The text must show
  // the name and the end date as last corrected.
  expect(await WorkNoticeDao.getWorkNotices()).toMatchObject([
    { title: 'Animal Nova II', text: expect.stringMatching(/overlaps.*\nEnd Deployment: 2026-03-18\n/s) },
  ]);
});

// Name, collar and start date agree, so both entries count as one animal. Where both sides have
// filled a field, the colleague's value stays and ours is told in a notice; where theirs is empty,
// ours is filled in.
test('an animal that a colleague has entered, too, only gets what it lacks of what was corrected offline', async () => {
  const { id, first } = await addAnimal();
  await editAnimal(id, { description: 'Ours', animalSex: 'FEMALE' });
  // One field of each kind: the start person collides with the colleague's, while the weight is
  // missing from theirs.
  await call('deployment', 'update', first, false, { startPerson: 'Ute', weight: 41.5 });
  const theirs = { collarId: freeCollarId, startDate: march(10), startPerson: 'Eva' };
  const colleague = await CloudClient.signIn(cloud.url);
  await colleague.call('POST /user/animals', { name: 'Nova', description: 'Theirs', deployments: [theirs] });
  await run();
  // A single match shows that no second Nova was made. Its description is the colleague's, its sex
  // comes from the offline edit.
  const made = cloud.store.items('animal').filter(({ record }) => record.name === 'Nova');
  expect(made).toMatchObject([{ record: { description: 'Theirs', animalSex: 'FEMALE' } }]);
  expect(cloud.store.state.deployments.at(-1)).toMatchObject({ ...theirs, weight: 41.5 });
  expect(await WorkNoticeDao.getWorkNotices()).toMatchObject([
    { title: 'Deployment of Nova', text: expect.stringMatching(/: Ute \(Tarvola Web: Eva\)$/) },
    { title: 'Animal Nova', text: expect.stringMatching(/: Ours \(Tarvola Web: Theirs\)$/) },
  ]);
});

describe('an addition whose request has not arrived', () => {
  // The comment marks the colleague's deployment, so that it can be told from ours even when name,
  // collar and start day agree.
  const theirs = (day: number, name: string) => ({
    name,
    deployments: [{ collarId: freeCollarId, startDate: march(day), comment: 'theirs' }],
  });
  const inCloud = () => cloud.store.state.deployments.filter(({ collarId }) => collarId === freeCollarId);

  /** The first change on a dead line, by which the application notices it. */
  async function addOnDeadLine() {
    // The flag is cleared first so that the handler tries to send, and the paused cloud lets
    // nothing arrive. The expectation after the resumption makes sure that the application has
    // gone offline by itself.
    Lib.offline = false;
    await cloud.pause();
    const animal = await addAnimal();
    await cloud.resume();
    expect(Lib.offline).toBe(true);
    return animal;
  }

  // Ours must go out with its end on the 12th to leave room for the colleague's from the 13th.
  // Sent as first made, without an end, it would overlap. Two deployments and no notice show that
  // both fit.
  test('goes out as it was corrected since', async () => {
    const { first } = await addOnDeadLine();
    await call('deployment', 'update', first, false, ended(12));
    await (await CloudClient.signIn(cloud.url)).call('POST /user/animals', theirs(13, 'Yara'));
    await run();
    expect([await queue(), await WorkNoticeDao.getWorkNotices()]).toEqual([[], []]);
    expect(inCloud()).toHaveLength(2);
  });

  // The colleague's animal equals the one taken back in name, collar and start date. The run must
  // not take it for a late result of our request and delete it.
  test('that is taken back leaves alone what a colleague has entered, too', async () => {
    const { id } = await addOnDeadLine();
    await call('item', 'delete', 'animal', id);
    await (await CloudClient.signIn(cloud.url)).call('POST /user/animals', theirs(10, 'Nova'));
    await run();
    expect([await queue(), await WorkNoticeDao.getWorkNotices()]).toEqual([[], []]);
    expect(inCloud()).toMatchObject([{ comment: 'theirs' }]);
  });
});

// If the late animal is in the download, the run can match it to the waiting addition and empty
// the queue. If it comes after the download, the addition waits for one more run.
test.each([
  { title: 'before', isDownloaded: true, waiting: [] },
  { title: 'after', isDownloaded: false, waiting: ['add animal'] },
])('what the cloud finishes late, $title the download of a run, is there once', async ({ isDownloaded, waiting }) => {
  await addAnimal();
  // The first request gets a time-out and makes nothing yet; the late completion is played by hand
  // below.
  cloud.control.addFault({ path: 'user/animals$', method: 'POST', status: 504, times: 1 });
  // Kept before the spy replaces it, so that the mock can still do the real download.
  const download = UserDownloadSync.do;
  const finishLate = async () => {
    // The recorded body of the application's own request is sent again under the same account, so
    // the cloud gets what the first request would have made.
    const [{ body }] = cloud.control.requests('user/animals$').filter(({ method }) => method === 'POST');
    await (await CloudClient.signIn(cloud.url, DEMO_EMAIL)).call('POST /user/animals', JSON.parse(body));
  };
  // The replacement holds for one call, so the second run downloads as usual.
  vi.spyOn(UserDownloadSync, 'do').mockImplementationOnce(async () => {
    if (isDownloaded) await finishLate();
    const data = await download();
    if (!isDownloaded) await finishLate();
    return data;
  });
  const names = async () => (await call('item', 'getAll', 'animal')).filter(({ name }) => name === 'Nova');
  await run();
  // Either way the user sees one Nova: the downloaded one, or the local one that still waits.
  expect([await queue(), (await names()).length]).toEqual([waiting, 1]);
  // The second run must recognise the animal that came after the download instead of sending it
  // again, which the count in the cloud confirms below.
  await run();
  expect([await queue(), (await names()).length]).toEqual([[], 1]);
  expect(cloud.store.items('animal').filter(({ record }) => record.name === 'Nova')).toHaveLength(1);
});
