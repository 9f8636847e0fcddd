/*
 * Checks that item records survive the way into the tables and back, and which changes an update,
 * a role or a related row makes to them. Most tests write whole items with `store`, add related
 * rows by hand where needed, and read the result through `SelectQuery`. The signed-in user is
 * shared state in `Lib` that both the writing and the reading of shares depend on. Expectations
 * often reuse the input objects, so a conversion that alters its input also alters what is
 * expected.
 */
import { beforeEach, expect, test } from 'vitest';
import { NOTIFICATION_SWITCHES, type NotificationRuleDto } from '#common/records/account/notification';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnimalDto } from '#common/records/items/animal';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { CollarDto, TrapDto } from '#common/records/items/device';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { Lib } from '#desktop/support/lib';
import { ItemHelp } from '../../help/item.help';
import { SensorHelp } from '../../help/sensor.help';
import { InsertQuery } from '../../queries/insert.query';
import { RelationQuery } from '../../queries/relation.query';
import { SelectQuery } from '../../queries/select.query';
import { UpdateQuery } from '../../queries/update.query';
import { describeOnBoth } from '../../testing/use-database';
import { UserEntity } from '../account/user.entity';
import { DeviceEntity } from '../catalogue/device.entity';
import { CollarEntity } from '../devices/collar.entity';
import { DropOffEntity } from '../devices/drop-off.entity';
import { TrapEntity } from '../devices/trap.entity';
import { EsriEntity } from '../forwarding/esri.entity';
import { MovebankDeviceEntity } from '../forwarding/movebank-device.entity';
import { MovebankEntity } from '../forwarding/movebank.entity';
import { NotificationAddressEntity } from '../forwarding/notification-address.entity';
import { NotificationRuleEntity } from '../forwarding/notification-rule.entity';
import { ParameterDataEntity } from '../parameters/parameter-data.entity';
import { CameraScheduleRuleEntity } from '../schedules/camera-schedule-rule.entity';
import { ScheduleRuleEntity } from '../schedules/schedule-rule.entity';
import { ScheduleSequenceEntity } from '../schedules/schedule-sequence.entity';
import { ScheduleEntity } from '../schedules/schedule.entity';
import { VirtualFenceCoordinateEntity } from '../schedules/virtual-fence-coordinate.entity';
import { VirtualFenceRuleEntity } from '../schedules/virtual-fence-rule.entity';
import { sampleCatalogue, storeSampleCatalogue } from '../testing/sample-catalogue';
import { AnimalEntity } from './animal.entity';
import { DeploymentEntity } from './deployment.entity';
import { CollarGroupEntity } from './group.entity';
import { ItemEntity } from './item.entity';
import { ShareEntity } from './share.entity';

/**
 * In lower case, as share rows hold addresses, so that expectations can compare with it directly.
 */
const ME = 'ann@example.org';
const owned = { role: 'OWNER', shares: [{ email: ME, role: 'OWNER' }] } satisfies Partial<AnyItemDto>;
const times = <Value>(length: number, make: (index: number) => Value) =>
  Array.from({ length }, (_, index) => make(index));

/** The rows that every item consists of, parents first. */
async function store(kind: ItemTarget, record: AnyItemDto): Promise<void> {
  // The record wins over the defaults. With `{ id: 12, role: 'READER' }` the own row says reader
  // although the default share list still names the user as owner; `otherFromItemDto` drops that
  // entry, so the two do not compete.
  const dto = { ...owned, ...record };
  const isDevice = ItemHelp.isDevice(kind);
  // A kind without a device row or last data contributes an empty list, so one sequence serves
  // animals, devices and groups.
  for (const rows of [
    isDevice ? DeviceEntity.fromDto(kind, dto) : [],
    ParameterDataEntity.fromDeviceDto(kind, dto),
    ItemEntity.fromDto(kind, dto),
    UserEntity.otherFromItemDto(dto),
    [ShareEntity.fromItemDto(kind, dto), ...ShareEntity.otherFromItemDto(kind, dto)],
    ItemHelp.hasLastData(kind) ? ItemHelp.toLastData(kind).fromItemDto(dto) : [],
    ItemHelp.fromString(kind).fromDto(dto),
  ]) {
    // Storing an item a second time updates its rows instead of failing on the key. The collar
    // test relies on this.
    await InsertQuery.orSync(rows);
  }
}

