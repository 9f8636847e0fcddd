/*
 * Lets the cloud carry out a request, withholds its answer and checks that the application neither
 * does the work twice nor reports a failure. Without an outage the repeat happens inside the same
 * call; with one, the application goes offline and the next synchronisation or a later attempt by
 * the user has to find the result. The tests compare counts from the cloud's store before and
 * after, since a duplicate would show there first. An outage lasts until the faults are cleared,
 * so that step has to come before each new attempt.
 */
import { beforeEach, expect, test } from 'vitest';
import type { ShareRole } from '#common/records/enumerations/item';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { UploadPipeHardware } from '#desktop/hardware/pipes/upload-pipe.hardware';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { findAccount } from '#stand-ins/cloud/account/accounts';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');
const collarId = 41004;

describeOnBoth('what the cloud has made when only its answer is lost', (home) => {
  const { run } = useSynchronisation(home, cloud);
  useHandlers();
  beforeEach(run);

  // Reads the cloud's store and not the local data, and returns plain numbers, so an earlier
  // result keeps its values while the store grows.
  const counts = () => ({
    groups: cloud.store.items('animalGroup').length,
    animals: cloud.store.items('animal').length,
    deployments: cloud.store.state.deployments.length,
    commands: cloud.store.state.commands.length,
  });

  // Makes one group, one animal, two deployments and one command, since the animal brings its
  // first deployment along. The order matches `creations`, and the second deployment needs the id
  // of the animal.
  async function createAll(): Promise<void> {
    await call('item', 'add', 'animalGroup', { id: null, name: 'Newcomers', membersIds: [101, 102] });
    const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
    const deployments = [{ collarId, startDate: '2026-01-01T00:00:00.000Z' }];
    const animal = await call('item', 'add', 'animal', { id: null, name: 'Nova', animalSpeciesId, deployments });
    // Both deployments use the same collar, but this one ends in February 2020, long before the
    // other starts in 2026, so they do not overlap.
    const earlier = { animalId: animal.id, collarId, startDate: '2020-01-01', endDate: '2020-02-01' };
    await call('deployment', 'add', earlier);
    await UploadPipeHardware.commandUpload(WriteCommandUploadEntity.fromVirtualFence(41001));
  }
  // Kept in the order in which `createAll` sends, on which the test with one outage after the
  // other relies. The dollar sign ties a pattern to the end of the path, so that requests to
  // longer paths do not use up the fault.
  const creations = ['animals/groups$', 'user/animals$', '/deployments$', 'commands/offline$'];
  // The fault strikes once, so a repeat without an outage gets a normal answer.
  const loseAnswer = (path: string, outage?: boolean, status?: number) =>
    cloud.control.addFault({ path, method: 'POST', loseAnswer: true, times: 1, outage, status });

  // Two deployments are expected because one comes with the animal and one is added by itself. The
  // empty queue shows that nothing is left to be sent again.
  async function expectOneOfEach(before: ReturnType<typeof counts>): Promise<void> {
    expect(counts()).toEqual({
      groups: before.groups + 1,
      animals: before.animals + 1,
      deployments: before.deployments + 2,
      commands: before.commands + 1,
    });
    expect(await UploadHelp.getList()).toEqual([]);
  }

  // Without a status the request is repeated; with 504 there is no second attempt, and the result
  // must be found after the one that seemed to fail. In both cases the application stays online.
  test.each([
    ['the second attempt', undefined],
    ["the only one, after a gateway's time-out", 504],
  ])('is taken as the answer to %s', async (_attempt, status) => {
    const before = counts();
    // The four faults can be set together, as each waits for its own path.
    creations.forEach((path) => loseAnswer(path, false, status));
    await createAll();
    expect(Lib.offline).toBe(false);
    await expectOneOfEach(before);
  });

  // The first lost answer takes the application offline, so the other creations wait. Each run
  // then recognises the work whose answer was lost before, goes on to the next path and fails
  // there. Three runs are rejected that way, and the fourth finishes.
  test('is found by the next synchronisation', async () => {
    const before = counts();
    const [first, ...others] = creations;
    loseAnswer(first, true);
    await createAll();
    expect(Lib.offline).toBe(true);
    for (const path of others) {
      // The old outage must go before the new fault is set, or the run would not get as far as the
      // next path.
      cloud.control.clearFaults();
      loseAnswer(path, true);
      await expect(run()).rejects.toMatch('reject');
    }
    cloud.control.clearFaults();
    await run();
    await expectOneOfEach(before);
  });

  // The new name keeps the animal from being found by name, so collar and start of its deployment
  // have to do. The user did not edit the name after adding the animal, so the colleague's stays,
  // while the offline comment is added.
  test('is found although a colleague has renamed the animal, and gets what was changed offline', async () => {
    const before = counts();
    const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
    const deployments = [{ collarId, startDate: '2026-01-01T00:00:00.000Z' }];
    const newAnimal = { id: null, name: 'Nova', colorRgbCode: '#123456', animalSpeciesId, deployments };
    loseAnswer('user/animals$', true);
    const animal = await call('item', 'add', 'animal', newAnimal);
    // The outage is still on, so this edit waits in the queue behind the addition.
    await call('item', 'update', 'animal', animal, false, { deathComment: 'mine' });

    // The animal just made is the last in the store. The application has not learned its id, so
    // the test takes it from here and uses it for the final lookup.
    const [{ record }] = cloud.store.items('animal').slice(-1);
    cloud.control.putItem({ kind: 'animal', record: { id: record.id, name: 'Hers' } });
    cloud.control.clearFaults();
    await run();
    expect(counts()).toEqual({ ...before, animals: before.animals + 1, deployments: before.deployments + 1 });
    const expected = { name: 'Hers', deathComment: 'mine', colorRgbCode: '#123456' };
    expect(await call('item', 'get', 'animal', record.id)).toMatchObject(expected);
  });

  // The collar is in the cloud without a share, so the first request registers it. The repeat then
  // meets a collar that already has its user, which must count as success.
  test('counts as a registered device', async () => {
    cloud.control.putItem({ kind: 'collar', record: { id: 41099, comId: '1' }, shares: [] });
    loseAnswer('devices/collars$');
    await call('item', 'add', 'collar', { id: 41099, comId: '1' });
    expect(await call('item', 'get', 'collar', 41099)).toMatchObject({ id: 41099 });
  });

  // As a data manager the user may change their own share, but as a reader no longer. The repeat
  // after the lost answer is thus refused, although the change is done, and must not surface as an
  // error.
  test('is also a change that has taken away the right to repeat it', async () => {
    const own = (role: ShareRole) => [{ email: DEMO_EMAIL, role }];
    cloud.control.putItem({
      kind: 'collar',
      record: { id: 41098 },
      shares: [...own('DATA_MANAGER'), { email: COLLEAGUE_EMAIL, role: 'OWNER' }],
    });
    // Brings the new collar into the local data before its shares are changed.
    await run();
    cloud.control.addFault({ path: '41098/shares', loseAnswer: true, times: 1 });
    expect(await call('share', 'update', 'collar', 41098, own('READER'))).toContainEqual(own('READER')[0]);
    cloud.control.clearFaults();
    // Here the user gives up the last share they have, so the repeat concerns a collar they can no
    // longer reach. It has to vanish from the local list all the same.
    loseAnswer('41098/shares/delete');
    await call('share', 'delete', 'collar', 41098, own('READER'));
    expect((await call('item', 'getAll', 'collar')).map(({ id }) => id)).not.toContain(41098);
  });

  // The same names are used in three rounds: without a fault, with the answers lost, and with the
  // requests cut. The second round must not take the records of the first for its own, and each
  // round must add one of each kind, which makes three.
  test('is told apart from one that is alike on purpose', async () => {
    const { state } = cloud.store;
    // The account is part of the state, so its lengths follow what the cloud adds later.
    const account = findAccount(state, DEMO_EMAIL);
    const [{ schedule }] = state.templates;
    const count = () => [state.templates.length, account?.filters.length, account?.apiKeys.length];
    const createAlike = async () => {
      await call('command', 'addScheduleTemplate', { templateName: 'Winter', schedule });
      await call('storedFilter', 'add', 'COLLARS', { name: 'Winter', filter: {} });
      return call('apiKeys', 'createApiKey', { label: 'Winter', expiresAt: '2030-01-01T00:00:00Z' });
    };
    const paths = ['schedule-templates$', 'filter-storage', 'api-keys$'];
    const before = count();
    await createAlike();
    paths.forEach((path) => loseAnswer(path));
    const { id, plainTextKey } = await createAlike();
    // The key handed to the user must belong to the newest record. A key from the first round
    // would have another id and ending.
    expect(account?.apiKeys.at(-1)).toMatchObject({ id, keySuffix: plainTextKey.slice(-4) });
    paths.forEach((path) => cloud.control.addFault({ path, method: 'POST', cut: true, times: 1 }));
    await createAlike();
    expect(count()).toEqual(before.map((length = 0) => length + 3));
  });

  // The call is rejected although the cloud has done the work. When the user tries again, the
  // earlier result is taken over, so the count rises by one. A third call is a new wish and raises
  // it to two: a lost result may be claimed once.
  test('is found by the second attempt, also when the cloud was out of reach until then', async () => {
    const { state } = cloud.store;
    const account = findAccount(state, DEMO_EMAIL);
    const count = () => [state.templates.length, account?.filters.length, account?.apiKeys.length];
    const [{ schedule }] = state.templates;
    const creations: [path: string, create: () => Promise<unknown>][] = [
      ['schedule-templates$', () => call('command', 'addScheduleTemplate', { templateName: 'Den watch', schedule })],
      ['filter-storage', () => call('storedFilter', 'add', 'COLLARS', { name: 'Den watch', filter: {} })],
      ['api-keys$', () => call('apiKeys', 'createApiKey', { label: 'Den watch', expiresAt: '2030-01-01T00:00:00Z' })],
    ];
    const before = count();
    for (const [path, create] of creations) {
      loseAnswer(path, true);
      await expect(create()).rejects.toMatch('need to be online');
      cloud.control.clearFaults();
      // The synchronisation comes before the second attempt, as the outage has left the
      // application offline.
      await call('app', 'sync');
      await create();
    }
    expect(count()).toEqual(before.map((length = 0) => length + 1));
    for (const [, create] of creations) await create();
    expect(count()).toEqual(before.map((length = 0) => length + 2));
  });

  test('is the rule of a notification', async () => {
    // The rule needs the id of a saved address. The list at the end has one element, so a rule
    // made twice by the repeat would fail the test.
    const { addressId } = await call('notification', 'addAddress', { type: 'EMAIL', value: 'ranger@example.org' });
    loseAnswer('notifications/rules$');
    await call('notification', 'addRule', { collarId, notificationAddressId: addressId });
    expect(await call('notification', 'getDevicesRules', [collarId])).toMatchObject([
      { notificationAddressValue: 'ranger@example.org' },
    ]);
  });
  // A repeat of these requests finds the record gone, the grant used or the ownership passed on.
  // Taken literally that is an error, but it is what the first request achieved, so each call must
  // resolve.
  test('counts as done, where it has used something up, deleted it or passed it on', async () => {
    const { state } = cloud.store;
    const group = await call('item', 'add', 'animalGroup', { id: null, name: 'Newcomers', membersIds: [101] });
    // One rule is deleted singly and the rest together, so that none is left at the end.
    const [rule, ...rules] = state.notificationRules.map(({ id }) => id);
    const [deployment] = await call('deployment', 'getByAnimal', 101);
    const grant = { code: 'once', redirectUri: 'https://example.org' };
    // The exchange uses up this grant, so its repeat finds none with that code.
    state.esriGrants = [{ ...grant, username: 'ranger' }];
    const writes: [path: string, write: () => Promise<unknown>][] = [
      ['animals/groups/', () => call('item', 'delete', 'animalGroup', group.id)],
      ['multiple/deletion', () => call('item', 'delete', 'animal', 102)],
      ['deployments/', () => call('deployment', 'delete', deployment.id, true)],
      ['rules/', () => call('notification', 'deleteRule', rule)],
      ['delete-multiple', () => call('notification', 'deleteRules', rules)],
      ['pass-ownership', () => call('item', 'passOwnership', 'collar', collarId, COLLEAGUE_EMAIL, 'READER')],
      ['esri/exchange', () => call('esriIdentity', 'exchange', grant)],
    ];
    // The faults name no method, because the writes use different ones. Each is set right before
    // its write, and a rejected write would end the test.
    for (const [path, write] of writes) {
      cloud.control.addFault({ path, loseAnswer: true, times: 1 });
      await write();
    }
    expect(state.notificationRules).toEqual([]);
    expect((await call('item', 'getAll', 'animal')).map(({ id }) => id)).not.toContain(102);
    expect((await call('item', 'get', 'collar', collarId)).role).toBe('READER');
  });
});
