import { describe, expect, test } from 'vitest';
import { MigrationService } from '../migration.service';
import { databaseKinds, type Row, TestDatabase } from '../testing/test-database';

const motionFile = (collarId: number): Row => ({
  name: 'file.bin',
  dataType: 'ACC',
  format: 'MOTION',
  collarId,
  readTime: 0,
  numberOfSectors: 1,
  numberOfBlocks: 1,
  latestSectorTime: 0,
  isV2: 0,
});

test.each([
  { kind: 'postgres', endDate: '2024-05-01T10:10:01.400Z', duration: 600_500 },
  { kind: 'postgres', endDate: '2024-06-01T10:00:00.900Z', duration: 2_678_400_000 },
  { kind: 'sqlite', endDate: '2024-05-01T10:00:01.100Z', duration: 1000 },
  { kind: 'sqlite', endDate: 'unreadable', duration: null },
] as const)('on $kind, an old session that ends at $endDate lasts $duration', async ({ kind, endDate, duration }) => {
  const database = await TestDatabase.open(kind);
  await database.migrate('AddedBinHeaderAndFirstTimestamp');
  await database.insert('motion_bin_entity', motionFile(1));
  const session = { startDate: '2024-05-01T10:00:00.900Z', endDate, startSector: 0, endSector: 1, sampleRate: 32 };
  await database.insert('motion_session_entity', { ...session, binName: 'file.bin' });

  await database.migrate();

  expect(await database.query('select duration from motion_session_entity')).toEqual([{ duration }]);
});

describe.each(databaseKinds)('the activity channel swap on %s', (kind) => {
  const collar = { turnedSensor: 1, withPositionActivity: 2, withMotionFile: 3, ordinary: 4 };
  const downloadTs = 1_700_000_000_000;
  const local = { idDevice: collar.turnedSensor, downloadTs, activity1: 10, activity2: 20, activity3: 30 };
  const [swapped, unchanged] = [
    [20, 10, 30],
    [10, 20, 30],
  ];
  const cases: Record<string, [Row, unknown[]]> = {
    'only local': [local, swapped],
    'one channel empty': [{ ...local, activity2: null }, [null, 10, 30]],
    'reached the cloud later': [{ ...local, idData: 1, insertTs: downloadTs * 1000 + 1 }, swapped],
    'reached the cloud at the same instant': [{ ...local, idData: 2, insertTs: downloadTs * 1000 }, unchanged],
    'in the cloud since an unknown time': [{ ...local, idData: 3 }, unchanged],
    'never downloaded': [{ ...local, downloadTs: null }, unchanged],
    'collar with activity in a position': [{ ...local, idDevice: collar.withPositionActivity }, swapped],
    'collar with a motion file': [{ ...local, idDevice: collar.withMotionFile }, swapped],
    'ordinary collar': [{ ...local, idDevice: collar.ordinary }, unchanged],
  };

  async function addCollars(database: TestDatabase): Promise<void> {
    const deviceType = (id: string, x: string, y: string) => ({
      id,
      name: id,
      identifier: 1,
      deviceClassId: 'class',
      activityChannelOrientations: JSON.stringify({ x, y, z: 'CHANNEL_3' }),
    });
    const position = (idDevice: number, activity: number | null) => ({
      composite: String(idDevice),
      idDevice,
      originCode: 'C',
      isValid: 1,
      satChannels: '',
      activity,
    });
    await database.insert('device_class_entity', { id: 'class', name: 'Collar', identifier: 1 });
    await database.insert(
      'device_type_entity',
      deviceType('turned', 'CHANNEL_2', 'CHANNEL_1'),
      deviceType('ordinary', 'CHANNEL_1', 'CHANNEL_2'),
    );
    await database.insert(
      'device_entity',
      { id: `collar_${collar.turnedSensor}`, deviceTypeId: 'turned' },
      { id: `collar_${collar.ordinary}`, deviceTypeId: 'ordinary' },
      { id: `trap_${collar.ordinary}`, deviceTypeId: 'turned' },
    );
    await database.insert('position_entity', position(collar.withPositionActivity, 0), position(collar.ordinary, null));
    await database.insert('motion_bin_entity', motionFile(collar.withMotionFile));
  }

  async function channels(database: TestDatabase): Promise<Row> {
    const rows = await database.query('select composite, activity1, activity2, activity3 from activity_entity');
    return Object.fromEntries(rows.map(({ composite, ...values }) => [composite, Object.values(values)]));
  }

  test('changes the locally read rows of affected collars once, and is its own inverse', async () => {
    const database = await TestDatabase.open(kind);
    const { length: done } = await database.migrate('AddedSessionBinNameIndex');
    await addCollars(database);
    await database.insert(
      'activity_entity',
      ...Object.entries(cases).map(([composite, [row]]) => ({ composite, originCode: 'C', ...row })),
    );
    const before = await channels(database);

    await database.migrate();
    await database.migrate();
    expect(await channels(database)).toEqual(
      Object.fromEntries(Object.entries(cases).map(([name, [, expected]]) => [name, expected])),
    );

    await database.apply(MigrationService.get(kind)[done], 'down');
    expect(await channels(database)).toEqual(before);
  });
});
