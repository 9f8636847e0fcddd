/*
 * Checks how event records become rows and how rows merge when the same event arrives more than
 * once. The table of cases needs no database and compares single rows built by the factories. The
 * database tests insert the same event from several sources in turn, so the order of their inserts
 * is part of what they check.
 */
import { expect, test } from 'vitest';
import type { AnyEventDto } from '#common/records/events/any-event';
import { EventHelp } from '../../help/event.help';
import { InsertQuery } from '../../queries/insert.query';
import { SelectQuery } from '../../queries/select.query';
import { cloudPosition, hour } from '../../testing/seed';
import { describeOnBoth } from '../../testing/use-database';
import { EVENT_CLASSES } from './event-kinds';
import { PositionEntity } from './position.entity';
import { SeparationEntity } from './separation.entity';

/**
 * Without an `idData` field this counts as a device read. Its times are 946684800000 and, one
 * minute later, 946684860000, the numbers that appear in the expected keys.
 */
const base = { idDevice: 12345, acquisitionTime: '2000-01-01T00:00:00Z', scts: '2000-01-01T00:01:00Z' };
/**
 * Carries earth-centred coordinates but no latitude, so a latitude in a stored row must have been
 * computed.
 */
const fix: AnyEventDto = {
  idDevice: 1,
  acquisitionTime: hour(12),
  originCode: 'COLLAR',
  fixType: 'THREE_D_FIX_VALIDATED',
  ecefX: 4200938,
  ecefY: 172561,
  ecefZ: 4780108,
};

// Each case lays its fields over `base`. For Proximity, device 12345, time 946684800000 and sensor
// 0 join to '123459466848000000', which shows that a sensor number of 0 is not dropped. The two
// 'LATERAL' cases differ only in the presence of `idData`: an undefined value is enough to make
// the record a cloud one, which keeps its status.
test.each<[keyof typeof EVENT_CLASSES, Partial<AnyEventDto>, object]>([
  ['Position', {}, { composite: '12345946684800000', satChannels: ',;,;,;,;,;,;,;,;,;,;,;,', isValid: false }],
  ['Proximity', { idSensor: 0 }, { composite: '123459466848000000', downloadTs: 946684860000, isLocal: true }],
  ['Separation', { idSensor: 2, extendedMessageType: 'STATUS' }, { composite: '123459466848000002STATUS946684860000' }],
  ['CollarLog', { logType: 'SYSTEM_LOG', value: 21 }, { composite: '12345946684800000SYSTEM_LOG21' }],
  ['Mortality', { status: 'LATERAL' }, { status: 'MORTALITY' }],
  ['Mortality', { status: 'LATERAL', idData: undefined }, { status: 'LATERAL', isLocal: false }],
  ['MortalityImplant', { alive: true, activity: 9 }, { heartRate: 128, reserved: 9 }],
  ['MortalityImplant', { alive: false }, { heartRate: 0 }],
  ['VaginalImplant', { activity: 17 }, { activityLevel: 17 }],
  ['Activity', { activityModeCode: 'TEST_MODE_A' }, { activityModeCode: undefined }],
])('a %s record with %j gives %j', (type, fields, row) => {
  expect(EVENT_CLASSES[type].fromDto({ ...base, ...fields })).toMatchObject(row);
});

test('a virtual-fence event cannot be imported', () => {
  expect(() => EVENT_CLASSES.VirtualFence.fromCsvDtos([base])).toThrow('cannot be imported');
});

