import { beforeEach, expect, test, vi } from 'vitest';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UserInsertSync } from '#desktop/sync/user-data/user-insert.sync';
import { findAccount } from '#stand-ins/cloud/account/accounts';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');

function account() {
  const found = findAccount(cloud.store.state, DEMO_EMAIL);
  if (!found) throw new Error('The account is missing');
  return found;
}

describeOnBoth('what a colleague changes in the cloud during an offline spell', (home) => {
  const { run } = useSynchronisation(home, cloud);
  useHandlers();
  beforeEach(async () => {
    await run();
    Lib.offline = true;
  });

  async function addAnimal() {
    const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
    const deployments = [{ collarId: 41004, startDate: '2026-01-01T00:00:00.000Z' }];
    return call('item', 'add', 'animal', { id: null, name: 'Nova', animalSpeciesId, deployments });
  }

  test('stays, beside what the user has changed and cleared', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    const [deployment] = await call('deployment', 'getByAnimal', 102);
    await call('item', 'update', 'animal', { ...animal, name: 'Mine', label: '' });
    await call('item', 'update', 'animal', { ...animal, name: 'Mine', label: '', deathComment: 'mine' });
    await call('deployment', 'update', { ...deployment, weight: 70 });

    cloud.control.putItem({ kind: 'animal', record: { id: 102, description: 'hers', dateOfBirth: '2020-01-01' } });
    const stored = cloud.store.state.deployments.find(({ id }) => id === deployment.id);
    Object.assign(stored ?? {}, { comment: 'hers' });
    await run();

    const expected = { name: 'Mine', description: 'hers', dateOfBirth: '2020-01-01', deathComment: 'mine' };
    expect(cloud.store.item('animal', 102)?.record).toMatchObject(expected);
    expect(await call('item', 'get', 'animal', 102)).toMatchObject(expected);
    expect(await call('deployment', 'get', deployment.id)).toMatchObject({ weight: 70, comment: 'hers' });
  });

  test('stays in a group whose members both have changed', async () => {
    const members = () => cloud.store.item('animalGroup', 201)?.record.membersIds;
    expect(members()).toEqual([101, 103]);
    const group = await call('item', 'get', 'animalGroup', 201);
    const { id } = await addAnimal();
    await call('item', 'update', 'animalGroup', { ...group, membersIds: [101, id] });
    await call('item', 'update', 'animalGroup', { id: 201, name: 'Renamed' });
    cloud.control.putItem({ kind: 'animalGroup', record: { id: 201, membersIds: [101, 103, 102] } });
    await run();
    expect(members()).toEqual([101, 102, cloud.store.items('animal').at(-1)?.record.id]);
    expect(await call('item', 'get', 'animalGroup', 201)).toMatchObject({ name: 'Renamed' });
  });

  test('stays when the cloud refuses the first of two edits, which then goes out with the second', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    const renamed = await call('item', 'update', 'animal', { ...animal, name: 'Mine' });
    await call('item', 'update', 'animal', { ...renamed, deathComment: 'mine' });
    cloud.control.putItem({ kind: 'animal', record: { id: 102, description: 'hers' } });
    cloud.control.addFault({ path: 'user/animals/102$', method: 'PUT', status: 500, times: 2 });
    await run();
    const expected = { name: 'Mine', description: 'hers', deathComment: 'mine' };
    expect(await call('item', 'get', 'animal', 102)).toMatchObject(expected);
  });

  test('gives way to a record that an earlier version has queued whole', async () => {
    const { description, ...animal } = await call('item', 'get', 'animal', 102);
    await InsertQuery.do(new ItemUploadEntity('update', 'animal', 102, { ...animal, name: 'Whole' }));
    await run();
    expect(await call('item', 'get', 'animal', 102)).toMatchObject({ name: 'Whole' });
    expect(await call('item', 'get', 'animal', 102)).not.toHaveProperty('description');
  });
  test('stays in the account, the preferences and the selection, which the same user has changed elsewhere', async () => {
    const [user, preferences] = [await call('user', 'get'), await call('user', 'getPreferences')];
    if (!user) throw new Error('The account is missing');
    await call('user', 'update', { ...user, newsletter: true });
    // As the pages do, with a default for whatever is absent.
    const filledIn = { scaleBar: true, unit: 'p', amount: 10, ...preferences };
    await call('user', 'setPreferences', { ...filledIn, showTracks: false });
    await call('user', 'setPreferences', { ...filledIn, showTracks: false, amount: 20 });
    await call('user', 'updateSelectedTab', 'animal');

    Object.assign(account().user, { name: 'Renamed' });
    Object.assign(account().preferences, { scaleBar: false, acquisitionTimeAfter: '2026-01-01T00:00:00.000Z' });
    Object.assign(account().selection, { selectedTreeviewNodes: [7] });
    await run();

    expect(account().user).toMatchObject({ newsletter: true, name: 'Renamed' });
    expect(account().preferences).toMatchObject({ showTracks: false, scaleBar: false, amount: 20, unit: 'p' });
    // The dashboard's filter is one setting: half of one choice and half of the other would be nobody's.
    expect(account().preferences).not.toHaveProperty('acquisitionTimeAfter');
    expect(account().selection).toMatchObject({ selectedTreeviewNodes: [7], selectedTreeviewTab: 'animal' });
    expect(await call('user', 'getPreferences')).toEqual(account().preferences);
  });
  test('stays when a run that has sent the preferences breaks off later', async () => {
    const preferences = await call('user', 'getPreferences');
    await call('user', 'setPreferences', { ...preferences, showTracks: false, scaleBar: false });
    cloud.control.addFault({ path: 'filter-storage', cut: true });
    await expect(run()).rejects.toMatch('filter-storage');
    expect(account().preferences).toMatchObject({ showTracks: false, scaleBar: false });

    cloud.control.clearFaults();
    Object.assign(account().preferences, { showTracks: true });
    await run();
    expect(await call('user', 'getPreferences')).toMatchObject({ showTracks: true, scaleBar: false });
  });

  test('takes in what the user changes while the cloud vanishes at the end of a run', async () => {
    const preferences = await call('user', 'getPreferences');
    Object.assign(account().preferences, { scaleBar: false });
    vi.spyOn(UserInsertSync, 'passwordHash').mockImplementationOnce(async () => {
      Lib.offline = true;
      await call('user', 'setPreferences', { ...preferences, showTracks: false });
      return undefined;
    });
    await run();
    const expected = { showTracks: false, scaleBar: false };
    expect(await call('user', 'getPreferences')).toMatchObject(expected);
    expect(account().preferences).not.toMatchObject(expected);
    await run();
    expect(account().preferences).toMatchObject(expected);
  });
});
