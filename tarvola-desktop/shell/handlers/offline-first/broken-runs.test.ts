import { beforeEach, expect, test, vi } from 'vitest';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { DeploymentApi } from '#desktop/sync/clients/deployment.api';
import { UserItemApi } from '#desktop/sync/clients/user-item.api';
import { ApiService } from '#desktop/sync/rest/api.service';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UserUploadSync } from '#desktop/sync/upload/user-upload.sync';
import { AuthApi } from '#desktop/sync/rest/auth.api';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');
const collarId = 41004;
const reader = { email: COLLEAGUE_EMAIL, role: 'READER' as const };
/**
 * Ends in 2020, long before the deployment of `addAnimal` begins in 2026, so the same collar can
 * have both without an overlap.
 */
const earlier = { collarId, startDate: '2020-01-01', endDate: '2020-02-01' };

/**
 * Exactly one deployment, because `ActionHelp` refuses to add an animal offline with none or with
 * several. The answer carries the number that was chosen offline, and the tests go on using it
 * after the cloud has given another.
 */
async function addAnimal() {
  const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
  const deployments = [{ collarId, startDate: '2026-01-01T00:00:00.000Z' }];
  return call('item', 'add', 'animal', { id: null, name: 'Nova', animalSpeciesId, deployments });
}
/**
 * Matches by the start of the name, so that 'Nova' finds 'Nova II' too, and a duplicate left under
 * the old name would show up.
 */
const inCloud = (kind: 'animal' | 'animalGroup', name: string) =>
  cloud.store.items(kind).filter(({ record }) => record.name?.startsWith(name));
const deploymentsInCloud = () => cloud.store.state.deployments.filter((stored) => stored.collarId === collarId);

