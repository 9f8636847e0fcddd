/*
 * Checks what reading a device yields: the record handed back, the rows stored for it and the
 * commands left for the cloud. One pipeline, set up when the module loads, supplies the device
 * controls, the `connect` helper and the command list, and `useSynchronised` must be registered
 * before the tests that rely on it. Tests typically connect a device, disturb the device, the link
 * or the stored rows, then read again and compare. The Bluetooth and radio tests reach their
 * devices through other parts of the facade, to show that the way in changes the addressing but
 * not the identity.
 */
import { expect, test, vi } from 'vitest';
import { DeviceEntity } from '#desktop/database/entities/catalogue/device.entity';
import { PcbTypeEntity } from '#desktop/database/entities/catalogue/pcb-type.entity';
import { FirmwareClassEntity } from '#desktop/database/entities/firmware/firmware-class.entity';
import { ShareEntity } from '#desktop/database/entities/items/share.entity';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import type { DeviceTarget } from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { dataOf } from '#desktop/hardwareInterop/testing/data-of';
import { TimeUtil } from '#desktop/support/time.util';
import { parameterOf, parameterValue } from '#stand-ins/demo/catalogue/parameters';
import { RevertHardware } from '../conversion/revert.hardware';
import { ReadPipeHardware } from '../pipes/read-pipe.hardware';
import { QueryHardware } from '../query.hardware';
import { ServiceHardware } from '../service.hardware';
import { usePipeline } from '../testing/use-pipeline';

const { devices, connect, commands, useSynchronised } = await usePipeline();
const { control } = devices;

