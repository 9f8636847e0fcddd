import { setTimeout } from 'node:timers/promises';
import { beforeEach, expect, test, vi } from 'vitest';
import { tarvolaApi } from '#common/channel/schema';
import { EsriDao } from '#desktop/database/dao/esri.dao';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { NotificationDao } from '#desktop/database/dao/notification.dao';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { AnimalSpeciesEntity } from '#desktop/database/entities/items/animal-species.entity';
import { storeSampleCatalogue } from '#desktop/database/entities/testing/sample-catalogue';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Platform } from '#desktop/platform/platform';
import { Lib } from '#desktop/support/lib';
import { AuthApi } from '#desktop/sync/rest/auth.api';
import { UserItemApi } from '#desktop/sync/clients/user-item.api';
import { UserApi } from '#desktop/sync/clients/user.api';
import { WebItemApi } from '#desktop/sync/clients/web-item.api';
import { ApiService } from '#desktop/sync/rest/api.service';
import { ChangeOrder } from '#desktop/sync/upload/change-order';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { COLLEAGUE_EMAIL, DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from './testing/use-handlers';

/**
 * Awaited at the top of the module, because the setup below needs the address of the running
 * cloud.
 */
const cloud = await useStandIns('small');
const FREE_COLLAR = 41004;
/**
 * Comes with one open request for a share, which the tests on requests depend on.
 */
const REQUESTED_COLLAR = 41002;

const queue = () => UploadHelp.getList();

/**
 * Made anew for each use: the species is read from the database, and the deployment starts at the
 * present moment. The null id leaves the numbering to whoever stores the animal.
 */
async function newAnimal() {
  const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
  return {
    id: null,
    name: 'Nora',
    animalSpeciesId,
    deployments: [{ collarId: FREE_COLLAR, startDate: new Date().toISOString() }],
  };
}

describeOnBoth('request handlers', (home) => {
  useHandlers();
  beforeEach(async () => {
    // The addresses have to be set before ApiService takes over the configuration, and the login
    // below already goes through them.
    Object.assign(home.config.api, { homePath: cloud.url, authPath: cloud.url, retryTime: 5 });
    ApiService.set(home.config.api, home.config.app.version);
    home.provider.loginDto = { username: DEMO_EMAIL, password: DEMO_PASSWORD };
    // The reads from the cloud further down are made in the name of this token, so it has to come
    // first.
    ApiService.setToken(await AuthApi.login());
    Lib.userEmail = DEMO_EMAIL;

    await storeSampleCatalogue();
    await InsertQuery.do(UserEntity.fromDto(await UserApi.get()));
    // Stores the species that an animal in the cloud refers to, so that local rows can refer to it
    // as well.
    const [{ animalSpeciesId = '' }] = await UserItemApi.getAll('animal');
    await InsertQuery.do(AnimalSpeciesEntity.fromId(animalSpeciesId));
    const collars = await WebItemApi.getAll('collar');
    // Only these four members are stored. The collars therefore have no name locally, which the
    // test of a refused rename relies on.
    await InsertQuery.itemDtos(
      'collar',
      collars.map(({ id, role, shares, requestedShares }) => ({ id, role, shares, requestedShares })),
    );
  });

  test('every channel but one has a handler', () => {
    // Flattens the table of channels to names such as "item.add", the form in which the router
    // lists its handlers.
    const channels = Object.entries(tarvolaApi.It.invoke()).flatMap(([key, table]) =>
      Object.keys(table).map((name) => `${key}.${name}`),
    );
    const handled = new Set(Platform.channel.names());
    // A new channel without a handler fails here by its name, and so does a handler added for the
    // one exception.
    expect(channels.filter((channel) => !handled.has(channel))).toEqual(['app.cancelProgressWindow']);
  });

  test("online, a write is stored under the cloud's ids and nothing is queued", async () => {
    const animal = await call('item', 'add', 'animal', await newAnimal());
    const group = await call('item', 'add', 'animalGroup', { id: null, name: 'Herd', membersIds: [animal.id] });
    await call('share', 'add', 'animalGroup', group.id, [{ email: COLLEAGUE_EMAIL, role: 'READER' }]);
    expect(await call('item', 'update', 'animal', { ...animal, name: 'Nela' })).toMatchObject({ name: 'Nela' });

    // Asks the cloud directly, past the handlers, so that a change made only in the local copy
    // would be noticed.
    const inCloud = await UserItemApi.get('animal', animal.id);
    // The deployment has to bear the same id on both sides, or later changes to it would miss
    // their target.
    expect(inCloud).toMatchObject({ name: 'Nela', deployments: [{ id: animal.deployments?.[0].id }] });
    // The role was given on the group, and is expected on the animal that is its member.
    expect(await call('share', 'get', 'animal', animal.id)).toContainEqual({ email: COLLEAGUE_EMAIL, role: 'READER' });
    await call('deployment', 'delete', Number(animal.deployments?.[0].id), true);
    await call('item', 'delete', 'animalGroup', group.id);
    // No request deletes the animal by itself, yet it is gone once its deployment and its group
    // are.
    expect([
      await call('item', 'getAll', 'animal'),
      await call('item', 'getAll', 'animalGroup'),
      await queue(),
    ]).toEqual([[], [], []]);
  });

  test('a reader who manages none of its collars cannot delete an animal, neither in the cloud nor offline', async () => {
    const { id } = await call('item', 'add', 'animal', await newAnimal());
    await call('share', 'add', 'animal', id, [{ email: COLLEAGUE_EMAIL, role: 'READER' }]);
    // Changing the user takes all three steps: the login data, the token for the cloud and the
    // address that the local checks go by.
    home.provider.loginDto = { username: COLLEAGUE_EMAIL, password: DEMO_PASSWORD };
    ApiService.setToken(await AuthApi.login());
    Lib.userEmail = COLLEAGUE_EMAIL;

    // Here the cloud refuses. Offline nobody can ask it, so the local check has to reach the same
    // verdict, and must do so before anything is queued.
    await expect(call('item', 'delete', 'animal', id)).rejects.toContain('client');
    expect(await UserItemApi.get('animal', id)).toMatchObject({ role: 'READER' });
    Lib.offline = true;
    await expect(call('item', 'delete', 'animal', id)).rejects.toBe('unauthorized');
    expect(await queue()).toEqual([]);
  });

  test('a refusal changes nothing, and a write that the cloud took is not queued when the shell goes offline meanwhile', async () => {
    cloud.control.addFault({ path: 'collars', method: 'PUT', status: 400 });
    await expect(call('item', 'update', 'collar', { id: FREE_COLLAR, name: 'Refused' })).rejects.toContain('client');
    // The name is still undefined, as the setup stored none. A refusal is an answer from the
    // cloud, so the shell stays online.
    expect([(await ItemDao.get('collar', FREE_COLLAR)).name, Lib.offline]).toEqual([undefined, false]);

    // The cloud accepts the group while something else takes the shell offline. Queueing it then
    // would send it a second time later.
    vi.spyOn(UserItemApi, 'add').mockImplementationOnce(async () => {
      Lib.offline = true;
      return { id: 123456 };
    });
    expect(await call('item', 'add', 'collarGroup', { id: null })).toMatchObject({ id: 123456 });
    expect(await queue()).toEqual([]);
  });

  test('a change of role answers the request for one', async () => {
    // Makes sure that there is a request to begin with, or the empty list at the end would prove
    // nothing.
    expect((await ItemDao.get('collar', REQUESTED_COLLAR)).requestedShares).toHaveLength(1);
    await call('share', 'update', 'collar', REQUESTED_COLLAR, [{ email: COLLEAGUE_EMAIL, role: 'DEVICE_MANAGER' }]);
    expect((await ItemDao.get('collar', REQUESTED_COLLAR)).requestedShares).toEqual([]);
  });

  test('a colleague who has a share already is shown with the role that they are given', async () => {
    // The second pass meets the share that the first one created, and has to show the new role
    // instead of the old.
    for (const role of ['READER', 'DATA_MANAGER'] as const) {
      const given = { email: COLLEAGUE_EMAIL, role };
      expect(await call('share', 'add', 'collar', REQUESTED_COLLAR, [given])).toContainEqual(given);
    }
  });

  test('with the cloud out of reach, writes are stored and queued in order, and the shell goes offline once', async () => {
    await cloud.pause();
    // The first write to find the cloud gone. The trailing true is kept with the queued entry as
    // its queryFlag.
    const { id, deployments } = await call('item', 'add', 'animal', await newAnimal(), true);
    // Lies in early 2020, clear of the animal's own deployment, which starts now. Adding it once
    // is fine, while adding it again overlaps the first.
    const earlier = { animalId: id, collarId: FREE_COLLAR, startDate: '2020-01-01', endDate: '2020-02-01' };
    const added = await call('deployment', 'add', earlier);
    // A local refusal must not be queued: the list below holds one deployment, not two.
    await expect(call('deployment', 'add', earlier)).rejects.toBe('deployment overlapping');
    await call('share', 'add', 'collar', REQUESTED_COLLAR, [{ email: COLLEAGUE_EMAIL, role: 'READER' }]);
    await call('item', 'delete', 'animal', id);
    await call('user', 'update', { id: 1, email: DEMO_EMAIL, newsletter: true });

    // The order matters, because later entries refer to what earlier ones create: the deployment
    // needs the animal, and the deletion must come after both.
    expect(await queue()).toMatchObject([
      {
        class: 'ItemUpload',
        channel: 'add',
        id,
        queryFlag: true,
        dto: { id, deployments: [{ id: deployments?.[0].id, animalId: id }] },
      },
      { class: 'DeploymentUpload', channel: 'add', id: added.id, dto: earlier },
      { class: 'ShareUpload', channel: 'add', id: REQUESTED_COLLAR, shares: [{ email: COLLEAGUE_EMAIL }] },
      { class: 'ItemUpload', channel: 'delete', id },
    ]);
    // The request is answered locally at once, without waiting for the upload.
    expect((await ItemDao.get('collar', REQUESTED_COLLAR)).requestedShares).toEqual([]);
    // The change to the user has no entry in the queue; it is marked for upload on the user's own
    // row.
    expect(await SelectQuery.doUpload(UserEntity)).toBe(true);
    // Many writes follow the first failure, but the pages are told of the switch once.
    expect(home.provider.notifications.filter(({ channel }) => channel === 'app.onSwitchToOffline')).toHaveLength(1);
  });

  test('what only the cloud can do fails offline', async () => {
    await cloud.pause();
    // Kept as functions so that each request starts only when its turn comes; started together,
    // their rejections would arrive before anyone awaits them.
    for (const request of [
      () => call('item', 'add', 'collar', { id: 41090 }),
      () => call('item', 'passOwnership', 'collar', FREE_COLLAR, COLLEAGUE_EMAIL),
      () => call('item', 'activateDevices', 'collar', [FREE_COLLAR]),
      () => call('command', 'getScheduleTemplates'),
      () => call('movebank', 'set', 'demo'),
      () => call('storedFilter', 'add', 'COLLARS', { name: 'Mine', filter: {} }),
    ]) {
      await expect(request()).rejects.toBe('need to be online');
    }
    // Asking for one's own requests is no failure offline but an empty answer, and none of the
    // failed calls may have left an entry in the queue.
    expect([await call('item', 'getMyRequestedShares', 'collar'), await queue()]).toEqual([[], []]);
    // Dispatched directly, since the typed `call` would not compile with this argument. It has to
    // be refused as invalid, and not for being offline.
    await expect(Platform.channel.dispatch('item.getAll', ['../account'])).rejects.toBe('invalid input');
  });

  test('a local failure after denying a request reaches the page as it is; else the request is gone', async () => {
    // The cloud now writes null where a member is empty, which is why the last expectation accepts
    // a missing list.
    cloud.control.writeEmptyMembersAs('null');
    const { requestedShares = [] } = await ItemDao.get('collar', REQUESTED_COLLAR);
    // The cloud has taken the denial and only the local write fails. The page must see that
    // failure, and it must not count as a lost connection.
    vi.spyOn(ItemDao, 'denyRequestedShares').mockRejectedValueOnce('disk full');
    await expect(call('item', 'denyRequestedShares', 'collar', requestedShares)).rejects.toBe('disk full');
    expect(Lib.offline).toBe(false);

    // A run stores what it has read before the denial.
    const run = ChangeOrder.alone(async () => {
      // Holds the run open long enough for the denial to arrive in the middle of it. The old
      // requests are then written back, and the denial has to be stored after them to win.
      await setTimeout(300);
      await ItemDao.updateRequestedShares('collar', REQUESTED_COLLAR, requestedShares);
    });
    await Promise.all([run, call('item', 'denyRequestedShares', 'collar', requestedShares)]);
    expect((await ItemDao.get('collar', REQUESTED_COLLAR)).requestedShares ?? []).toEqual([]);
  });

  test('what is new is stored as it was sent when the cloud answers its numbers alone', async () => {
    // A fault with status 200 serves as a scripted answer: the path pattern picks the request, and
    // the body holds nothing but numbers.
    const answerTo = (path: string, numbers: object) =>
      cloud.control.addFault({ path, method: 'POST', status: 200, body: JSON.stringify(numbers) });
    answerTo('user/animals$', { id: 901, deployments: [{ id: 902 }] });
    answerTo('addresses$', { addressId: 903 });
    answerTo('rules$', { id: 904 });
    const sent = await newAnimal();
    const deployment = { id: 902, animalId: 901, collarId: FREE_COLLAR };
    // The name can come only from what was sent, and the ids 901 and 902 only from the answer, so
    // the stored animal has to join the two.
    expect(await call('item', 'add', 'animal', sent)).toMatchObject({ name: sent.name, deployments: [deployment] });
    await call('notification', 'addAddress', { type: 'EMAIL', value: 'alarm@example.org' });
    await call('notification', 'addRule', { collarId: FREE_COLLAR, notificationAddressId: 903 });
    // The answer to the rule held just its id. The address value shows that the rule was linked to
    // address 903 from what was sent.
    expect(await call('notification', 'getDevicesRules', [FREE_COLLAR])).toMatchObject([
      { id: 904, notificationAddressValue: 'alarm@example.org' },
    ]);
  });

  test('the local copies follow the cloud', async () => {
    await call('storedFilter', 'add', 'ANIMALS', { name: 'Mine', filter: { sex: ['FEMALE'] } });
    expect(await call('storedFilter', 'get', 'ANIMALS')).toContainEqual(
      expect.objectContaining({ name: 'Mine', filter: { sex: ['FEMALE'] } }),
    );

    const { addressId } = await call('notification', 'addAddress', { type: 'EMAIL', value: 'alarm@example.org' });
    const rule = await call('notification', 'addRule', { collarId: FREE_COLLAR, notificationAddressId: addressId });
    expect(await call('notification', 'getDevicesRules', [FREE_COLLAR])).toMatchObject([
      { id: rule.id, notificationAddressValue: 'alarm@example.org' },
    ]);
    const project = await call('esri', 'addEsriProject', 'https://example.org/layer');
    // A run stores what it has read before both changes.
    const run = ChangeOrder.alone(async () => {
      // The delay lets the deletion and the added device arrive while the run is under way. It
      // then writes the old rule and project, which would undo both changes if they did not wait
      // for it.
      await setTimeout(300);
      await NotificationDao.addRule(rule);
      await EsriDao.set(project);
    });
    await Promise.all([
      run,
      call('notification', 'deleteRule', rule.id),
      call('esri', 'addDeviceToEsriProject', FREE_COLLAR),
    ]);
    // The rule must not return, and the project must keep the new collar, although the run stored
    // both in their former state.
    expect(await call('notification', 'getDevicesRules', [FREE_COLLAR])).toEqual([]);
    expect(await call('esri', 'getEsriProject')).toMatchObject({ deviceIds: [FREE_COLLAR] });

    await call('esri', 'deleteEsriProject');
    expect(await call('esri', 'getEsriProject')).toBeUndefined();
  });
});
