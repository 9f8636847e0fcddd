/*
 * Lets the user edit offline while the cloud's data change too, then synchronises and checks who
 * wins. Edits of animals, deployments and groups are merged by field or by member, so both sides
 * keep their changes; whole records, the account, the preferences and the selection replace what
 * the cloud has. Each test begins with a run, which gives both sides a common starting point, and
 * goes offline afterwards. Several edits deliberately pass a record read earlier, as a page with
 * old data would, and must not undo one another.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { UserInsertSync } from '#desktop/sync/user-data/user-insert.sync';
import { findAccount } from '#stand-ins/cloud/account/accounts';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');

/**
 * Looks the account up at each call, so the tests see the cloud's present state. The error spares
 * the callers a check for undefined.
 */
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
    await call('item', 'update', 'animal', animal, false, { name: 'Mine', label: null });
    // Passes the record as it was before the first edit, with the old name in it. The new name
    // must survive, since the last argument alone says what changes.
    await call('item', 'update', 'animal', animal, false, { deathComment: 'mine' });
    await call('deployment', 'update', deployment, false, { weight: 70, endDate: null });

    // The colleague changes other fields than the user, in the animal as well as in its
    // deployment, so nothing collides and both sets are expected in the end.
    cloud.control.putItem({ kind: 'animal', record: { id: 102, description: 'hers', dateOfBirth: '2020-01-01' } });
    const stored = cloud.store.state.deployments.find(({ id }) => id === deployment.id);
    // Changes the stored deployment in place. If it were missing, the comment would be too, and
    // the last expectation would fail.
    Object.assign(stored ?? {}, { comment: 'hers' });
    await run();

    const expected = { name: 'Mine', description: 'hers', dateOfBirth: '2020-01-01', deathComment: 'mine' };
    expect(cloud.store.item('animal', 102)?.record).toMatchObject(expected);
    expect(await call('item', 'get', 'animal', 102)).toMatchObject(expected);
    expect(await call('deployment', 'get', deployment.id)).toMatchObject({ weight: 70, comment: 'hers' });
  });

  // From 101 and 103 the user adds the new animal and removes 103, while the colleague adds 102.
  // Applied to the cloud's 101, 103, 102, this gives 101, 102 and the new animal. Sending the
  // user's whole list would have lost 102.
  test('stays in a group whose members both have changed', async () => {
    const members = () => cloud.store.item('animalGroup', 201)?.record.membersIds;
    expect(members()).toEqual([101, 103]);
    const group = await call('item', 'get', 'animalGroup', 201);
    const { id } = await addAnimal();
    await call('item', 'update', 'animalGroup', group, false, { addedMembers: [id], removedMembers: [103] });
    await call('item', 'update', 'animalGroup', group, false, { name: 'Renamed' });
    cloud.control.putItem({ kind: 'animalGroup', record: { id: 201, membersIds: [101, 103, 102] } });
    await run();
    // The new member is compared by its id in the cloud, which stands in the group in place of the
    // one given offline.
    expect(members()).toEqual([101, 102, cloud.store.items('animal').at(-1)?.record.id]);
    expect(await call('item', 'get', 'animalGroup', 201)).toMatchObject({ name: 'Renamed' });
  });

  // Group 201 loses both members and ends. In 202 the user swaps 102 for 106, but 106 is deleted
  // by the colleague, so removing 102 as well would empty a group that the user meant to keep.
  // Therefore 102 stays.
  test('ends a group that the user has emptied, and none in which they have left others', async () => {
    const emptied = await call('item', 'get', 'animalGroup', 201);
    // The second comes from a page that has not heard of the first.
    for (const id of [101, 103]) await call('item', 'update', 'animalGroup', emptied, false, { removedMembers: [id] });
    const replaced = await call('item', 'get', 'animalGroup', 202);
    await call('item', 'update', 'animalGroup', replaced, false, { addedMembers: [106] });
    await call('item', 'update', 'animalGroup', replaced, false, { removedMembers: [102] });
    await (await CloudClient.signIn(cloud.url, COLLEAGUE_EMAIL)).call('DELETE /user/animals/106');
    // The time-out hits the first update of 202, so two entries still wait after the first run and
    // none after the second. The user must see the same single group both times.
    cloud.control.addFault({ path: 'animals/groups/202', method: 'PUT', status: 504, times: 1 });
    for (const waiting of [2, 0]) {
      await run();
      expect(await UploadHelp.getList()).toHaveLength(waiting);
      expect(await call('item', 'getAll', 'animalGroup')).toMatchObject([{ id: 202, membersIds: [102] }]);
    }
    expect(cloud.store.items('animalGroup')).toMatchObject([{ record: { id: 202, membersIds: [102] } }]);
  });

  // The entry goes straight into the queue with the full record instead of the changed fields. The
  // description is left out of it, and for a whole record a missing field means that it is
  // cleared.
  test('gives way to a record that an earlier version has queued whole', async () => {
    const { description, ...animal } = await call('item', 'get', 'animal', 102);
    await InsertQuery.do(new ItemUploadEntity('update', 'animal', 102, { ...animal, name: 'Whole' }));
    await run();
    expect(await call('item', 'get', 'animal', 102)).toMatchObject({ name: 'Whole' });
    expect(await call('item', 'get', 'animal', 102)).not.toHaveProperty('description');
  });

  test('gives way in the account, the preferences and the selection, which go out whole', async () => {
    const [user, preferences] = [await call('user', 'get'), await call('user', 'getPreferences')];
    if (!user) throw new Error('The account is missing');
    await call('user', 'update', { ...user, newsletter: true });
    await call('user', 'setPreferences', { ...preferences, showMarkers: false });
    await call('user', 'updateSelectedTab', 'animal');
    // Changes the cloud's preferences behind the user's back; the whole set sent later overwrites
    // this.
    Object.assign(account().preferences, { scaleBar: false });

    // The fault has no limit, so the preferences stay in the queue until it is cleared. Meanwhile
    // the user must keep seeing their own choice, though the cloud lacks it.
    cloud.control.addFault({ path: 'userpreferences', method: 'PUT', status: 503 });
    await run();
    expect(await call('user', 'getPreferences')).toMatchObject({ showMarkers: false });
    expect(account().preferences).not.toHaveProperty('showMarkers');
    cloud.control.clearFaults();
    // The first argument is from before `showMarkers` was changed, and the second names the one
    // change meant. Both settings must be false in the end, so the waiting change is kept beside
    // the new one.
    await call('user', 'setPreferences', { ...preferences, showTracks: false }, { showTracks: false });
    await run();
    expect(account().user).toMatchObject({ newsletter: true });
    expect(account().preferences).toEqual({ ...preferences, showMarkers: false, showTracks: false });
    expect(account().selection).toMatchObject({ selectedTreeviewTab: 'animal' });
    expect(await call('user', 'getPreferences')).toEqual(account().preferences);
  });

  test('a change during a run waits until the data are replaced, and then reaches the cloud', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    await call('item', 'update', 'animal', animal, false, { name: 'Older' });
    const changes: Promise<unknown>[] = [];
    // The mock is a hook into the middle of a run, at the point where the downloaded data are
    // being stored. It works once and leaves later calls alone.
    vi.spyOn(UserInsertSync, 'passwordHash').mockImplementationOnce(async () => {
      // The promises are collected and not awaited here: the changes wait for the run to replace
      // the data, so awaiting them would block the run itself.
      changes.push(call('item', 'update', 'animal', animal, false, { name: 'Newer' }));
      changes.push(call('item', 'add', 'animalGroup', { id: null, name: 'New', membersIds: [102] }));
      return undefined;
    });
    await run();
    // Awaited after the run, when the changes can go through. The name "Newer" must then be in the
    // cloud and in the local data, not overwritten by "Older" from the run.
    await Promise.all(changes);
    expect(cloud.store.item('animal', 102)?.record.name).toBe('Newer');
    expect(await call('item', 'get', 'animal', 102)).toMatchObject({ name: 'Newer' });
    expect(await call('item', 'getAll', 'animalGroup')).toContainEqual(expect.objectContaining({ name: 'New' }));
  });
});