describeOnBoth('items', () => {
  beforeEach(async () => {
    // Share rows take the address from here when they are built, so it must be set before anything
    // is stored. Setting it for each test also undoes the switch to a stranger in the share test.
    Lib.userEmail = ME;
    await InsertQuery.do(UserEntity.fromEmail(ME));
    await storeSampleCatalogue();
  });

  test('every kind keeps its own item 7', async () => {
    // All kinds are stored under the same number before the first one is read. If the kind were
    // not part of the item id, the later rows would overwrite the earlier ones and the names would
    // not match.
    for (const { target } of ItemHelp.all()) {
      await store(target, { id: 7, name: target });
    }
    for (const itemClass of ItemHelp.all()) {
      expect(await SelectQuery.dto.all(itemClass)).toMatchObject([{ id: 7, name: itemClass.target, ...owned }]);
    }
  });

  test('a collar comes back whole, and for the dashboard in short', async () => {
    const collar: CollarDto = {
      id: 12,
      name: 'North',
      label: 'Mine',
      colorRgbCode: '#112233',
      ...owned,
      requestedShares: [{ deviceId: 12, email: 'bo@example.org', requestedRole: 'READER' }],
      deviceTypeId: 'collarType',
      deviceTypeCustomerName: 'Big collar',
      deviceTypeActivityChannelOrientations: sampleCatalogue.collarType.activityChannelOrientations,
      firmwareVersionId: 'firmware',
      bootloaderVersionId: 'bootloader',
      updateTs: '2024-03-01T12:00:00.123Z',
      parameterDataList: [{ parameterId: 'beacon', data: '150.5', isUserData: false }],
      beaconFrequency: 150.5,
      comType: 'IRIDIUM',
      blacklisted: false,
      airtimeOwnerEmails: [],
      airtimeOwnerNames: ['Ann', 'Bo'],
      cameraId: 101,
      availableEventUploadCount: 0,
      lastReception: '2024-03-02T08:00:00Z',
      lastPositionMainVoltage: 3.5,
      lastPositionLatitude: 61.123456789,
      deployments: [],
      schedules: [],
      virtualFenceConstructionRules: [],
      movebankForwardingStatus: 'NOT_AVAILABLE',
      esriForwardingStatus: 'NOT_AVAILABLE',
    };
    // The input differs from the expected record in two places: `vitId` must not come back, and
    // the last reception loses its 750 milliseconds because it is handed out in whole seconds.
    await store('collar', { ...collar, vitId: 4, lastReception: '2024-03-02T08:00:00.750Z' });
    const row = await SelectQuery.one(CollarEntity);

    expect(await row?.toDto()).toStrictEqual(collar);
    // With 'none' these three lists are missing altogether, while the empty list of deployments
    // and the forwarding states remain.
    const { parameterDataList, schedules, virtualFenceConstructionRules, ...withoutParameters } = collar;
    expect(await row?.toDto('none')).toStrictEqual(withoutParameters);
    expect(await row?.toDashboardDto()).toMatchObject({
      color: '#112233',
      lastPosMainV: 3.5,
      deviceType: 'Big collar',
    });

    // A record with nothing but the id replaces the stored last data as well, so the 3.5 volts
    // from above must be gone.
    await store('collar', { id: 12 });
    expect(await SelectQuery.dto.one(CollarEntity)).not.toHaveProperty('lastPositionMainVoltage');
  });

  test('schedules and fences keep the order of their lists', async () => {
    // Twelve rules bring the list positions to two digits, where sorting them as text would put 10
    // before 2. The period falls from 1440 to 1429 and offset 9 stands before offset 1, so sorting
    // by value instead of position would show too.
    const gps = {
      scheduleType: 'GPS',
      userDefined: false,
      rules: times(12, (rank) => ({
        startTime: '2024-01-01',
        endTime: '2050-01-01',
        periodLength: 1440 - rank,
        sequences: [
          { offset: 9, duration: rank, fixRate: 60 },
          { offset: 1, duration: 2 },
        ],
      })),
    } satisfies ScheduleDto;
    const camera = {
      scheduleType: 'CAMERA',
      rules: [],
      cameraScheduleRules: times(2, (rank) => ({
        cameraScheduleRuleType: 'VIDEO' as const,
        cameraScheduleRuleMainTrigger: 'TIMER' as const,
        startTime: '2022-09-07T00:09:00',
        endTime: '2047-09-07T23:59:59Z',
        cycleTime: 86400,
        onTime: 600,
        size: 9 - rank,
        ruleOnlyValidInsideVirtualFence: false,
      })),
    } satisfies ScheduleDto;
    // The corners of a fence run down from latitude 9 to 6, and its longitude equals its rank. A
    // corner out of order or in the wrong fence therefore breaks the comparison.
    const fences = times(12, (rank) => ({
      insidePoint: { latitude: rank, longitude: 0.5 },
      fencePoints: times(4, (corner) => ({ latitude: 9 - corner, longitude: rank })),
    }));
    await store('collar', { id: 12 });
    // The parent key must equal the id that `ScheduleEntity` gives the schedule: the collar, the
    // type and the origin. `userDefined: false` leads to 'factory', and the camera schedule, which
    // leaves the flag out, has 'user'.
    const rules = ScheduleRuleEntity.fromDtos(gps.rules, '12-GPS-factory');
    const fenceRules = VirtualFenceRuleEntity.fromDtos(fences, 12);
    // Rules and fences go in backwards, so reading them in the order of insertion would give the
    // wrong lists. Parents still come before the rows that refer to them.
    for (const rows of [
      ScheduleEntity.fromDtos([gps, camera], 12),
      rules.toReversed(),
      rules.flatMap(({ id }, rank) => ScheduleSequenceEntity.fromDtos(gps.rules[rank].sequences, id)),
      CameraScheduleRuleEntity.fromDtos(camera.cameraScheduleRules, '12-CAMERA-user'),
      fenceRules.toReversed(),
      fenceRules.flatMap(({ id }, rank) => VirtualFenceCoordinateEntity.fromRuleDto(fences[rank], id)),
    ]) {
      await InsertQuery.do(rows);
    }

    const collar = await SelectQuery.dto.one(CollarEntity);
    // Converting the schedules for storage has added the missing Z to the input object itself. The
    // comparison below uses that same object, so it expects the completed time.
    expect(camera.cameraScheduleRules[0].startTime).toBe('2022-09-07T00:09:00Z');
    // Sets are compared without regard to order, so the two schedules may come back either way
    // round.
    expect(new Set(collar?.schedules)).toStrictEqual(new Set([gps, camera]));
    expect(collar?.virtualFenceConstructionRules).toStrictEqual(fences);
  });

  test('a deployment covers whole days, and only an update moves or reopens it', async () => {
    // The end lies earlier in the day than the start. Widened to whole days, the two become a
    // valid span from 00:00:00.000 to 23:59:59.999 of the same day.
    const deployment: DeploymentDto = {
      id: 1,
      animalId: 3,
      collarId: 12,
      startDate: '2024-03-05T14:30:00Z',
      endDate: '2024-03-05T08:00:00Z',
      weight: 41.25,
      wildlifeAccess: true,
    };
    await store('collar', { id: 12 });
    await store('animal', { id: 3, name: 'Ylva' });
    await store('animal', { id: 4, name: 'Ulf' });
    await InsertQuery.orSync(DeploymentEntity.fromDto(deployment));
    // A second insert of deployment 1 names another animal. It must not move the deployment, which
    // is still found with animal 3 below.
    await InsertQuery.orSync(DeploymentEntity.fromDto({ ...deployment, animalId: 4 }));
    const startDate = '2024-03-05T00:00:00.000Z';
    expect((await SelectQuery.dto.oneById(AnimalEntity, 3))?.deployments).toStrictEqual([
      { ...deployment, animalName: 'Ylva', startDate, endDate: '2024-03-05T23:59:59.999Z' },
    ]);

    // The end date and the weight are left out here and must be gone afterwards, which makes the
    // deployment open again. Collar, start date and wildlife access are left out too, yet they
    // have to stay.
    await UpdateQuery.fromDto(DeploymentEntity, { id: 1, animalId: 4 });
    expect(await SelectQuery.dto.one(DeploymentEntity)).toStrictEqual({
      id: 1,
      animalId: 4,
      animalName: 'Ulf',
      collarId: 12,
      startDate,
      wildlifeAccess: true,
    });
  });

  test('an animal update clears what it leaves out, but not what the cloud owns', async () => {
    // None of these fields is named in the update below, and all of them must outlive it, unlike
    // the `deathComment` that is stored with them.
    const kept: AnimalDto = {
      id: 3,
      creationTimestamp: '2020-01-01T00:00:00.000Z',
      networkStatus: 'ACTIVATED',
      lastPosition: { idDevice: 12, latitude: 61.5 },
    };
    await store('animal', { ...kept, deathComment: 'Mistaken' });
    await UpdateQuery.fromDto(AnimalEntity, { id: 3, animalSex: 'FEMALE' });
    // The strict comparison also proves that `deathComment` is absent. The update time is set
    // along the way, so any string will do.
    expect(await SelectQuery.dto.one(AnimalEntity)).toStrictEqual({
      ...kept,
      ...owned,
      animalSex: 'FEMALE',
      updateTimestamp: expect.any(String),
      accessOnlyFromCollar: false,
      deployments: [],
    });
  });

  test('shares ignore the letter case of addresses, and an animal reader sees only managers and themselves', async () => {
    const shares = [
      { email: 'Ann@Example.org', role: 'OWNER' },
      { email: 'cy@example.org', role: 'READER' },
      { email: 'Bo@Example.org', role: 'DATA_MANAGER' },
    ] as const;
    // On an animal, `accessOnlyFromCollar` turns the role READER into the stored ANIMAL_READER.
    // The list also names the user as owner in other letter case; that entry must be recognised
    // and dropped, or it would contradict the own row.
    await store('animal', { id: 3, role: 'READER', accessOnlyFromCollar: true, shares: [...shares] });
    expect(await SelectQuery.share.ownRole('animal', 3)).toBe('ANIMAL_READER');
    // The plain reader in the list is hidden, the data manager stays, and the stored role appears
    // as READER again.
    expect(await SelectQuery.dto.one(AnimalEntity)).toMatchObject({
      role: 'READER',
      accessOnlyFromCollar: true,
      shares: [
        { email: 'bo@example.org', role: 'DATA_MANAGER' },
        { email: ME, role: 'READER' },
      ],
    });

    // Without a share there is no role and no share list to show. `accessOnlyFromCollar` is still
    // false rather than absent, because the item is an animal.
    Lib.userEmail = 'stranger@example.org';
    expect(await SelectQuery.dto.one(AnimalEntity)).toStrictEqual({
      id: 3,
      shares: [],
      accessOnlyFromCollar: false,
      deployments: [],
    });
  });

  test.each<{ role: ShareRole; manages: boolean }>([
    { role: 'READER', manages: false },
    { role: 'DATA_MANAGER', manages: true },
  ])('a $role sees notification rules and Movebank forwarding: $manages', async ({ role, manages }) => {
    const rule: NotificationRuleDto = {
      id: 1,
      collarId: 12,
      notificationAddressId: 5,
      notificationAddressValue: ME,
      notificationAddressType: 'EMAIL',
      mortality: false,
    };
    // The trap has the same number as the collar, so the rule stored for 12 is expected on both
    // records.
    const trap: TrapDto = { id: 12, role, lastEventTriggered: false, trapEventCount: 2, comId: '300' };
    await store('collar', { id: 12, role });
    await store('trap', trap);
    // Both rules name address 5 but with different values. The expected rule holds the first one,
    // so 'later' must not replace it.
    await InsertQuery.do(
      NotificationAddressEntity.fromRuleDtos([rule, { ...rule, notificationAddressValue: 'later' }]),
    );
    await InsertQuery.do(NotificationRuleEntity.fromDto(rule));
    await InsertQuery.do(MovebankEntity.fromDto({ movebankUsername: 'ann' }));
    await InsertQuery.do(MovebankDeviceEntity.fromId(12, true));
    await InsertQuery.do(EsriEntity.fromDto({ url: 'https://example.org/project', deviceIds: [4, 12] }));

    // Switches that the rule does not mention are expected to come back as on.
    const allOn = Object.fromEntries(NOTIFICATION_SWITCHES.map((name) => [name, true]));
    const notifications = manages ? [{ ...rule, ...allOn }] : undefined;
    const collar = await SelectQuery.dto.one(CollarEntity);
    expect(collar?.notifications).toEqual(notifications);
    // Movebank forwarding reads as off to someone who does not manage the collar, whereas Esri
    // forwarding is shown to both roles.
    expect(collar).toMatchObject({ movebankForwardingStatus: manages ? 'ON' : 'OFF', esriForwardingStatus: 'ON' });
    // `toEqual` ignores keys that are undefined, so for a reader the expectation also fits a
    // record without `notifications`.
    expect(await SelectQuery.dto.one(TrapEntity)).toEqual({
      ...trap,
      shares: [{ email: ME, role }],
      parameterDataList: [],
      notifications,
    });
  });

  test('a drop-off has its release settings, and the collar that names it wins over its own column', async () => {
    // The release mode occurs twice, and the user's value 2 must win over 1. That makes the mode
    // relative, so the release time is 222 and not 111.
    const parameterDataList = [
      { parameterId: 'releaseMode', data: '1' },
      { parameterId: 'releaseMode', data: '2', isUserData: true },
      { parameterId: 'absolute', data: '111' },
      { parameterId: 'relative', data: '222' },
      { parameterId: 'firing', data: '0' },
    ];
    await store('dropOff', { id: 8, collarId: 7, deviceTypeId: 'dropOffType', parameterDataList });
    // The drop-off's own column says collar 7, but collar 5 names drop-off 8 as its internal one,
    // and that link counts in the full record.
    await store('collar', { id: 5, internalDropOffId: 8 });
    const row = await SelectQuery.one(DropOffEntity);
    expect(await row?.toDto()).toMatchObject({
      collarId: 5,
      type: 'EXTERNAL',
      radioFiring: false,
      releaseTimeMode: 'RELATIVE',
      releaseTime: 222,
    });
    // With 'noId' the link from collar 5 is left aside and the drop-off's own column shows
    // through.
    expect(await row?.toDto('none', 'noId')).toMatchObject({ collarId: 7 });
  });

  test('a group’s members follow its record', async () => {
    await store('collar', { id: 1 });
    await store('collar', { id: 2 });
    await store('collarGroup', { id: 9 });
    // The group shrinks from two members to one and then to none. A record without a member list
    // empties the group, which then reads as an empty list.
    for (const membersIds of [[1, 2], [2], undefined]) {
      await RelationQuery.updateGroup(CollarGroupEntity.fromDto({ id: 9, membersIds }));
      expect(await SelectQuery.dto.one(CollarGroupEntity)).toStrictEqual({
        id: 9,
        ...owned,
        membersIds: membersIds ?? [],
      });
    }
  });

  test('implant numbers are taken from the parameter values that the catalogue knows', async () => {
    const factory = { parameterId: 'vit', data: '5' };
    // The four collars stand for a user value beside a factory value, a factory value alone, an
    // empty list and no list at all.
    const collars: CollarDto[] = [
      { id: 1, parameterDataList: [factory, { parameterId: 'vit', data: '7', isUserData: true }] },
      { id: 2, parameterDataList: [factory] },
      { id: 3, parameterDataList: [], vitId: 9, mitId: 9 },
      { id: 4, vitId: 9 },
    ];
    // The records are changed in place. The user's 7 wins over the factory's 5, an empty list
    // removes the 9 that was there, and a missing list leaves it alone.
    await SensorHelp.addIds(collars);
    expect(collars.map(({ vitId }) => vitId)).toEqual([7, 5, undefined, 9]);
    // The same empty list that removes `vitId` must not touch `mitId`.
    expect(collars[2].mitId).toBe(9);
  });
});