describeOnBoth('offline work and runs that break off', (home) => {
  const { run } = useSynchronisation(home, cloud);
  useHandlers();
  beforeEach(async () => {
    await run();
    Lib.offline = true;
  });

  // Lets a run get as far as the given request and cuts it there; what it uploaded before stays in
  // the cloud. The faults are cleared so that the next run can get further, and the shell must
  // still be offline, or the changes that follow would not be queued.
  async function breakAt(path: string, method: string): Promise<void> {
    cloud.control.addFault({ path, method, cut: true });
    await expect(run()).rejects.toMatch(path);
    cloud.control.clearFaults();
    expect(Lib.offline).toBe(true);
  }

  test('changes to something that a broken run has already uploaded reach it under its new id', async () => {
    const animal = await addAnimal();
    const group = await call('item', 'add', 'animalGroup', { id: null, name: 'Newcomers', membersIds: [] });
    await breakAt('animals/groups', 'POST');

    // Still the number from before the broken run. `ActionHelp.upload` exchanges it for the
    // cloud's, if there is one by now, before the change is queued.
    await call('item', 'update', 'animal', { ...animal, name: 'Nova II' });
    const added = await call('deployment', 'add', { ...earlier, animalId: animal.id });
    await breakAt('movebank', 'GET');

    await call('item', 'update', 'animalGroup', { ...group, membersIds: [animal.id] });
    await call('share', 'add', 'animal', animal.id, [reader]);
    for (const deployment of await call('deployment', 'getByAnimal', animal.id)) {
      // 'first' and 'second' follow the order of creation and not the dates: the deployment of
      // 2020 was added after the one of 2026.
      await call('deployment', 'update', { ...deployment, comment: deployment.id === added.id ? 'second' : 'first' });
    }
    await run();

    const shares = expect.arrayContaining([expect.objectContaining(reader)]);
    expect(inCloud('animal', 'Nova')).toMatchObject([{ record: { name: 'Nova II' }, shares }]);
    // Read from the store, since `animal.id` is the number chosen offline and the group and
    // deployments must refer to the cloud's.
    const animalId = inCloud('animal', 'Nova')[0].record.id;
    expect(inCloud('animalGroup', 'Newcomers')).toMatchObject([{ record: { membersIds: [animalId] } }]);
    expect(deploymentsInCloud()).toMatchObject([
      { animalId, comment: 'first' },
      { animalId, comment: 'second' },
    ]);
    expect(await SelectQuery.owns(ItemUploadEntity)).toEqual([]);
  });

  test('an animal or deployment whose answer was lost exists once, and gets its later changes', async () => {
    const animal = await addAnimal();
    const added = await call('deployment', 'add', { ...earlier, animalId: animal.id });
    await call('deployment', 'update', { ...added, comment: 'edited' });
    await call('item', 'update', 'animal', { ...animal, name: 'Nova II' });

    // Taken before the spies replace them, so that each mock can let the cloud do the work and
    // then throw its answer away.
    const [addItem, addDeployment] = [UserItemApi.add, DeploymentApi.add];
    const loseAnswer = () => Promise.reject('cancel');
    vi.spyOn(UserItemApi, 'add').mockImplementationOnce((...args) => addItem(...args).then(loseAnswer));
    vi.spyOn(DeploymentApi, 'add').mockImplementationOnce((dto) => addDeployment(dto).then(loseAnswer));
    // One lost answer for each run: first the animal's, then that of the deployment, which needs
    // the animal. The mocks work once, so the third run goes through.
    await expect(run()).rejects.toBe('cancel');
    await expect(run()).rejects.toBe('cancel');
    await run();

    expect(inCloud('animal', 'Nova')).toMatchObject([{ record: { name: 'Nova II' } }]);
    // The animal's own deployment has no comment, the added one has 'edited'. A third entry would
    // mean that a deployment was sent again after its answer was lost.
    expect(deploymentsInCloud().map(({ comment }) => comment)).toEqual([undefined, 'edited']);
  });

  test('a run leaves shares, groups and drop-offs as the user saw them offline', async () => {
    const view = async () => {
      const all = await Promise.all(
        (['trap', 'trapGroup', 'dropOff', 'collar', 'collarGroup'] as const).map((kind) =>
          call('item', 'getAll', kind),
        ),
      );
      // Just the fields that these changes touch, directly or through a related item. Rows are
      // sorted by id, so the order in which they are read does not count.
      const rows = all.flat().map(({ id, role, shares, collarId, internalDropOffId, membersIds }) => {
        return { id, role, shares, collarId, internalDropOffId, membersIds };
      });
      return rows.sort((one, other) => one.id - other.id);
    };
    await call('share', 'add', 'trapGroup', 221, [{ email: 'rangers@example.org', role: 'DATA_MANAGER' }]);
    await call('item', 'delete', 'trapGroup', 221);
    await call('item', 'update', 'dropOff', { ...(await call('item', 'get', 'dropOff', 61007)), collarId: 41001 });
    const group = await call('item', 'get', 'collarGroup', 212);
    await call('item', 'update', 'collarGroup', { ...group, membersIds: [...(group.membersIds ?? []), 41005] });
    await call('item', 'update', 'collarGroup', { ...(await call('item', 'get', 'collarGroup', 213)), membersIds: [] });
    const animal = await addAnimal();
    await call('share', 'delete', 'animal', animal.id, [{ email: DEMO_EMAIL }]);

    const seen = await view();
    // Checked before the run, so that the comparison below cannot succeed with two views that both
    // lack this effect.
    expect(seen).toContainEqual(expect.objectContaining({ id: 61001, collarId: undefined }));
    await run();
    expect(await view()).toEqual(seen);
    expect(inCloud('animal', 'Nova')).toMatchObject([{ shares: [] }]);
  });

  test('a refused change is never sent after a later one to the same item', async () => {
    const animal = await call('item', 'get', 'animal', 102);
    await call('item', 'update', 'animal', { ...animal, name: 'First edit' });
    await call('item', 'update', 'animal', { ...animal, name: 'Final edit' });
    // `breakAt` clears this fault along with its own, so the second run meets a cloud that accepts
    // the edit. If the refused 'First edit' were kept and sent then, it would overwrite 'Final
    // edit'.
    cloud.control.addFault({ path: 'user/animals/102$', method: 'PUT', status: 500, times: 2 });
    await breakAt('user/deployments', 'GET');
    await run();
    expect((await call('item', 'get', 'animal', 102)).name).toBe('Final edit');
  });

  test('nothing is sent about an animal that the cloud has refused to create', async () => {
    const animal = await addAnimal();
    const [{ id: deploymentId }] = await call('deployment', 'getByAnimal', animal.id);
    await call('item', 'add', 'animalGroup', { id: null, name: 'Newcomers', membersIds: [101, animal.id] });
    await call('item', 'delete', 'animal', animal.id);
    // Meanwhile a colleague has used the collar, and the cloud has given out the very numbers that the shell chose.
    const shares = [reader, { email: DEMO_EMAIL, role: 'READER' as const }];
    // The number chosen offline now belongs to another animal. The queued deletion and the group's
    // member list both mention it, so sending either as it stands would hit the colleague's
    // animal.
    cloud.control.putItem({ kind: 'animal', record: { id: animal.id, name: 'Hers' }, shares });
    const hers = { id: deploymentId, animalId: animal.id, collarId, startDate: '2026-01-01T00:00:00.000Z' };
    cloud.store.state.deployments.push(hers);

    await run();
    expect(inCloud('animal', 'Hers')).toHaveLength(1);
    expect(deploymentsInCloud()).toEqual([hers]);
    // The group itself is still created, with [101, animal.id] reduced to [101].
    expect(inCloud('animalGroup', 'Newcomers')).toMatchObject([{ record: { membersIds: [101] } }]);
    expect(await SelectQuery.all(ItemUploadEntity)).toEqual([]);
  });

  test('a token that cannot be renewed ends the replay, and is no refusal of the entry', async () => {
    await addAnimal();
    Lib.offline = false;
    // A lifetime of zero forces a renewal before the upload, and the fault below makes that fail
    // with a 400, a status that could be mistaken for the cloud's refusal of the entry.
    ApiService.setToken({ ...(await AuthApi.login()), expires_in: 0 });
    cloud.control.addFault({ path: 'api/auth/', status: 400, times: 2 });
    await expect(UserUploadSync.do()).rejects.toMatch('api/auth/login');
    await run();
    // The entry must have stayed in the queue, or this later run would have nothing to create the
    // animal from.
    expect(inCloud('animal', 'Nova')).toHaveLength(1);
  });
});
