/*
 * Drives downloads through the read service against controllable devices and a controllable cloud,
 * then checks the stored rows, the upload requests and the failures. Most tests go through
 * `download`, which settles with the call's result; some take the store function from
 * `ReadPipeHardware.data` and feed it chunks themselves, which leaves out the driver and the
 * closing step. `run` performs the synchronisation that has to pick up what a download left
 * behind. Faults are arranged through the two controls, `Lib.offline`, and spies on the clock or
 * the database pipe.
 */
import { expect, test, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { FixType, MortalityStatus } from '#common/records/enumerations/event';
import { CollarDownloadEntity } from '#desktop/database/entities/downloads/collar-download.entity';
import { CollarLogEntity } from '#desktop/database/entities/events/collar-log.entity';
import { MortalityImplantEntity } from '#desktop/database/entities/events/mortality-implant.entity';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { VaginalImplantEntity } from '#desktop/database/entities/events/vaginal-implant.entity';
import { Check } from '#desktop/database/checks/check';
import { EventDao } from '#desktop/database/dao/event.dao';
import { EventHelp } from '#desktop/database/help/event.help';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import { RevertHardware } from '../conversion/revert.hardware';
import { DatabasePipeHardware } from '../pipes/database-pipe.hardware';
import { ReadPipeHardware } from '../pipes/read-pipe.hardware';
import { ServiceHardware } from '../service.hardware';
import { usePipeline } from '../testing/use-pipeline';
import type { DataCallOptions } from './read-service.hardware';

const { cloud, devices, connect, useSynchronised } = await usePipeline();
const uploads = () => cloud.control.requests('upload');
/**
 * Both conditions must hold. This is the backlog that a synchronisation or a forced upload is
 * expected to empty.
 */
const pendingPositions = () => SelectQuery.byKey(PositionEntity, ['isLocal', true], ['isUploaded', false]);

/**
 * The inner `await` covers the preparation of the call, the returned `result` the transfer and
 * what follows it, so a rejection of either one arrives here.
 */
async function download(connection: DeviceConnection, dataType: DeviceDataType, more?: Partial<DataCallOptions>) {
  return (await ServiceHardware.read.dataCall({ connection, dataType, ...more })).result;
}

describeOnBoth('a download', (home) => {
  const { run } = useSynchronised(home);

  test('completes and uploads the positions, and is remembered', async () => {
    const collar = await connect('collar');
    // Positions may be stored already, so the new ones are told apart by a snapshot of the keys
    // taken before the download.
    const known = new Set((await SelectQuery.all(PositionEntity)).map(({ composite }) => composite));
    const percentages: number[] = [];
    const entry = await download(collar, 'POSITION', { onProgress: (percent) => percentages.push(percent) });

    expect(percentages.length).toBeGreaterThan(1);
    // Equality with the sorted copy proves that progress does not fall: 40, 40, 100 would pass,
    // while 40, 30, 100 would not.
    expect(percentages).toEqual(percentages.toSorted((one, other) => one - other));
    expect(percentages.at(-1)).toBe(100);
    const added = (await SelectQuery.all(PositionEntity)).filter(({ composite }) => !known.has(composite));
    expect(added).toHaveLength(12);
    expect(added.find(({ isValid }) => isValid)).toMatchObject({
      idDevice: 41001,
      originCode: 'COLLAR',
      latitude: expect.any(Number),
      longitude: expect.any(Number),
      utmZone: expect.any(Number),
      lightCondition: expect.stringMatching(/DARK|BRIGHT|TWILIGHT/),
      isUploaded: true,
    });
    expect(uploads()).not.toHaveLength(0);
    const { availableData } = await ServiceHardware.read.connection(collar);
    // The fallback text makes the comparison fail if the download gave no time; otherwise
    // undefined could match undefined.
    expect(availableData?.find(({ type }) => type === 'POSITION')?.latestRead).toBe(entry?.latestRead ?? 'a time');
  });

  test('stores every record of every kind once, whether the cloud, nobody or an earlier one has brought it', async () => {
    const collar = await connect('collar');
    const { records } = devices.control.inspect('collar');
    const types = [
      'POSITION',
      'ACTIVITY',
      'PROXIMITY',
      'MORTALITY_IMPLANT',
      'SEPARATION',
      'VAGINAL_IMPLANT',
      'COLLAR_LOGS',
    ] as const;
    for (const type of types) {
      const kind = Check.found(EventHelp.fromDeviceData(type));
      // The first pass meets whatever rows are there after connecting, the second an emptied
      // table, and the third the rows that the second has just stored. A duplicate would raise the
      // count above the device's own, and a lost record would lower it.
      for (const known of ['the cloud', 'nobody', 'an earlier one']) {
        if (known === 'nobody') await DeleteQuery.all(kind);
        await download(collar, type);
        const count = await SelectQuery.count.byKey(kind, ['idDevice', collar.deviceId]);
        // Seven kinds in three passes make 21 comparisons within one test, so the message has to
        // say which of them failed.
        expect(count, `${type} from ${known}`).toBe(records[RevertHardware.deviceData(type)]);
      }
    }
  });

  test('two implants heard at one time are both recognised again', async () => {
    // Both events have the same acquisition time, so the sensor is all that distinguishes them.
    const records = [7, 8].map((idSensor) => ({ idSensor, acquisitionTime: '2024-05-01T10:00:00Z' }));
    const clock = vi.spyOn(TimeUtil, 'nowString');
    for (const day of [1, 2]) {
      const store = await ReadPipeHardware.data('VAGINAL_IMPLANT', { deviceId: 41003 });
      for (const record of records) {
        // Each storing gets a time of its own: sensor 7 is stored at 07:00 and sensor 8 at 08:00,
        // on 1 June and again on 2 June. Four storings must leave two rows, so the time of storing
        // may not be part of what identifies an event.
        clock.mockReturnValue(`2024-06-0${day}T0${record.idSensor}:00:00.000Z`);
        await store([record]);
      }
    }
    expect(await SelectQuery.byKey(VaginalImplantEntity, ['idDevice', 41003])).toHaveLength(2);
  });

  test.each(['STATUS', undefined] as const)(
    'implant events that are read while their file is imported, with the type %s, are stored once',
    async (extendedMessageType) => {
      Lib.offline = true;
      const records = [7, 8].map((idSensor) => ({ idSensor, acquisitionTime: '2024-05-01T10:00:00Z' }));
      const fromFile = { idDevice: 41001, originCode: 'COLLAR', scts: '2024-05-02T10:00:00Z' } as const;
      const store = await ReadPipeHardware.data('VAGINAL_IMPLANT', { deviceId: 41001 });
      const file = records.map((record) => ({ ...record, ...fromFile, extendedMessageType }));
      // Both writers start without waiting for each other, so neither can count on finding the
      // other's rows in place. The rows from the file also carry `scts` and a message type, which
      // those from the device lack, and must still be recognised as the same events.
      await Promise.all([EventDao.fileImport(VaginalImplantEntity, file), store(records)]);
      // The column is queried in milliseconds since the epoch, so the shorter notation of the time
      // here finds what was given with seconds.
      const stored = await SelectQuery.byKey(VaginalImplantEntity, [
        'acquisitionTime',
        Date.parse('2024-05-01T10:00Z'),
      ]);
      expect(stored.map(({ idSensor }) => idSensor).toSorted()).toEqual([7, 8]);
    },
  );

  test('implant events that are read before the cloud tells of them stay single, with what only the cloud knows', async () => {
    const collar = await connect('collar');
    // Joining the three values into one text lets whole rows be sorted and compared, whatever
    // order the table gives them in.
    const stored = async () =>
      (await SelectQuery.byKey(MortalityImplantEntity, ['idDevice', collar.deviceId])).map(
        ({ acquisitionTime, heartRate, scts }) => [acquisitionTime, heartRate, scts].join(),
      );
    const known = await stored();
    // With both tables emptied the download has to store the events first, and `run` then meets
    // rows that were read from the device.
    for (const table of [MortalityImplantEntity, CollarDownloadEntity]) await DeleteQuery.all(table);
    await download(collar, 'MORTALITY_IMPLANT');
    await run();
    expect((await stored()).toSorted()).toEqual(known.toSorted());
  });

  test('offline it says so, and the next synchronisation sends what it has stored', async () => {
    const collar = await connect('collar');
    Lib.offline = true;
    await expect(download(collar, 'POSITION')).rejects.toBe('need to be online');
    // The rejection does not undo the storing. Further pending rows would do no harm here, hence a
    // lower bound instead of an exact number.
    expect((await pendingPositions()).length).toBeGreaterThanOrEqual(12);
    await run();
    expect(await pendingPositions()).toEqual([]);
  });

  test('with the synchronisation of the collar switched off it uploads only when forced', async () => {
    const collar = await connect('collar');
    collar.device = { id: 41001, disableSync: true };
    await download(collar, 'POSITION');
    expect(uploads()).toEqual([]);
    // The second download reads the same collar again, and must also clear what the first one left
    // pending.
    await download(collar, 'POSITION', { forceUpload: true });
    expect(await pendingPositions()).toEqual([]);
  });

  test.each([
    { situation: 'online', arrange: () => undefined },
    { situation: 'offline', arrange: () => (Lib.offline = true) },
    { situation: 'when the cloud refuses', arrange: () => cloud.control.addFault({ path: 'upload', status: 400 }) },
  ])('a chunk that was not stored is the failure $situation', async ({ arrange }) => {
    // Connecting comes before the arrangement, so that the fault affects the download alone.
    const collar = await connect('collar');
    arrange();
    // Only the first write fails, and later chunks reach the real method. That one failure must
    // win over being offline and over the cloud's refusal, which would otherwise be reported in
    // its place.
    vi.spyOn(DatabasePipeHardware, 'data').mockRejectedValueOnce(new RangeError('disk full'));
    // The message uses the driver's name `GPS`, not the application's `POSITION`.
    await expect(download(collar, 'POSITION')).rejects.toBe('GPS data handler of device 41001: RangeError: disk full');
  });

  test('with a slow clock names what lies in the future, and keeps the newest fixes for the cloud until it is right', async () => {
    const collar = await connect('collar');
    // One second old by the real clock. The mocked clock runs 3,600,000 ms behind, so for the
    // application this lies 59 minutes and 59 seconds ahead.
    const acquisitionTime = new Date(Date.now() - 1000).toISOString();
    const erased = { acquisitionTime: '2136-02-07T06:28:15.000Z', mortalityStatus: MortalityStatus.NothingDetected };
    const fix = { ecefX: 3_010_000, ecefY: 1_000_000, ecefZ: 5_515_000, fixType: FixType.ThreeDFixValidated };
    devices.control.addRecords({ device: 'collar', type: 'GPS', records: [{ ...fix, acquisitionTime }] });
    devices.control.addRecords({
      device: 'collar',
      type: 'Mortality',
      records: [{ ...erased, acquisitionTime }, erased],
    });
    const clock = vi.spyOn(TimeUtil, 'now').mockImplementation(() => Date.now() - 3_600_000);
    // Both mortality records lie ahead of the slow clock, yet one is counted. The same download
    // must succeed once the clock is right, although 2136 is still ahead then, so that record is
    // passed over without a failure.
    await expect(download(collar, 'MORTALITY')).rejects.toMatch(
      /^1 record lies in the future and was left out\. If the clock/,
    );
    await download(collar, 'POSITION');
    const newest = async () =>
      (await SelectQuery.byKey(PositionEntity, ['acquisitionTime', Date.parse(acquisitionTime)]))[0];
    // Unlike the mortality record, the fix is stored despite its time, but as invalid and held
    // back from the upload.
    expect(await newest()).toMatchObject({ isValid: false, isUploaded: false });

    clock.mockRestore();
    await download(collar, 'MORTALITY');
    // Being offline keeps the corrected fix from being uploaded at once, so the last check can see
    // it valid and still waiting.
    Lib.offline = true;
    await expect(download(collar, 'POSITION')).rejects.toBe('need to be online');
    expect(await newest()).toMatchObject({ isValid: true, isUploaded: false });
  });

  test('of data that has no table is refused', async () => {
    await expect(download(await connect('collar'), 'DOSIMETER')).rejects.toMatch('cannot be downloaded');
  });

  test('a cancel midway fails it, and leaves the collar usable', async () => {
    const collar = await connect('collar');
    devices.control.setDelay({ device: 'collar', milliseconds: 100 });
    // The first progress report settles this promise, and later ones have no effect on it. The
    // cancel therefore comes after data has begun to arrive, while the delay keeps the rest from
    // finishing first.
    const firstChunk = Promise.withResolvers<number>();
    const call = await ServiceHardware.read.dataCall({
      connection: collar,
      dataType: 'POSITION',
      onProgress: firstChunk.resolve,
    });
    await firstChunk.promise;
    await call.cancel();
    await expect(call.result).rejects.toBe('cancel');
    devices.control.setDelay({ device: 'collar', milliseconds: 0 });
    // Has to complete, which shows that the cancelled call does not block the next one.
    await download(collar, 'POSITION');
  });

  test('that never ends has its stored records uploaded by the next synchronisation', async () => {
    // Only the store function is used and `dataDone` is not called, so nothing uploads the record
    // before `run`.
    const store = await ReadPipeHardware.data('POSITION', await connect('collar'));
    await store([{ acquisitionTime: '2024-01-01T00:00:00.000Z' }]);
    expect(await pendingPositions()).toHaveLength(1);
    await run();
    expect(uploads()).toMatchObject([{ status: 200, body: expect.stringContaining('2024-01-01') }]);
  });

  test('collar logs from damaged memory are dropped, but not the data that follows a marker', async () => {
    const [unknown, marker, signal, known, tooHighCode] = [0xee010000, 0x01070000, 20, 0x02150000, 0x02160000];
    const values = [unknown, marker, signal, unknown, unknown, known, tooHighCode];
    const logs = values.map((value) => ({ logType: 'SYSTEM_LOG' as const, value }));
    const kept = await DatabasePipeHardware.filterCollarLogs(logs);
    // The first value and the code that is too high are dropped. Behind the marker both 20 and an
    // unknown value survive, but the unknown value repeated after them does not.
    expect(kept.map(({ value }) => value)).toEqual([marker, signal, unknown, known]);

    const store = await ReadPipeHardware.data('COLLAR_LOGS', { deviceId: 41003 });
    const acquisitionTime = '2024-05-01T10:00:00Z';
    // The three chunks are handed over without waiting in between. The value right behind the
    // marker is kept although it arrives in the next chunk, so what the marker announces must be
    // remembered between calls; the value after it is dropped.
    await Promise.all(
      [[marker], [unknown], [unknown + 1]].map((chunk) =>
        store(chunk.map((value) => ({ logType: 'SYSTEM_LOG', value, acquisitionTime }))),
      ),
    );
    const stored = await SelectQuery.byKey(CollarLogEntity, ['idDevice', 41003], ['isLocal', true]);
    expect(new Set(stored.map(({ value }) => value)), 'over the end of a chunk').toEqual(new Set([marker, unknown]));
  });
});
