/*
 * Checks edits that start from an outdated copy of a record. After a run has filled the local
 * database, a test changes the cloud directly, so that the desktop doesn't know of it, and then
 * edits with the copy it read before. Only the fields that the user has changed may win, while the
 * rest has to come from the cloud, in the cloud's store as well as in the local record. Other
 * tests cover lost rights, a changed password and answers without content.
 */
import { beforeEach, expect, test } from 'vitest';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { findAccount } from '#stand-ins/cloud/account/accounts';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');

describeOnBoth('what has changed in the cloud since the last synchronisation', (home) => {
  const { run } = useSynchronisation(home, cloud);
  useHandlers();
  beforeEach(run);

  test('stays when the user edits the same item, and is known from then on', async () => {
    for (const [kind, id] of [
      ['animal', 102],
      ['collar', 41001],
    ] as const) {
      const item = await call('item', 'get', kind, id);
      cloud.control.putItem({ kind, record: { id, description: 'hers' } });
      // The item still has the old description. Only the name is passed as the change, so 'hers'
      // has to survive in the cloud and then show up locally too.
      await call('item', 'update', kind, item, false, { name: 'Mine' });
      const expected = { name: 'Mine', description: 'hers' };
      expect(cloud.store.item(kind, id)?.record).toMatchObject(expected);
      expect(await call('item', 'get', kind, id)).toMatchObject(expected);
    }
  });

  test('stays in a group that the user gives another member', async () => {
    const group = await call('item', 'get', 'animalGroup', 201);
    expect(group.membersIds).toEqual([101, 103]);
    cloud.control.putItem({ kind: 'animalGroup', record: { id: 201, membersIds: [103, 104] } });
    // Nothing is known of the fourth animal here.
    const update = await call('item', 'update', 'animalGroup', group, false, { addedMembers: [102] });
    expect(update).toMatchObject({ membersIds: [102, 103] });
    expect(cloud.store.item('animalGroup', 201)?.record.membersIds).toEqual([103, 104, 102]);
  });

  test('gets the edit later when the password is another one by now', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    home.provider.loginDto = { username: DEMO_EMAIL, password: 'former' };
    // Without a valid token the edit needs a new login, which fails with the former password. The
    // edit must then be queued and not lost.
    cloud.control.expireTokens('all');
    await call('item', 'update', 'animal', animal, false, { name: 'Mine' });
    expect([Lib.offline, await UploadHelp.getList()]).toMatchObject([true, [{ id: 102 }]]);
  });

  test('is told to a user who may only read the item by now, with the edit that is not taken over', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    const shares = [{ email: COLLEAGUE_EMAIL, role: 'OWNER' } as const, { email: DEMO_EMAIL, role: 'READER' } as const];
    // The user becomes a reader only in the cloud, so the desktop still accepts the edit and
    // learns of the refusal from the answer. The notice then sets each refused value beside the
    // one in the cloud, or "none" where there isn't one.
    cloud.control.putItem({ kind: 'animal', record: { id: 102 }, shares });
    await call('item', 'update', 'animal', animal, false, { description: 'wound', deathComment: 'Road' });
    const text = expect.stringContaining(
      `Description: wound (Tarvola Web: ${animal.description})\nDeath Comment: Road (Tarvola Web: none)`,
    );
    expect(await WorkNoticeDao.getWorkNotices()).toMatchObject([{ text }]);
  });

  test('stays in the preferences, also when the page has not yet heard of it or of the change before', async () => {
    const preferences = await call('user', 'getPreferences');
    const account = findAccount(cloud.store.state, DEMO_EMAIL);
    // This writes straight into the store of the cloud, past the desktop. The amount of 20 is
    // there to be removed: the third edit sets it to undefined, and the expected preferences have
    // no amount.
    Object.assign(account?.preferences ?? {}, { detailPositionCount: 555, amount: 20 });
    const edits = [{ lastReceptionSmallerXDays: 21 }, { showTracks: false }, { amount: undefined }];
    const saves = edits.map((edit) => call('user', 'setPreferences', { ...preferences, ...edit }, edit));
    // A page that is loaded again meanwhile.
    const read = await call('user', 'getPreferences');
    await Promise.all(saves);
    const expected = {
      id: preferences?.id,
      detailPositionCount: 555,
      lastReceptionSmallerXDays: 21,
      showTracks: false,
    };
    expect(account?.preferences).toEqual(expected);
    // The read was started while the three saves were still under way and yet holds all of them,
    // so it has to wait its turn behind them.
    expect([read, await call('user', 'getPreferences')]).toEqual([expected, expected]);
  });

  test('stays in a deployment', async () => {
    const [deployment] = await call('deployment', 'getByAnimal', 102);
    const stored = cloud.store.state.deployments.find(({ id }) => id === deployment.id);
    Object.assign(stored ?? {}, { comment: 'hers' });
    const updated = await call('deployment', 'update', deployment, false, { weight: 70, endPerson: null });
    expect(updated).toMatchObject({ weight: 70, comment: 'hers' });
  });

  test('stays when the page has not yet heard of the change before', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    const [deployment] = await call('deployment', 'getByAnimal', 102);
    // The four edits start together from the same old copies. Each must be applied to the result
    // of the one before, otherwise the second would put back the name or weight that the first has
    // changed.
    await Promise.all([
      ...[{ name: 'Mine' }, { label: 'limps' }].map((change) =>
        call('item', 'update', 'animal', animal, false, change),
      ),
      ...[{ weight: 70 }, { comment: 'thin' }].map((change) => call('deployment', 'update', deployment, false, change)),
    ]);
    expect(await call('item', 'get', 'animal', 102)).toMatchObject({ name: 'Mine', label: 'limps' });
    expect(await call('deployment', 'get', deployment.id)).toMatchObject({ weight: 70, comment: 'thin' });
  });

  test.each([
    { status: 204, body: '' },
    { status: 200, body: '{}' },
  ])('stays when the cloud answers a change with $status "$body"', async (answer) => {
    const animal = await call('item', 'get', 'animal', 102);
    const [deployment] = await call('deployment', 'getByAnimal', 102);
    // The fault has no times, so it meets the PUT of the animal and that of the deployment.
    // Neither answer holds a record, so the local one must be put together from what was known and
    // the edit. Taking '{}' for the new record would wipe its fields.
    cloud.control.addFault({ method: 'PUT', path: 'animals|deployments', ...answer });
    await call('item', 'update', 'animal', animal, false, { label: 'limps' });
    await call('deployment', 'update', deployment, false, { weight: 70 });
    expect(await call('item', 'get', 'animal', 102)).toMatchObject({
      ...animal,
      updateTimestamp: expect.any(String),
      label: 'limps',
      deployments: [{ ...deployment, weight: 70 }],
    });
  });

  test('an edit costs two requests and sends nothing that the page does not know; without a change there is none', async () => {
    const collar = await call('item', 'get', 'collar', 41001);
    // These two fields are taken off the copy, as if the page had never loaded them. A request
    // that filled them in as empty could overwrite what the cloud has, so the body must not name
    // them at all.
    const { parameterDataList, schedules, ...known } = collar;
    expect(parameterDataList).toBeDefined();
    cloud.control.clearRequests();
    await call('item', 'update', 'collar', known, false, {});
    expect(cloud.control.requests()).toEqual([]);
    await call('item', 'update', 'collar', known, false, { label: 'Spare' });
    // The first request is skipped here and the second is the PUT. Nothing may follow them, which
    // keeps an edit at two requests.
    const [, put, ...others] = cloud.control.requests();
    expect(others).toEqual([]);
    expect(JSON.parse(put.body)).toMatchObject({ label: 'Spare', name: collar.name });
    expect(JSON.parse(put.body)).not.toHaveProperty('parameterDataList');
  });
});
