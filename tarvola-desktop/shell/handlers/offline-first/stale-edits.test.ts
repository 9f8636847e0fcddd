import { beforeEach, expect, test } from 'vitest';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { findAccount } from '#stand-ins/cloud/account/accounts';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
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
      await call('item', 'update', kind, { ...item, name: 'Mine' });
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
    expect(await call('item', 'update', 'animalGroup', { ...group, membersIds: [101, 103, 102] })).toMatchObject({
      membersIds: [102, 103],
    });
    expect(cloud.store.item('animalGroup', 201)?.record.membersIds).toEqual([103, 104, 102]);
  });

  test('stays in a deployment', async () => {
    const [deployment] = await call('deployment', 'getByAnimal', 102);
    const stored = cloud.store.state.deployments.find(({ id }) => id === deployment.id);
    Object.assign(stored ?? {}, { comment: 'hers' });
    expect(await call('deployment', 'update', { ...deployment, weight: 70 })).toMatchObject({ comment: 'hers' });
  });

  test('stays when the page has not yet heard of the change before', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    const [deployment] = await call('deployment', 'getByAnimal', 102);
    const preferences = await call('user', 'getPreferences');
    await Promise.all([
      ...[{ name: 'Mine' }, { label: 'limps' }].map((change) =>
        call('item', 'update', 'animal', { ...animal, ...change }, false, animal),
      ),
      ...[{ weight: 70 }, { comment: 'thin' }].map((change) =>
        call('deployment', 'update', { ...deployment, ...change }, false, deployment),
      ),
      ...[{ collarTableColumns: '1;2' }, { animalTableColumns: '3' }].map((change) =>
        call('user', 'setPreferences', { ...preferences, ...change }, preferences),
      ),
    ]);
    expect(await call('item', 'get', 'animal', 102)).toMatchObject({ name: 'Mine', label: 'limps' });
    expect(await call('deployment', 'get', deployment.id)).toMatchObject({ weight: 70, comment: 'thin' });
    const columns = { collarTableColumns: '1;2', animalTableColumns: '3' };
    expect(await call('user', 'getPreferences')).toMatchObject(columns);
    expect(findAccount(cloud.store.state, DEMO_EMAIL)?.preferences).toMatchObject(columns);
  });

  test('stays in the preferences', async () => {
    const account = findAccount(cloud.store.state, DEMO_EMAIL);
    const preferences = await call('user', 'getPreferences');
    Object.assign(account?.preferences ?? {}, { timezone: 'Africa/Nairobi', timezoneType: 'custom' });
    const answer = await call('user', 'setPreferences', { ...preferences, collarTableColumns: '1;2' });
    const expected = { timezone: 'Africa/Nairobi', collarTableColumns: '1;2' };
    expect(answer).toMatchObject(expected);
    expect(account?.preferences).toMatchObject(expected);
  });
});
