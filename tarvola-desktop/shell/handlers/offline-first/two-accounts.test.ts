/*
 * Checks two accounts that take turns on the same local database and share an animal and a collar.
 * The signIn helper switches between them with the cloud paused or running, and a login with the
 * cloud running also synchronises, so the order of the logins decides whose waiting changes are
 * sent when. Changes of one account often depend on those of the other, such as an edit of an
 * animal that has not been sent yet, and must wait without getting lost, overtaking or undoing
 * each other. The last group opens a second connection to one Postgres server to test the lock
 * around the local data.
 */
import { setTimeout as delay } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { DeploymentDto } from '#common/records/items/deployment';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { LibService } from '#desktop/database/lib.service';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { openPostgres } from '#desktop/database/source/open-postgres';
import { describeOnBoth, useDatabase } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { UserInsertSync } from '#desktop/sync/user-data/user-insert.sync';
import { findAccount } from '#stand-ins/cloud/account/accounts';
import { COLLEAGUE_EMAIL, DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { AppService } from '../../app/app.service';
import { AuthService } from '../../auth/auth.service';
import { WindowService } from '../../windows/window.service';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');
const collarId = 41004;
/**
 * Both roles allow edits, so where a test expects a change to wait, missing rights are not the
 * reason.
 */
const shares = [
  { email: DEMO_EMAIL, role: 'OWNER' as const },
  { email: COLLEAGUE_EMAIL, role: 'DATA_MANAGER' as const },
];

describeOnBoth('two accounts on one database', (home) => {
  useSynchronisation(home, cloud);
  useHandlers();

  /** Signs in as a user would; the login synchronises when the cloud can be reached. */
  async function signIn(username: string, { offline }: { offline: boolean }): Promise<void> {
    // The cloud is paused or resumed before the login, and the flag is reset, so that the login
    // has to find out by itself whether it can reach the cloud. The check at the end makes sure
    // that it did.
    await (offline ? cloud.pause() : cloud.resume());
    Lib.offline = false;
    home.provider.loginDto = { username, password: DEMO_PASSWORD };
    await AuthService.login({ username, password: DEMO_PASSWORD, stayLoggedIn: false });
    expect([Lib.offline, Lib.userEmail]).toEqual([offline, username]);
  }

  // The deployment has no end and always takes the same collar. A second animal can therefore be
  // added only after the first one's deployment has been ended or removed.
  async function addAnimal(startDate = '2026-01-01') {
    const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
    const deployments = [{ collarId, startDate }];
    return call('item', 'add', 'animal', { id: null, name: 'Nova', animalSpeciesId, deployments }, true);
  }
  const animals = async () => (await call('item', 'getAll', 'animal')).filter(({ name }) => name === 'Nova');
  const inCloud = () => cloud.store.items('animal').filter(({ record }) => record.name === 'Nova');

  // The colleague signs in first and the demo user last, so the local database holds the data of
  // both and a test starts as the demo user, online.
  beforeEach(async () => {
    vi.spyOn(WindowService, 'login').mockResolvedValue();
    cloud.control.putItem({ kind: 'collar', record: { id: collarId }, shares });
    cloud.control.putItem({ kind: 'animal', record: { id: 101 }, shares });
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    await signIn(DEMO_EMAIL, { offline: false });
  });
  afterEach(() => void vi.restoreAllMocks());

  // In the first order the demo user's run creates the animal before the colleague's edits are
  // sent. In the second the colleague comes first, when the cloud doesn't know the animal yet, so
  // her edits have to outlast that run and go out with her next one.
  test.each([{ order: [DEMO_EMAIL, COLLEAGUE_EMAIL] }, { order: [COLLEAGUE_EMAIL, DEMO_EMAIL, COLLEAGUE_EMAIL] }])(
    "a colleague's changes to an animal that was made offline reach it after runs of $order",
    async ({ order }) => {
      await signIn(DEMO_EMAIL, { offline: true });
      const { id } = await addAnimal();
      await signIn(COLLEAGUE_EMAIL, { offline: true });
      await call('item', 'update', 'animal', { ...(await call('item', 'get', 'animal', id)), description: 'shy' });
      const [deployment] = await call('deployment', 'getByAnimal', id);
      await call('deployment', 'update', { ...deployment, weight: 70 });

      for (const username of order) {
        await signIn(username, { offline: false });
        // The colleague signs in offline after each run, so that the check reads the local
        // database only. Her edit has to be in view whether or not it has been sent.
        await signIn(COLLEAGUE_EMAIL, { offline: true });
        expect(await animals()).toMatchObject([{ description: 'shy' }]);
      }
      expect(inCloud()).toMatchObject([{ record: { description: 'shy' } }]);
      const { deployments } = cloud.store.state;
      expect(deployments.filter((stored) => stored.collarId === collarId)).toMatchObject([{ weight: 70 }]);
      expect(await UploadHelp.getList()).toEqual([]);
    },
  );

  test("a colleague's run and edits leave waiting changes in view, and the next edit builds on them", async () => {
    await signIn(DEMO_EMAIL, { offline: true });
    const animal = await call('item', 'get', 'animal', 101);
    await call('item', 'update', 'animal', animal, false, { name: 'Renamed' });
    const { id } = await addAnimal();
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    // This copy was read before the rename and still has the old name. Only the description is
    // passed as the change, so the name that waits for the demo user stays in the local record.
    await call('item', 'update', 'animal', animal, false, { description: 'shy' });
    expect(await call('item', 'get', 'animal', 101)).toMatchObject({ name: 'Renamed', description: 'shy' });

    await signIn(DEMO_EMAIL, { offline: true });
    expect(await call('deployment', 'getByAnimal', id)).toMatchObject([{ collarId }]);
    const seen = await call('item', 'get', 'animal', 101);
    await call('item', 'update', 'animal', { ...seen, colorRgbCode: '#123456' });
    await signIn(DEMO_EMAIL, { offline: false });
    expect(await call('item', 'get', 'animal', 101)).toMatchObject({ name: 'Renamed', colorRgbCode: '#123456' });
    expect(inCloud()).toHaveLength(1);
  });

  test('a change joins those of its group that wait for another user, and stays the last', async () => {
    await signIn(DEMO_EMAIL, { offline: true });
    const { id } = await addAnimal();
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    const group = await call('item', 'add', 'animalGroup', { id: null, name: 'Hers', membersIds: [101] });
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    await call('item', 'update', 'animalGroup', group, false, { addedMembers: [id] });
    await call('item', 'update', 'animalGroup', group, false, { name: 'Older' });
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    // The colleague is online, but her earlier changes wait for an animal that only the demo user
    // can send. If 'Newer' went straight to the cloud, the waiting 'Older' would overwrite it
    // later, so it has to join the queue behind them.
    await call('item', 'update', 'animalGroup', group, false, { name: 'Newer' });

    for (const email of [DEMO_EMAIL, COLLEAGUE_EMAIL]) await signIn(email, { offline: false });
    const membersIds = [101, ...inCloud().map(({ record }) => record.id)];
    expect(cloud.store.item('animalGroup', group.id)?.record).toMatchObject({ name: 'Newer', membersIds });
    expect(await call('item', 'get', 'animalGroup', group.id)).toMatchObject({ name: 'Newer', membersIds });
  });

  test.each([
    {
      title: 'ended',
      change: (worn: DeploymentDto) =>
        call('deployment', 'update', worn, false, { endDate: '2026-01-31', endType: 'REMOVED' }),
      startDate: '2026-02-01',
      comments: ['former', 'hers'],
    },
    {
      title: 'deleted',
      change: ({ id }: DeploymentDto) => call('deployment', 'delete', id),
      startDate: '2026-01-01',
      comments: ['hers'],
    },
  ])(
    'a deployment comes after the one that a colleague has $title offline',
    async ({ change, startDate, comments }) => {
      const deployment = { animalId: 101, collarId, endDate: '2026-02-10' };
      const worn = await call('deployment', 'add', { ...deployment, startDate: '2026-01-01', comment: 'former' });
      await signIn(DEMO_EMAIL, { offline: true });
      await change(worn);
      await signIn(COLLEAGUE_EMAIL, { offline: true });
      await call('deployment', 'add', { ...deployment, startDate, comment: 'hers' });

      // In the colleague's first run the cloud still has the former deployment up to 10 February,
      // which overlaps hers from 1 February or 1 January. Hers must wait without a notice until
      // the demo user's run has ended or deleted the former one, and goes out with the third
      // login.
      for (const email of [COLLEAGUE_EMAIL, DEMO_EMAIL, COLLEAGUE_EMAIL]) await signIn(email, { offline: false });
      const stored = cloud.store.state.deployments.filter((one) => one.collarId === collarId);
      expect(stored.map(({ comment }) => comment)).toEqual(comments);
      expect(await WorkNoticeDao.getWorkNotices()).toEqual([]);
    },
  );

  test('a deployment of a new animal comes after the end that a colleague has given the one before', async () => {
    const [other] = cloud.control.seedCollars({ count: 1 });
    await signIn(DEMO_EMAIL, { offline: false });
    await signIn(DEMO_EMAIL, { offline: true });
    const { id: animalId } = await addAnimal();
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    const [worn] = await call('deployment', 'getByAnimal', animalId);
    await call('deployment', 'update', worn, false, { endDate: '2026-01-31', endType: 'REMOVED' });
    await signIn(DEMO_EMAIL, { offline: true });
    await call('deployment', 'add', { animalId, collarId: other, startDate: '2026-02-01' });

    // The first run creates the animal with its open deployment, the second sends the end on 31
    // January, and only then is there room for the one from 1 February. Sent in the first run, it
    // would overlap the open one.
    for (const email of [DEMO_EMAIL, COLLEAGUE_EMAIL, DEMO_EMAIL]) await signIn(email, { offline: false });
    expect(await WorkNoticeDao.getWorkNotices()).toEqual([]);
    const [{ record }] = inCloud();
    const stored = cloud.store.state.deployments.filter((one) => one.animalId === record.id);
    expect(stored.map((one) => one.collarId)).toEqual([collarId, other]);
  });

  test('an animal that the cloud refuses for now waits for the colleague who has freed its collar', async () => {
    const { id } = await addAnimal('2025-01-01');
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    const [worn] = await call('deployment', 'getByAnimal', id);
    await call('deployment', 'update', worn, false, { endDate: '2025-12-31', endType: 'REMOVED' });
    await signIn(DEMO_EMAIL, { offline: false });
    // Locally the collar is free since the end of 2025, but that end still waits for the
    // colleague. The cloud sees an open deployment from 2025 and refuses the second animal, hence
    // two animals here and one there.
    await addAnimal();
    expect([(await animals()).length, inCloud().length]).toEqual([2, 1]);

    for (const email of [COLLEAGUE_EMAIL, DEMO_EMAIL]) await signIn(email, { offline: false });
    expect([inCloud().length, await WorkNoticeDao.getWorkNotices()]).toEqual([2, []]);
  });

  test.each([
    { colour: {}, kind: 'item' },
    { colour: { colorRgbCode: '#123456' }, kind: 'deployment' },
  ])(
    'who takes an animal back by deleting the $kind changes none that a colleague has entered meanwhile',
    async ({ colour, kind }) => {
      const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
      const deployments = [{ collarId, startDate: '2026-01-01', weight: 20 }];
      await signIn(DEMO_EMAIL, { offline: true });
      const { id } = await call('item', 'add', 'animal', { name: 'Nova', animalSpeciesId, deployments, ...colour });
      const [worn] = await call('deployment', 'getByAnimal', id);
      await call('deployment', 'update', worn, false, { weight: 777 });
      await call('item', 'update', 'animal', await call('item', 'get', 'animal', id), false, {
        description: 'not her',
      });
      await (kind === 'item' ? call('item', 'delete', 'animal', id) : call('deployment', 'delete', worn.id, true));
      // The cloud is resumed without a login, so nothing of the demo user's queue is sent before
      // the colleague has entered her animal.
      await cloud.resume();
      const colleague = await CloudClient.signIn(cloud.url, COLLEAGUE_EMAIL);
      // Her animal has the same name, species, collar and start date as the one taken back, so
      // leftover changes could easily be applied to it. The weight of 777 and the text 'not her'
      // would give them away.
      await colleague.call('POST /user/animals', {
        name: 'Nova',
        animalSpeciesId,
        deployments: [{ collarId, startDate: '2026-01-01' }],
      });
      const [{ record }] = inCloud();
      // The demo user is made an owner of the colleague's animal, so that it can't be a lack of
      // rights that keeps the old changes out.
      cloud.control.putItem({ kind: 'animal', record, shares });
      await signIn(DEMO_EMAIL, { offline: false });
      expect([inCloud().length, await UploadHelp.getList()]).toEqual([1, []]);
      const [stored] = cloud.store.state.deployments.filter((one) => one.collarId === collarId);
      const { description } = inCloud()[0].record;
      expect([stored.weight, description, await WorkNoticeDao.getWorkNotices()]).toEqual([undefined, undefined, []]);
    },
  );

  test('who takes only the first deployment of a new animal back changes nothing of a colleague who has entered it', async () => {
    const [other] = cloud.control.seedCollars({ count: 1 });
    await signIn(DEMO_EMAIL, { offline: false });
    await signIn(DEMO_EMAIL, { offline: true });
    const { id: animalId } = await addAnimal();
    const [wrong] = await call('deployment', 'getByAnimal', animalId);
    await call('deployment', 'update', wrong, false, { weight: 777, endDate: '2026-01-02', endType: 'REMOVED' });
    await call('deployment', 'add', { animalId, collarId: other, startDate: '2026-02-01' });
    await call('deployment', 'delete', wrong.id);
    await cloud.resume();
    const [{ animalSpeciesId }] = await animals();
    // The colleague's deployment has the same collar and start as the one taken back, but ends on
    // the 5th instead of the 2nd and has a weight of 25 instead of 777. Both values must stay,
    // while the second deployment of the demo user has to end up on her animal.
    const deployments = [{ collarId, startDate: '2026-01-01', endDate: '2026-01-05', weight: 25 }];
    const colleague = await CloudClient.signIn(cloud.url, COLLEAGUE_EMAIL);
    await colleague.call('POST /user/animals', { name: 'Nova', animalSpeciesId, deployments });
    const [{ record }] = inCloud();
    cloud.control.putItem({ kind: 'animal', record, shares });
    await signIn(DEMO_EMAIL, { offline: false });
    const stored = cloud.store.state.deployments.filter((one) => one.animalId === record.id);
    expect(stored.map((one) => [one.collarId, one.weight, one.endDate])).toEqual([
      [collarId, 25, '2026-01-05'],
      [other, undefined, undefined],
    ]);
  });

  test.each([{ offline: true }, { offline: false }])(
    "a colleague's older change undoes none that was made later (offline: $offline), and its other fields count",
    async ({ offline }) => {
      const span = { startDate: '2026-01-01', endDate: '2026-01-10' };
      const worn = await call('deployment', 'add', { animalId: 101, collarId, ...span, weight: 20 });
      await signIn(COLLEAGUE_EMAIL, { offline: true });
      await call('deployment', 'update', worn, false, { weight: 21, comment: 'shy' });
      await signIn(DEMO_EMAIL, { offline });
      // The weight goes from 20 to 21 by the colleague and then to 22 here, while the 21 still
      // waits. When the colleague's change is sent at last, its weight is out of date and must be
      // dropped, but its comment touches a field that nobody has changed since and has to arrive.
      await call('deployment', 'update', worn, false, { weight: 22 });

      const newest = { weight: 22, comment: 'shy' };
      for (const email of [DEMO_EMAIL, COLLEAGUE_EMAIL]) {
        await signIn(email, { offline: false });
        expect(await call('deployment', 'get', worn.id)).toMatchObject(newest);
      }
      expect(cloud.store.state.deployments.find(({ id }) => id === worn.id)).toMatchObject(newest);
    },
  );

  test.each([{ offline: true }, { offline: false }])(
    "a colleague's older change outlives one of a user who may only read by now (offline: $offline)",
    async ({ offline }) => {
      const animal = await call('item', 'get', 'animal', 101);
      await signIn(COLLEAGUE_EMAIL, { offline: true });
      await call('item', 'update', 'animal', animal, false, { description: 'hers' });
      await signIn(DEMO_EMAIL, { offline });
      const roles = [
        { email: COLLEAGUE_EMAIL, role: 'OWNER' as const },
        { email: DEMO_EMAIL, role: 'READER' as const },
      ];
      // The role changes only after the login, so the desktop doesn't know of it and accepts the
      // edit below. That edit is refused in the end, so it must not count as the newer value that
      // makes the waiting 'hers' obsolete.
      cloud.control.putItem({ kind: 'animal', record: { id: 101 }, shares: roles });
      await call('item', 'update', 'animal', animal, false, { description: 'his' });

      for (const email of [DEMO_EMAIL, COLLEAGUE_EMAIL]) await signIn(email, { offline: false });
      expect(cloud.store.item('animal', 101)?.record).toMatchObject({ description: 'hers' });
    },
  );

  test("a colleague's run keeps what was added to a new animal in view, though its clock is ahead", async () => {
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    const { id } = await addAnimal();
    const [{ time }] = await UploadHelp.getList();
    // The creation of the animal is dated a minute ahead, so the demo user's changes below seem
    // older than the animal they belong to. An order that relied on time alone would put them
    // before it.
    await UpdateQuery.byKey(ItemUploadEntity, { time: time + 60_000 }, ['time', time]);
    await signIn(DEMO_EMAIL, { offline: true });
    const span = { startDate: '2025-01-01', endDate: '2025-01-02' };
    await call('deployment', 'add', { animalId: id, collarId, ...span });
    const group = await call('item', 'add', 'animalGroup', { id: null, name: 'Ours', membersIds: [id] });
    const [{ id: deleted }] = await call('deployment', 'getByAnimal', 101);
    await call('deployment', 'delete', deleted, true);

    await signIn(COLLEAGUE_EMAIL, { offline: false });
    const [{ record }] = inCloud();
    // One is the deployment that the animal was created with, the other still waits for the demo
    // user. Both must be found under the number that the cloud has given the animal.
    expect(await call('deployment', 'getByAnimal', record.id)).toHaveLength(2);
    expect((await call('deployment', 'getAll')).filter((one) => one.id === deleted)).toEqual([]);
    // The user is switched by hand, because a login online would send the waiting changes. This
    // way the check sees the group before its own upload, already with the new number of its
    // member.
    Lib.userEmail = DEMO_EMAIL;
    expect(await call('item', 'get', 'animalGroup', group.id)).toMatchObject({ membersIds: [record.id] });
    await signIn(DEMO_EMAIL, { offline: false });
    expect([await UploadHelp.getList(), await WorkNoticeDao.getWorkNotices()]).toEqual([[], []]);
    expect(cloud.store.state.deployments.filter(({ animalId }) => animalId === record.id)).toHaveLength(2);
  });

  test('an animal that went with its only deployment stays away', async () => {
    await signIn(DEMO_EMAIL, { offline: true });
    const [worn] = await call('deployment', 'getByAnimal', (await addAnimal()).id);
    await call('deployment', 'update', worn, false, { endDate: '2026-01-31', endType: 'REMOVED' });
    // The move gives Nova's only deployment to animal 101, and Nova goes with it. She must not
    // come back from the queued creation, neither in the local view nor in the cloud.
    await call('deployment', 'update', worn, true, { animalId: 101 });
    for (const offline of [true, false]) {
      await signIn(DEMO_EMAIL, { offline });
      expect(await animals()).toEqual([]);
    }
    expect(inCloud()).toEqual([]);
  });

  test('a new deployment of an animal that a colleague has deleted stays away, and its collar is free', async () => {
    await signIn(DEMO_EMAIL, { offline: true });
    const span = { startDate: '2026-01-01', endDate: '2026-01-10' };
    await call('deployment', 'add', { animalId: 101, collarId, ...span });
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    await call('item', 'delete', 'animal', 101);
    await signIn(DEMO_EMAIL, { offline: true });
    expect(await call('deployment', 'getByCollar', collarId)).toEqual([]);
    // That this call isn't refused is the check: the deployment begins on 1 January on the same
    // collar and would overlap the one from 1 to 10 January if that still counted.
    await addAnimal();
  });

  test('an animal in a group with one that waits for a colleague can still be edited', async () => {
    await signIn(DEMO_EMAIL, { offline: true });
    const { id } = await addAnimal();
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    await call('item', 'add', 'animalGroup', { id: null, name: 'Hers', membersIds: [101, id] });
    // The group can't be sent before Nova, who waits for the demo user. Animal 101 is merely a
    // member of it and is known to the cloud, so its edit must not wait along with the group.
    await call('item', 'update', 'animal', await call('item', 'get', 'animal', 101), false, { description: 'shy' });
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    expect(cloud.store.item('animal', 101)?.record).toMatchObject({ description: 'shy' });
    // The demo user's animal is still waiting too, but the list has just the upload of the user
    // who is signed in.
    expect(await UploadHelp.getList()).toMatchObject([{ dto: { name: 'Hers' } }]);
  });

  test('a shared group can be renamed while a new member of it waits for a colleague', async () => {
    cloud.control.putItem({ kind: 'animalGroup', record: { id: 201, membersIds: [101] }, shares });
    for (const email of [COLLEAGUE_EMAIL, DEMO_EMAIL]) await signIn(email, { offline: false });
    await signIn(DEMO_EMAIL, { offline: true });
    const { id } = await addAnimal();
    const group = await call('item', 'get', 'animalGroup', 201);
    await call('item', 'update', 'animalGroup', group, false, { addedMembers: [id] });
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    const extended = await call('item', 'get', 'animalGroup', 201);
    expect(extended).toMatchObject({ membersIds: [101, id] });
    // The copy passed here already has the waiting member in it, but only the name is the change.
    // The rename therefore doesn't depend on Nova and can go out in this account's own run.
    await call('item', 'update', 'animalGroup', extended, false, { name: 'Renamed' });
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    expect(cloud.store.item('animalGroup', 201)?.record).toMatchObject({ name: 'Renamed' });
  });

  test("who takes an animal away from a group's users keeps it through a colleague's run", async () => {
    // The roles are swapped: the colleague becomes the owner and the demo user the data manager.
    const [owner, manager] = shares;
    const herShares = [
      { ...owner, email: COLLEAGUE_EMAIL },
      { ...manager, email: DEMO_EMAIL },
    ];
    cloud.control.putItem({ kind: 'animal', record: { id: 101 }, shares: herShares });
    cloud.control.putItem({ kind: 'animalGroup', record: { id: 201 }, shares: herShares });
    await signIn(DEMO_EMAIL, { offline: false });
    await signIn(DEMO_EMAIL, { offline: true });
    const group = await call('item', 'get', 'animalGroup', 201);
    await call('item', 'update', 'animalGroup', group, true, { removedMembers: [101] });
    // The removal is still waiting in the demo user's queue when this run fetches data for the
    // colleague. It must not cost the demo user the animal, whose own share has nothing to do with
    // the group.
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    await signIn(DEMO_EMAIL, { offline: true });
    expect(await call('item', 'get', 'animal', 101)).toMatchObject({ role: 'DATA_MANAGER' });
  });

  test('each keeps the preferences changed offline, whoever synchronises first', async () => {
    const change = async (changes: UserPreferencesDto) =>
      call('user', 'setPreferences', { ...(await call('user', 'getPreferences')), ...changes });
    const inCloudOf = (email: string) => findAccount(cloud.store.state, email)?.preferences;
    await signIn(DEMO_EMAIL, { offline: true });
    await change({ showTracks: false });
    await signIn(COLLEAGUE_EMAIL, { offline: true });
    await change({ scaleBar: false });
    await signIn(DEMO_EMAIL, { offline: true });
    await change({ amount: 20 });

    // The fault has no times and lasts until it is cleared, so the demo user's preferences can't
    // be sent at this login.
    cloud.control.addFault({ path: 'userpreferences', method: 'PUT', cut: true });
    await cloud.resume();
    // The helper isn't used here, because it expects to be online after a login with the cloud
    // running, and this one has to end offline.
    await AuthService.login({ username: DEMO_EMAIL, password: DEMO_PASSWORD, stayLoggedIn: false });
    expect(Lib.offline).toBe(true);
    cloud.control.clearFaults();
    for (const email of [COLLEAGUE_EMAIL, DEMO_EMAIL]) await signIn(email, { offline: false });

    expect(inCloudOf(DEMO_EMAIL)).toMatchObject({ showTracks: false, amount: 20 });
    expect(inCloudOf(DEMO_EMAIL)).not.toHaveProperty('scaleBar', false);
    expect(inCloudOf(COLLEAGUE_EMAIL)).toMatchObject({ scaleBar: false });
    expect(inCloudOf(COLLEAGUE_EMAIL)).not.toHaveProperty('showTracks', false);
  });

  test("a logout waits for a synchronisation to stop, which would go on in the next user's name", async () => {
    vi.spyOn(WindowService, 'logout').mockResolvedValue();
    // The real function is kept before the spy replaces it, otherwise the mock would have nothing
    // to hand the download on to.
    const insert = UserInsertSync.item;
    const writing = Promise.withResolvers<void>();
    vi.spyOn(UserInsertSync, 'item').mockImplementationOnce(async (download) => {
      // This tells the test that the synchronisation has begun to write, so the logout is sure to
      // fall into the 300 ms that follow. If the logout didn't wait, the rest of the write would
      // happen while the colleague is signed in.
      writing.resolve();
      await delay(300);
      return insert(download);
    });
    const run = AppService.sync(false);
    await writing.promise;
    await AuthService.logout();
    await signIn(COLLEAGUE_EMAIL, { offline: false });
    // The run that was stopped resolves with an error of 'cancel' and doesn't reject.
    expect(await run).toEqual({ success: false, error: 'cancel' });
  });
});

describe('two desktops on one server', () => {
  const { run } = useSynchronisation(useDatabase('postgres'), cloud);
  useHandlers();

  test('a change is stored after the data that the other one is fetching, which lacks it', async () => {
    await run();
    const animal = await call('item', 'get', 'animal', 101);
    // A second connection to the same server plays the other desktop. It takes the lock that the
    // change needs as well.
    const other = await openPostgres(LibService.databaseConnection!.postgresConnection!);
    const saved = await other.alone(UploadHelp.dataLock, new AbortController().signal, async () => {
      const change = call('item', 'update', 'animal', animal, false, { name: 'Renamed' });
      // The change can't finish while the lock is held, so awaiting it alone would never end. The
      // race gives it a second to go wrong, and the check below shows that nothing has been
      // written by then.
      await Promise.race([change, delay(1000)]);
      expect(await call('item', 'get', 'animal', 101)).toEqual(animal);
      // The promise is wrapped in an object on purpose. An async function waits for a promise that
      // it returns, so the lock would be held until the change is done, while the change waits for
      // the lock.
      return { change };
    });
    // The lock is free by now, so the change can be stored and has to show in the local record.
    await saved.change;
    await other.close();
    expect(await call('item', 'get', 'animal', 101)).toMatchObject({ name: 'Renamed' });
  });
});
