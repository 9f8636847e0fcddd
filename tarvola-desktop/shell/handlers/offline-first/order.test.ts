/*
 * Plays offline work on one animal or collar against a test cloud that refuses some requests, and
 * checks that waiting changes still arrive in the right order. Before each test a run fills the
 * local database and Lib.offline is set, so that work is queued for upload until the next run()
 * sends it. A later change often needs the room that an earlier one makes, so one sent out of turn
 * shows as a leftover upload, a work notice or a wrong record in the store of the cloud.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');
/** One is on an animal since February, the other on none. */
const [collarId, freeCollarId] = [41001, 41004];
const winter = 'Darted at the winter feeding site';
/**
 * The day goes into the text without padding, so it must have two digits: march(10) gives
 * 2026-03-10T00:00:00.000Z, whereas 9 would give no valid ISO date.
 */
const march = (day: number) => `2026-03-${day}T00:00:00.000Z`;

const deploymentOf = async (collar: number) => (await call('deployment', 'getByCollar', collar))[0];

async function addAnimal(name: string, collar: number, day: number) {
  const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
  const deployments = [{ collarId: collar, startDate: march(day), comment: name }];
  return call('item', 'add', 'animal', { name, animalSpeciesId, deployments });
}

async function end(collar: number, day: number) {
  await call('deployment', 'update', await deploymentOf(collar), false, { endDate: march(day), endType: 'REMOVED' });
}

/** The animal keeps a second deployment meanwhile. */
async function enterAnew() {
  // The start date is read before the deletion, so the new deployment begins exactly when the old
  // one did and overlaps it for as long as the cloud still holds the old one.
  const { id, animalId, startDate } = await deploymentOf(collarId);
  await call('deployment', 'add', { animalId, collarId, startDate: '2026-01-01', endDate: '2026-01-02' });
  await call('deployment', 'delete', id);
  await call('deployment', 'add', { animalId, collarId, startDate, comment: 'anew' });
}

