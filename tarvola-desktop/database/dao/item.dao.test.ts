/*
 * Checks who may add, see, change, move and delete items and deployments, and which rows each step
 * leaves behind. A sample project with three devices is set up before each test, with Ann signed
 * in; tests about other users sign in again as Bo. Situations that the checked methods would not
 * create, such as a reader's animal without a deployment, are written straight through
 * `InsertQuery`. Refusals are compared by their exact text, because the methods reject with plain
 * strings.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import { TimeUtil } from '#desktop/support/time.util';
import { AnimalEntity } from '../entities/items/animal.entity';
import { DeploymentEntity } from '../entities/items/deployment.entity';
import { ItemEntity } from '../entities/items/item.entity';
import { AnimalLastDataEntity } from '../entities/items/last-data.entity';
import { ShareEntity } from '../entities/items/share.entity';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { addAnimal, ANN, BO, CY, deployment, device, startProject } from '../testing/sample-project';
import { signIn } from '../testing/seed';
import { describeOnBoth } from '../testing/use-database';
import { DeploymentDao } from './deployment.dao';
import { ItemDao } from './item.dao';
import { ShareDao } from './share.dao';

/**
 * Counted from the present, so that past and future dates stay so whenever the tests run; a
 * negative number lies in the past.
 */
const inDays = (days: number) => TimeUtil.fromNow(TimeUtil.days(days));
/**
 * `deployment` takes its own id, then the animal's, then the collar's, then the dates.
 */
const animal = (startDate: string, endDate?: string): AnyItemDto => ({
  id: 7,
  animalSpeciesId: 'lynx',
  deployments: [deployment(1, 7, 1, startDate, endDate)],
});