describeOnBoth('event tables', () => {
  test('an imported position is computed, survives an import without a fix and gains its cloud id', async () => {
    // One missing coordinate is enough to leave this record without a fix.
    const withoutFix = { ...fix, ecefX: undefined, ch03SatId: 0, ch03SatCnr: 41 };
    await InsertQuery.orSync(PositionEntity.fromCsvDtos([{ ...fix, ch03SatId: 17, ch03SatCnr: 40 }]));
    await EventHelp.updateSatChannels([withoutFix]);
    await InsertQuery.orSync(PositionEntity.fromCsvDtos([withoutFix]));
    const insertTs = '2024-01-02T00:00:00.000007Z';
    // Same device and hour, hence the same key. The id 2 ** 40 does not fit into 32 bits, and the
    // 7 microseconds would be lost in a time kept in milliseconds.
    await InsertQuery.orSync(PositionEntity.fromDto(cloudPosition(1, 12, { idData: 2 ** 40, insertTs })));

    const [stored, ...others] = await SelectQuery.dto.all(PositionEntity);
    expect(others).toEqual([]);
    // Still unsynced although the cloud id has arrived: the cloud's columns do not include
    // `isLocal`, so the row stays local and not uploaded.
    expect(stored).toMatchObject({ ...fix, idData: 2 ** 40, insertTs, isValid: true, isSynced: false, satCount: 1 });
    // The channel is a mix of both imports: id 17 from the first, since the second had 0, and 41
    // from the second.
    expect(stored).toMatchObject({ ch03SatId: 17, ch03SatCnr: 41, utmZone: 31, lightCondition: 'BRIGHT' });
    expect(stored.latitude).toBeCloseTo(48.8566, 3);
  });

  test('a position that is imported again gains a fix, and loses no satellites that only the cloud has counted', async () => {
    const [withoutFix, counted] = [fix, cloudPosition(2, 12, { satCount: 7, lightCondition: 'TWILIGHT' })];
    await InsertQuery.orSync(PositionEntity.fromCsvDtos([{ ...withoutFix, ecefX: undefined, fixType: 'NO_FIX' }]));
    await InsertQuery.orSync(PositionEntity.fromDto(counted));
    // Device 1 had no latitude and takes over the whole fix. Device 2 keeps its 7 satellites,
    // because the import counts 0, and its 'TWILIGHT', because what the cloud said of a stored fix
    // stands.
    await InsertQuery.orSync(PositionEntity.fromCsvDtos([fix, { ...fix, idDevice: 2 }]));
    expect(await SelectQuery.all(PositionEntity)).toMatchObject([
      { idDevice: 1, isValid: true, fixType: 'THREE_D_FIX_VALIDATED', lightCondition: 'BRIGHT', satCount: 0 },
      { idDevice: 2, isValid: true, lightCondition: 'TWILIGHT', satCount: 7 },
    ]);
  });

  test('an event that arrives again with a message type moves to its new key and is uploaded again', async () => {
    const event = { ...base, originCode: 'COLLAR', idSensor: 2, alive: false } as const;
    // Set as uploaded beforehand, so that the false expected below proves a reset. The key stored
    // here has no message type between the sensor 2 and the `scts`.
    await InsertQuery.do(Object.assign(SeparationEntity.fromDto(event), { isUploaded: true }));
    await InsertQuery.localEvents(SeparationEntity.fromCsvDtos([{ ...event, extendedMessageType: 'MORTALITY' }]));

    expect(await SelectQuery.all(SeparationEntity)).toMatchObject([
      { composite: '123459466848000002MORTALITY946684860000', isUploaded: false, alive: false },
    ]);
  });

  test('100,000 positions, some twice, go in one upsert and are found by their keys', async () => {
    const positions = Array.from({ length: 100_000 }, (_, index) => cloudPosition(1, index));
    // Two more records for hour 0 make 100,002 rows with 100,000 different keys, all in one call.
    positions.splice(2, 0, cloudPosition(1, 0, { idData: 5, altitude: 1 }), cloudPosition(1, 0, { idData: 6 }));
    const rows = PositionEntity.fromDtos(positions);
    await InsertQuery.orSync(rows);

    const found = await SelectQuery.byKey(PositionEntity, ['composite', rows.map(({ composite }) => composite)]);
    expect(found.length).toBe(100_000);
    // The id of the last repeat must be stored, and nothing may be left of the altitude 1 from the
    // one before it.
    expect(found.find(({ composite }) => composite === rows[0].composite)).toMatchObject({ idData: 6, altitude: 40 });
  }, 180_000);
});