describeOnBoth('changes to one animal or collar', (home) => {
  const { run } = useSynchronisation(home, cloud);
  useHandlers();
  beforeEach(async () => {
    await run();
    Lib.offline = true;
  });

  test.each([
    {
      title: 'the end of a deployment that makes room for the next',
      fault: { path: 'deployments', method: 'PUT', status: 504 },
      work: async () => {
        await end(collarId, 10);
        await addAnimal('Nova', collarId, 11);
      },
      comments: [winter, 'Nova'],
    },
    {
      title: 'a new animal whose collar went to the next one',
      fault: { path: 'animals$', method: 'POST', status: 500, times: 2 },
      work: async () => {
        await addAnimal('Nova', freeCollarId, 10);
        await end(freeCollarId, 12);
        await addAnimal('Yara', freeCollarId, 13);
      },
      comments: [winter, 'Nova', 'Yara'],
    },
    {
      title: 'the deletion of a deployment that was entered anew',
      fault: { path: 'deployments', method: 'DELETE', status: 504 },
      work: enterAnew,
      comments: ['anew', undefined],
    },
    {
      title: 'the deletion of an animal whose collar went to the next one',
      fault: { path: 'deletion', method: 'POST', status: 504 },
      work: async () => {
        await call('item', 'delete', 'animal', 101);
        await addAnimal('Nova', collarId, 11);
      },
      comments: ['Nova'],
    },
    {
      title: 'a new animal that has taken over the deployment of another',
      fault: { path: 'animals$', method: 'POST', status: 500, times: 2 },
      work: async () => {
        const { id } = await addAnimal('Nova', freeCollarId, 10);
        await end(freeCollarId, 11);
        // The move names Nova by the number given offline, so it has to wait for the POST that is
        // refused. Its start on the 12th follows the end of Nova's first deployment on the 11th.
        const move = { animalId: id, startDate: march(12), comment: 'moved' };
        await call('deployment', 'update', await deploymentOf(collarId), true, move);
      },
      comments: ['Nova', 'moved'],
    },
    {
      title: 'a new group, one of whose members has ended with its only deployment',
      fault: { path: 'animals/groups', method: 'POST', status: 500, times: 2 },
      work: async () => {
        await call('item', 'add', 'animalGroup', { id: null, name: 'Newcomers', membersIds: [101, 102] });
        await call('deployment', 'delete', (await deploymentOf(collarId)).id, true);
      },
      comments: [],
    },
  ])('keep their order when the cloud cannot take in $title', async ({ fault, work, comments }) => {
    await work();
    // A case's own times comes later in the spread and replaces the 1, as the cases with status
    // 500 do with 2. The first run must leave something queued, or the fault has tested nothing.
    cloud.control.addFault({ times: 1, ...fault });
    await run();
    expect(await UploadHelp.getList()).not.toEqual([]);
    await run();
    expect([await UploadHelp.getList(), await WorkNoticeDao.getWorkNotices()]).toEqual([[], []]);
    const stored = cloud.store.state.deployments.filter((one) => [collarId, freeCollarId].includes(one.collarId));
    // The order in the store is not under test. A plain sort puts capitals before small letters
    // and undefined last, hence 'Nova' before 'moved' and 'anew' before undefined.
    expect(stored.map(({ comment }) => comment).sort()).toEqual(comments);
  });

  test('a colleague may take the collar after a new deployment that was ended in time', async () => {
    await addAnimal('Nova', freeCollarId, 12);
    // The end is first set to the 20th and then brought forward to the 13th. The colleague's
    // deployment begins on the 17th and is in the cloud before the run, so an end on the 20th
    // would collide with it.
    for (const day of [20, 13]) await end(freeCollarId, day);
    const theirs = { collarId: freeCollarId, startDate: march(17), comment: 'theirs' };
    await (await CloudClient.signIn(cloud.url)).call('POST /user/animals', { name: 'Yara', deployments: [theirs] });
    await run();
    expect([await UploadHelp.getList(), await WorkNoticeDao.getWorkNotices()]).toEqual([[], []]);
    const stored = cloud.store.state.deployments.filter(({ comment }) => comment === 'Nova');
    expect(stored).toMatchObject([{ collarId: freeCollarId, endDate: march(13) }]);
  });

  test('a new group that waits keeps its members in view, but for one that is gone', async () => {
    const { id } = await addAnimal('Nova', freeCollarId, 10);
    await call('item', 'add', 'animalGroup', { id: null, name: 'Newcomers', membersIds: [101, id] });
    // Nova is deleted before the cloud has heard of her, so only the group is left to send, and
    // its member list must drop a number that the cloud never gets to know.
    await call('item', 'delete', 'animal', id);
    cloud.control.addFault({ path: 'user/animals', method: 'POST', status: 500, times: 2 });
    await run();
    expect(await UploadHelp.getList()).toHaveLength(1);
    const groups = await call('item', 'getAll', 'animalGroup');
    expect(groups.find(({ name }) => name === 'Newcomers')).toMatchObject({ membersIds: [101] });
  });

  test('who has lost a group or got one since keeps just the members that they were left', async () => {
    const [former, vet] = ['former@example.org', 'vet@example.org'].map((email) => [
      { email, role: 'READER' as const },
    ]);
    Lib.offline = false;
    const { id } = await call('item', 'add', 'animalGroup', { id: null, name: 'Vets', membersIds: [101, 102] });
    await call('share', 'add', 'animalGroup', id, former);
    Lib.offline = true;
    // Each address first has the group changed and then one animal of it: former loses the group
    // but gets 101, vet gets the group but loses 101. If the group's request, held up by the 504,
    // came after the animal's, former would lose 101 again and vet would regain it.
    await call('share', 'delete', 'animalGroup', id, former);
    await call('share', 'add', 'animal', 101, former);
    await call('share', 'add', 'animalGroup', id, vet);
    await call('share', 'delete', 'animal', 101, vet);
    cloud.control.addFault({ path: 'groups/.*/shares', status: 504, times: 1 });
    await run();
    await run();
    const emails = (animalId: number) => cloud.store.item('animal', animalId)?.shares.map(({ email }) => email);
    expect(emails(101)).toContain('former@example.org');
    expect(emails(101)).not.toContain('vet@example.org');
    expect(emails(102)).toContain('vet@example.org');
    expect(emails(102)).not.toContain('former@example.org');
  });

  test("an edit stays with its animal when the cloud numbers it as another one's was numbered offline", async () => {
    const [spare] = cloud.control.seedCollars({ count: 1 });
    await run();
    Lib.offline = true;
    // With a lastId of 600 every Math.random call gives 0.5995, which is to make a number handed
    // out offline meet one that the cloud gives later. The result stays below 1, as the real
    // function's does, for a lastId of up to 1000.
    vi.spyOn(Math, 'random').mockReturnValue((cloud.store.state.lastId - 0.5) / 1000);
    const [nova, vega] = [await addAnimal('Nova', freeCollarId, 10), await addAnimal('Vega', spare, 10)];
    for (const animal of [nova, vega])
      await call('item', 'update', 'animal', animal, false, { description: animal.name });
    await run();
    const made = cloud.store.items('animal').filter(({ record }) => ['Nova', 'Vega'].includes(record.name ?? ''));
    expect(made.map(({ record }) => record.description)).toEqual(['Nova', 'Vega']);
    vi.restoreAllMocks();
  });
});