describeOnBoth('reading a device', (home) => {
  useSynchronised(home);

  test('gives the full record, sets a wrong clock and tells the cloud once', async () => {
    // The collar starts 300 seconds off, five times the tolerance of 60 used below, so the clock
    // check can pass only if connecting has set the clock.
    control.skewClock({ device: 'collar', seconds: -300 });
    const collar = await connect('collar');

    expect(collar).toMatchObject({
      deviceId: 41001,
      type: 'USB',
      deviceItem: 'collar',
      read: true,
      write: true,
      upload: true,
      deviceType: { name: 'Orbeth Alder Iridium' },
      firmwareVersion: { id: expect.any(String) },
      pcbType: { id: expect.any(String) },
      mainVoltage: expect.any(Number),
      deviceState: 'Active',
      camera: { id: 3019 },
    });
    // The raw amount comes to 3604480, while the amount meant for display is the whole number 4,
    // so the two fields must not be compared with each other.
    expect(collar.availableData).toContainEqual(
      expect.objectContaining({ type: 'ACCELERATION', rawAmount: 110 * 32768, amount: 4, unit: 'MB' }),
    );
    // `toEqual` takes NaN as equal to itself, which `===` would not. Using `at(-1)` also pins this
    // entry to the end of the list.
    expect(collar.availableData?.at(-1)).toEqual({ type: 'MORTALITY', unit: 'events', amount: NaN });
    expect(collar.writeableParameters?.map(({ parameterId }) => parameterId)).toContain(parameterOf(4, 1).id);
    expect(collar.writeableSchedules).toContain('CAMERA');
    expect(collar.device?.schedules).toContainEqual(
      expect.objectContaining({ scheduleType: 'GPS', userDefined: false }),
    );
    expect(collar.device?.virtualFenceConstructionRules).not.toHaveLength(0);

    // A missing value turns into NaN, which is not less than 60, so an absent clock fails the test
    // instead of slipping through.
    const secondsOff = (seconds?: string) => Math.abs(Number(seconds) - TimeUtil.to2000Seconds(Date.now()));
    expect(secondsOff(control.inspect('collar').parameters['1:5'])).toBeLessThan(60);
    // `toMatchObject` compares the length of an array too, so a second command would fail here.
    expect(commands()).toMatchObject([{ idDevice: 41001, readoutCommand: true, originCode: 'COLLAR' }]);
    expect(secondsOff(parameterValue(commands()[0].parameterDataList, 1, 5))).toBeLessThan(60);
  });

  test('stores nothing for a boot loader, or for a device without a share', async () => {
    const bootloader = await connect('bootloaderCollar');
    expect(bootloader).toMatchObject({ isBootloader: true, newestFirmwareVersion: { id: expect.any(String) } });
    expect([bootloader.firmwareVersion, bootloader.device]).toEqual([undefined, undefined]);

    // Without its share row the collar still connects, but all three rights turn false and the
    // details that depend on them stay undefined. The empty command list at the end covers both
    // connections.
    await DeleteQuery.byId(ShareEntity, 'collar_41001');
    const foreign = await connect('collar');
    expect(foreign).toMatchObject({ read: false, write: false, upload: false });
    expect([foreign.pcbType, foreign.availableData, foreign.device]).toEqual([undefined, undefined, undefined]);
    expect(commands()).toEqual([]);
  });

  test('a board and a firmware class that the catalogue lacks keep the stored board and offer no firmware', async () => {
    const storedBoard = async () => (await SelectQuery.oneById(DeviceEntity, 'collar_41001'))?.pcbTypeId;
    // Emptied first, so that the match below proves that connecting wrote the board.
    await UpdateQuery.byId(DeviceEntity, { pcbTypeId: null }, 'collar_41001');
    const collar = await connect('collar');
    const board = collar.pcbType?.id;
    expect(await storedBoard()).toBe(board);

    // An empty condition list flags every row as deleted, so neither the board nor the firmware
    // class can be found on the next read.
    await UpdateQuery.wheres(PcbTypeEntity, { isDeleted: true }, []);
    await UpdateQuery.wheres(FirmwareClassEntity, { isDeleted: true }, []);
    const again = await ServiceHardware.read.connection(collar);
    expect(again.pcbType?.id).toBeUndefined();
    // The record has lost its board by now, yet that undefined must not overwrite the id stored
    // earlier.
    expect(await storedBoard()).toBe(board);
    expect(again).toMatchObject({ availableFirmwareVersions: [], newerFirmwareVersions: [] });
  });

  test('a link lost among the schedules fails the read, and what is stored stays', async () => {
    const collar = await connect('collar');
    const stored = async () => {
      const { device } = await ServiceHardware.read.connection(collar);
      // Sorted by name because the order of the schedules is not under test; `toSorted` leaves the
      // record's own list alone.
      return device?.schedules?.toSorted((one, other) => nameOf(one).localeCompare(nameOf(other)));
    };
    // Builds keys such as "GPS true" for the user's GPS schedule. `stored` uses this constant
    // before its declaration in the text, which works because its first call comes afterwards.
    const nameOf = ({ scheduleType, userDefined }: ScheduleDto) => `${scheduleType} ${userDefined}`;
    const schedules = await stored();
    expect(schedules).toHaveLength(7);
    // The loss is placed at different points of the run, since a link that fails late must reject
    // as well and not pass off a shortened list as complete.
    for (const after of [0, 1, 5]) {
      control.addFault({ device: 'collar', kind: 'absent', command: 'readSchedule', after });
      // `toBe` holds because the rejection is the plain string and not an Error that wraps it.
      await expect(ServiceHardware.read.connection(collar)).rejects.toBe(
        'bluetooth device not found on bluetooth stick',
      );
    }
    const others = schedules?.filter((schedule) => nameOf(schedule) !== 'GPS true');
    // Unlike a lost link, these faults cost one schedule only. The second read in each round gets
    // the full list again, which shows that the fault was used up and nothing was lost for good.
    for (const kind of ['refused', 'unreadable'] as const) {
      control.addFault({ device: 'collar', kind, command: 'readSchedule' });
      expect(await stored(), kind).toEqual(others);
      expect(await stored()).toEqual(schedules);
    }

    // Goes straight to the driver, so the slot is emptied on the collar without the facade
    // touching the record.
    await dataOf(DriverCalls.Schedules.clearUserSchedule(RevertHardware.connection(collar).deviceContext, 'GPS'));
    expect(await stored(), 'an empty slot').toEqual(others);
  });

  test('a device on the own adapter is addressed as it was reached, and stored under its own id', async () => {
    await control.setAdapter('on');
    await ServiceHardware.nativeBle.startScan();
    await expect.poll(ServiceHardware.connectedNativeBle).toHaveLength(1);
    const [identity] = await ServiceHardware.connectedNativeBle();
    expect(await ServiceHardware.read.device(identity)).toMatchObject({ deviceId: 41002, type: 'NATIVE_BLUETOOTH' });

    // The telemetry is fetched by hand so that the pipe can be run below with an identity of the
    // test's choosing.
    const answer = await DriverCalls.Parameter.readDeviceTelemetry(
      RevertHardware.device(identity).deviceContext,
    ).call();
    if (answer.failed) throw answer.error;
    const { Schedules } = DriverCalls;
    // Taken out before the spies are installed. Looked up later, `read` would be the spy itself
    // and would call itself without end.
    const { readSchedule, readFactorySchedule } = Schedules;
    const asked: number[] = [];
    const ask = (read: typeof readSchedule) => (device: DeviceTarget, type: ScheduleType) => {
      asked.push(Number(device.deviceID));
      // The pipe was given the made-up id 500, so the real one is put back here for the read to
      // reach the collar.
      return read({ ...device, deviceID: identity.id }, type);
    };
    vi.spyOn(Schedules, 'readSchedule').mockImplementation(ask(readSchedule));
    vi.spyOn(Schedules, 'readFactorySchedule').mockImplementation(ask(readFactorySchedule));
    // With 500 as the address and 41002 as the collar's own number, any mix-up of the two shows in
    // the checks below.
    const collar = await ReadPipeHardware.device('NATIVE_BLUETOOTH', { ...identity, id: 500 })(answer.data);
    ServiceHardware.nativeBle.stopScan();
    expect(asked).toEqual([500, 500, 500, 500]);
    expect(RevertHardware.connection(collar).deviceContext.deviceID).toBe(500);
    expect([collar.deviceId, commands().at(-1)?.idDevice]).toEqual([41002, 41002]);
  });

  test('over the radio the call reports the magnet, and the record offers no mortality events', async () => {
    control.plug('radioStick');
    await expect.poll(ServiceHardware.connectedUsb).toHaveLength(1);
    const statuses: string[] = [];
    // The magnet is switched off from within the handler, because the need for it is reported
    // while the result is still pending.
    const { result } = ServiceHardware.rfConnectDeviceCall(41003, (status) => {
      statuses.push(status);
      control.setMagnet({ device: 'secondCollar', isOn: false });
    });
    const collar = await result;
    expect(statuses).toEqual(['MagnetRequired', 'Connected']);
    expect(collar.type).toBe('UHF');
    expect(collar.availableData?.map(({ type }) => type)).not.toContain('MORTALITY');
  });

  test('single values, sectors and live samples come from the device', async () => {
    const collar = await connect('collar');
    expect(await ServiceHardware.read.parameter(collar, { subsystemIdentifier: 1, identifier: 4 })).toMatchObject({
      data: '41001',
    });
    expect(await ServiceHardware.read.motionSector(collar, 'ACC', 3, 2)).toHaveLength(1024);
    const offered = await QueryHardware.getAvailableData(collar.deviceType?.id ?? '');
    expect(offered).toContainEqual(expect.objectContaining({ type: 'POSITION', amount: 0 }));

    const onSample = vi.fn();
    const monitor = ServiceHardware.motionMonitor(collar, 'ACC', onSample);
    // Waits for a first sample; cancelling earlier could leave two empty lists that match and
    // prove nothing.
    await expect.poll(() => onSample.mock.calls.length).toBeGreaterThan(0);
    await monitor.cancel();
    // Cancelling resolves the result instead of rejecting it. `flat` turns the argument lists of
    // the calls into one list of samples, in the order they arrived.
    expect(await monitor.result).toEqual(onSample.mock.calls.flat());
  });
});