describeOnBoth('items and deployments', () => {
  beforeEach(startProject);

  test('an animal is added with its deployment and goes, leaving no row, with the last one', async () => {
    // The collar is shared before the animal is added, because the collar's shares are copied at
    // the moment of adding.
    await ShareDao.add('collar', 1, [
      { email: BO, role: 'DEVICE_MANAGER' },
      { email: CY, role: 'READER' },
    ]);
    await addAnimal(7, 1, true);
    await ItemDao.add('animalGroup', { id: 1, membersIds: [7] });
    // Bo's role of device manager on the collar arrives as data manager, the highest an animal
    // knows. Cy's role is lower and passes unchanged.
    expect(await ItemDao.get('animal', 7)).toMatchObject({
      role: 'DATA_MANAGER',
      deployments: [{ collarId: 1, startDate: '2024-05-01T00:00:00.000Z' }],
      shares: [
        { email: ANN, role: 'DATA_MANAGER' },
        { email: BO, role: 'DATA_MANAGER' },
        { email: CY, role: 'READER' },
      ],
    });

    // An end date covers its whole day, so ending on 1 May collides with the deployment that
    // starts on that day. Ending on 30 April leaves no common day.
    await expect(DeploymentDao.add(deployment(8, 7, 2, '2024-01-01', '2024-05-01'))).rejects.toBe(
      'deployment overlapping',
    );
    await DeploymentDao.add(deployment(8, 7, 2, '2024-01-01', '2024-04-30'));
    await DeploymentDao.delete(8);
    // This is the deployment that the animal came with, and by now its only one. Deleting it takes
    // the animal along, which needs the confirming second argument.
    await expect(DeploymentDao.delete(7)).rejects.toBe('please confirm the deletion of animal');
    await DeploymentDao.delete(7, true);

    // The first three tables must be empty altogether. The other two also hold the devices of the
    // sample project, so only the rows of the animal are counted there.
    const left = [
      ...[AnimalEntity, AnimalLastDataEntity, DeploymentEntity].map((table) => SelectQuery.count.all(table)),
      ...[ItemEntity, ShareEntity].map((table) => SelectQuery.count.byId(table, 'animal_7')),
    ];
    expect(await Promise.all(left)).toEqual([0, 0, 0, 0, 0]);
    // The animal's deletion has already taken it out of the group. An empty list therefore removes
    // nobody, and the group stays and gets its new name instead of being deleted.
    await ItemDao.update('animalGroup', { id: 1, name: 'Without animals', membersIds: [] });
    expect(await ItemDao.get('animalGroup', 1)).toMatchObject({ name: 'Without animals', membersIds: [] });
  });

  // The deployment starts on 2 May. The earliest time zone is 14 hours ahead of UTC, so that day
  // begins there at 10:00 UTC on 1 May, and one second earlier it is still in the future
  // everywhere.
  test.each([
    ['09:59:59', 'animal needs one active deployment: start date is in the future.'],
    ['10:00:00', undefined],
  ])('at %s UTC, the next day has begun somewhere: %s', async (time, refusal) => {
    const now = vi.spyOn(TimeUtil, 'now').mockReturnValue(Date.parse(`2026-05-01T${time}Z`));
    const added = ItemDao.add('animal', animal('2026-05-02'));
    // Brings both outcomes to one value: `undefined` when the animal was added, the reason as text
    // when it was refused. The clock may be restored only after this wait, as the check reads it
    // on the way.
    expect(await added.then(() => undefined, String)).toBe(refusal);
    now.mockRestore();
  });

  test('new items are admitted or refused by kind, number and deployment', async () => {
    // Each row has one fault and is otherwise acceptable, so the text names the rule that was hit.
    // Collar 1 is in the sample project already, and 99 is no collar of the user's.
    const refusals: [ItemTarget, AnyItemDto, string][] = [
      ['camera', { id: 1 }, 'cannot add device at this time'],
      ['collar', { id: 69999 }, 'This is not a collar'],
      ['collar', { id: 1000002 }, 'This is not a collar'],
      ['trap', { id: 70000 }, 'This is not a trap transmitter'],
      ['collar', { id: 1 }, 'You already registered this'],
      ['collarGroup', { id: 1, membersIds: [1, 99] }, 'unauthorized'],
      ['animal', { ...animal(inDays(0)), animalSpeciesId: 'yeti' }, 'not found'],
      ['animal', { ...animal(inDays(0)), deployments: [] }, 'animal needs one active deployment'],
      ['animal', animal(inDays(2)), 'animal needs one active deployment: start date is in the future.'],
      ['animal', animal(inDays(-7), inDays(-8)), 'animal needs one active deployment: end date is before start date.'],
      ['animal', animal(inDays(-7), inDays(-1)), 'animal needs one active deployment: end date is in the past.'],
    ];
    for (const [target, dto, reason] of refusals) {
      await expect(ItemDao.add(target, dto)).rejects.toBe(reason);
    }
    // The three devices of the sample project: no refused item has left a row.
    expect(await SelectQuery.count.all(ItemEntity)).toBe(3);
    // A firmware version that this computer does not know is no reason to refuse the trap. Without
    // a role in the record, the maker gets the default one.
    expect(await ItemDao.add('trap', { id: 60000, firmwareVersionId: 'newer' })).toMatchObject({
      role: 'DATA_MANAGER',
    });
    // Even the owner is refused, since only groups and animals can be deleted.
    await expect(ItemDao.delete('collar', 1)).rejects.toBe('unauthorized');
  });

  test('moving the only deployment to another animal deletes the first, once confirmed', async () => {
    await addAnimal(7, 1);
    await addAnimal(8, 2);
    // Deployment 7 is the only one of animal 7. The change hands it to animal 8, with dates well
    // before that animal's own deployment, so that no overlap gets in the way.
    const moved = deployment(7, 8, 1, '2023-01-01', '2023-02-01');
    await expect(DeploymentDao.update(moved)).rejects.toBe('please confirm the deletion of animal');
    // The confirmation covers the loss of the animal only; a collar that the user has no right to
    // is refused all the same.
    await expect(DeploymentDao.update({ ...moved, collarId: 99 }, true)).rejects.toBe('unauthorized');
    // An end date given as a day is stored as the last millisecond of that day.
    expect(await DeploymentDao.update(moved, true)).toMatchObject({ animalId: 8, endDate: '2023-02-01T23:59:59.999Z' });
    expect(await ItemDao.getAll('animal')).toMatchObject([{ id: 8, deployments: { length: 2 } }]);
  });

  test("the cloud's answer to an edit is stored, whatever else it names that this computer does not have", async () => {
    await addAnimal(7, 1);
    // The same species is refused with `not found` when a user adds an animal, but an answer of
    // the cloud is stored without that check.
    const answer = { id: 7, name: 'Nala', animalSex: 'FEMALE', animalSpeciesId: 'yeti' } as const;
    expect(await ItemDao.storeUpdate('animal', answer)).toMatchObject({ name: 'Nala', animalSex: 'FEMALE' });
    const moved = { ...deployment(7, 98, 99, '2024-05-01'), comment: 'Moved', animalName: 'Freya' };
    expect(await DeploymentDao.store(moved)).toMatchObject({ animalId: 98, collarId: 99, comment: 'Moved' });
  });

  test('another user sees only their items, and as a reader changes only their label and colour', async () => {
    await addAnimal(7, 2);
    // The capitals must not matter: the share has to be found when Bo signs in.
    await ShareDao.add('collar', 1, [
      { email: 'Bo@Example.org', role: 'READER' },
      { email: CY, role: 'READER' },
    ]);
    await signIn(BO);

    // The label and colour belong to Bo's own share, so they change, while the name belongs to the
    // item and silently stays as it was.
    const changed = await ItemDao.update('collar', { id: 1, name: 'Mine', label: 'Note', colorRgbCode: '#123456' });
    expect(changed).toMatchObject({ name: 'Device 1', label: 'Note', colorRgbCode: '#123456' });
    // A reader is shown the owner's share and their own, but not that of Cy, another reader.
    expect(await ShareDao.get('collar', 1)).toEqual([
      { email: ANN, role: 'OWNER' },
      { email: BO, role: 'READER' },
    ]);
    expect(await ItemDao.getAll('collar')).toMatchObject([{ id: 1 }]);
    // The animal wears collar 2, which was not shared with Bo. Lists simply leave such items out,
    // whereas the reads by id below are refused.
    expect([await ItemDao.getAll('animal'), await DeploymentDao.getAll()]).toEqual([[], []]);
    for (const read of [
      () => ItemDao.get('collar', 2),
      () => DeploymentDao.get(7),
      () => DeploymentDao.getByCollar(2),
    ]) {
      await expect(read()).rejects.toBe('unauthorized');
    }
    await signIn(ANN);
    // Ann's share has a label of its own, which Bo's change has not touched.
    expect((await ItemDao.get('collar', 1)).label).toBeUndefined();
  });

  test("an animal's reader deletes only the deployments of their own collars", async () => {
    await InsertQuery.itemDtos('animal', [device(7, 'READER'), device(8, 'READER')]);
    // Only the first deployment is on a collar of the user's, so deleting the animal as its reader
    // takes that one and leaves the second.
    await InsertQuery.deploymentDtos([
      deployment(1, 7, 1, '2023-01-01', '2023-02-01'),
      deployment(2, 7, 99, '2024-01-01'),
    ]);
    await ItemDao.delete('animal', 7);
    expect(await DeploymentDao.getByAnimal(7)).toMatchObject([{ id: 2 }]);
    // Nothing of the user's own is left on animal 7, and animal 8 never had a deployment; both
    // count as unauthorized.
    await expect(ItemDao.delete('animal', 7)).rejects.toBe('unauthorized');
    await expect(ItemDao.delete('animal', 8)).rejects.toBe('unauthorized');

    // Now that the role is above reader, the whole animal goes, although its remaining deployment
    // is on a foreign collar.
    await InsertQuery.itemDto('animal', device(7, 'OWNER'));
    await ItemDao.delete('animal', 7);
    expect(await ItemDao.getAll('animal')).toMatchObject([{ id: 8 }]);
  });

  test('a drop-off moves between collars only for a device manager of all three', async () => {
    const parameterDataList = [{ parameterId: 'firing', data: '1', isUserData: true }];
    await InsertQuery.itemDto(
      'dropOff',
      device(5, 'DEVICE_MANAGER', { deviceTypeId: 'dropOffType', parameterDataList }),
    );
    // For this collar the user is data manager only, one of the roles that do not suffice for
    // attaching a drop-off.
    await InsertQuery.itemDto('collar', device(3, 'DATA_MANAGER'));
    await ItemDao.update('dropOff', { id: 5, collarId: 1 });
    expect(await ItemDao.get('collar', 1)).toMatchObject({ externalDropOffId: 5 });
    expect(await ItemDao.update('dropOff', { id: 5, collarId: 2 })).toMatchObject({ collarId: 2, name: 'Device 5' });
    await expect(ItemDao.update('dropOff', { id: 5, collarId: 3 })).rejects.toBe('unauthorized');

    // Moving to collar 2 must release collar 1, so exactly one carrier remains. The drop-off's
    // parameter data shows up on that collar.
    const carriers = (await ItemDao.getAll('collar')).filter(({ externalDropOffId }) => externalDropOffId);
    expect(carriers).toMatchObject([{ id: 2, externalDropOffId: 5, externalDropOffRadioFiringParameterData: '1' }]);
    expect(await ItemDao.getAll('dropOff')).toMatchObject([{ collarId: 2 }]);

    // A collar carries one external drop-off, so attaching a second frees the first.
    await InsertQuery.itemDto('dropOff', device(6, 'OWNER', { deviceTypeId: 'dropOffType' }));
    await ItemDao.update('dropOff', { id: 6, collarId: 2 });
    expect(await ItemDao.get('dropOff', 5), 'the displaced one').not.toHaveProperty('collarId');
  });

  test('ownership passes to an existing share, and airtime changes by network', async () => {
    await ShareDao.add('collar', 1, [{ email: BO, role: 'READER' }]);
    // The former owner may not stay owner, as the item would then have two.
    await expect(ItemDao.passOwnership('collar', 1, BO, 'OWNER')).rejects.toBe('unauthorized');
    await ItemDao.passOwnership('collar', 1, BO, 'READER');
    expect(await ShareDao.get('collar', 1)).toEqual([
      { email: BO, role: 'OWNER' },
      { email: ANN, role: 'READER' },
    ]);

    await InsertQuery.itemDtos('collar', [
      device(2, 'OWNER', { comType: 'IRIDIUM' }),
      device(3, 'OWNER', { comType: 'GSM' }),
    ]);
    await ItemDao.deactivateDevices('collar', [2, 3]);
    await ItemDao.activateDevices('collar', [2, 3]);
    expect(await ItemDao.get('collar', 2)).toMatchObject({ networkStatus: 'ACTIVATED' });
    // Deactivation was requested for the GSM collar, but activation makes no request on that
    // network, so the earlier request still stands.
    expect(await ItemDao.get('collar', 3)).toMatchObject({ airtimeNetworkStatusChangeRequested: 'DEACTIVATED' });
  });
});
