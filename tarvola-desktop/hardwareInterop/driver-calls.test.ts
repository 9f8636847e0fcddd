/*
 * Runs the typed calls against simulated devices, with the driver module linked by init. A test
 * plugs devices in or adds faults through control, makes calls, and then checks the answers or
 * looks into the device with control.inspect. Calls that must succeed go through dataOf, which
 * throws on a failed result; where a failure is expected, the test runs call itself and reads
 * error. The start happens once, so the tests share one link and one simulator.
 */
import { beforeEach, expect, test } from 'vitest';
import { firmwareImage } from '#stand-ins/demo/catalogue/firmware';
import { fixesEvery } from '#stand-ins/demo/schedules';
import { useSimulatedDevices } from '#stand-ins/testing/use-simulated-devices';
import { DriverCalls } from './driver-calls';
import { init } from './host/init';
import { dataOf } from './testing/data-of';

const { control, contextOf, getBleWindow } = await useSimulatedDevices();
await init(undefined, undefined, getBleWindow);
const { Parameter, Devices, Data, Schedules, Terminal } = DriverCalls;
const collar = contextOf('collar');
/**
 * Subsystem 129 is the user's side of factory subsystem 1 (1 + 128), which is why the reset below
 * removes 129:6 and leaves 1:6.
 */
const timeZone = { subsystem: 129, parameter: 6, value: [120] };

beforeEach(() => control.plug('collar'));

test('a collar keeps parameters, schedules and its fence until they are reset', async () => {
  expect(await dataOf(Parameter.writeParameter(collar, [timeZone]))).toEqual([]);
  expect(await dataOf(Parameter.readParameter(collar, timeZone))).toEqual([{ ...timeZone, isInvalid: false }]);
  await dataOf(Parameter.resetUserParameter(collar));
  expect(control.inspect('collar').parameters).toMatchObject({ '129:6': undefined, '1:6': '0' });

  await dataOf(Schedules.writeSchedule(collar, { ...fixesEvery(5), userDefined: false }));
  expect(await dataOf(Schedules.readSchedule(collar, 'GPS'))).toEqual(fixesEvery(5));
  await dataOf(Schedules.clearUserSchedule(collar, 'GPS'));
  const { error } = await Schedules.readSchedule(collar, 'GPS').call();
  expect(error).toMatchObject({ kind: 'EmptyData', message: expect.stringContaining('schedule') });
  expect(await dataOf(Schedules.readFactorySchedule(collar, 'GPS'))).toMatchObject({ userDefined: false });

  const fence = await dataOf(Schedules.readPolygonSchedule(collar));
  await dataOf(Schedules.writePolygonSchedule(collar, [...fence, ...fence]));
  expect(control.inspect('collar').fence).toHaveLength(2);
  await dataOf(Schedules.clearUserPolygonSchedule(collar));
  expect(control.inspect('collar').fence).toEqual([]);
});

test('motion is monitored and read by sector, and a deletion empties the device', async () => {
  // The callback cancels its own call, which works because samples come only after monitor is
  // assigned. Values are thousandths, so a sample of 0, 0, 1000 has length 1000 and passes the
  // limit of 500. The cancellation ends the call with a result of kind Canceled, not with an
  // exception.
  const monitor = Data.dataMonitor(collar, 'ACC', ({ x, y, z }) => Math.hypot(x, y, z) > 500 && monitor.cancel());
  expect((await monitor.call()).error?.kind).toBe('Canceled');
  // Reads the sectors anew each time and keeps the distinct byte values. Recorded motion gives
  // more than ten of them; after the deletion just 0xff is left.
  const sectors = async () => new Set(await dataOf(Data.readBinaryData(collar, 'MAG', 3, 2)));
  expect((await sectors()).size).toBeGreaterThan(10);
  await dataOf(Data.deleteAllCollarData(collar));
  expect(await sectors()).toEqual(new Set([0xff]));
  expect(control.inspect('collar').parameters).toMatchObject({ '2:3': '0', '6:21': '0' });
});

test('firmware brings a collar out of its bootloader; a running one needs its magnet', async () => {
  const image = firmwareImage({ major: 4, minor: 2, release: 0 });
  const bare = contextOf('bootloaderCollar');
  control.plug('bootloaderCollar');
  expect((await dataOf(Parameter.readDeviceTelemetry(bare))).user).toEqual([]);
  const upload = Devices.flashFirmware(bare, image);
  // dataOf takes call off its object and runs it bare, so the arrow function keeps upload as the
  // receiver. The same object is needed afterwards for its state.
  await dataOf({ call: () => upload.call() });
  expect(upload.state).toEqual({ start: 0, current: image.length, end: image.length });
  expect(control.inspect('bootloaderCollar')).toMatchObject({ hasOnlyBootloader: false });

  control.setMagnet({ device: 'collar', isOn: false });
  expect((await Devices.flashFirmware(collar, image).call()).error?.message).toBe('Bootloader missing');
});

test('a terminal holds collars with their data, commands and schedules', async () => {
  const { CollarData, CollarConfig } = Terminal;
  const terminal = contextOf('terminal');
  control.plug('terminal');
  await dataOf(Terminal.addCollar(terminal, 41001));
  await dataOf(Terminal.removeCollar(terminal, 41003));
  await dataOf(Terminal.addDropOff(terminal, 61002));
  expect((await dataOf(Terminal.getStoredCollars(terminal))).map(({ collarID }) => collarID)).toEqual([
    41001, 41002, 41005,
  ]);
  expect(await dataOf(Terminal.getStoredDropOffs(terminal))).toEqual([61001, 61002]);

  let count = 0;
  await dataOf(CollarData.download(terminal, 41002, 'GPS', ({ data }) => (count += data.length)));
  expect(count).toBeGreaterThan(50);
  await dataOf(CollarData.clearAll(terminal, 41002));
  expect(control.inspect('terminal').collars[41002].records).toEqual({});

  await dataOf(CollarConfig.setRemoteParameterCommand(terminal, 41002, [timeZone]));
  await dataOf(
    CollarConfig.appendRemoteParameterCommand(terminal, 41002, [{ subsystem: 130, parameter: 4, value: [1] }]),
  );
  expect((await dataOf(CollarConfig.getRemoteParameterCommand(terminal, 41002))).parameter).toHaveLength(2);
  const stored = () => dataOf(CollarConfig.getStoredRemoteSchedule(terminal, 41002, 'GPS'));
  await dataOf(CollarConfig.setStoredRemoteSchedule(terminal, 41002, fixesEvery(5)));
  expect(await stored()).toEqual({ schedule: fixesEvery(5) });
  await dataOf(CollarConfig.clearAllSchedules(terminal, 41002));
  // With no schedule held, the answer is a record without schedule, not a failure as on the collar
  // itself.
  expect(await stored()).toEqual({});
});

test('the Bluetooth stick tells why it cannot reach a collar', async () => {
  const read = async () =>
    (await Parameter.readDeviceTelemetry(contextOf('bluetoothCollar', 'BLE')).call()).error?.message;
  expect(await read()).toBe('FTDI device not found');
  control.plug('bluetoothStick');
  control.addFault({ device: 'bluetoothCollar', kind: 'busy' });
  expect(await read()).toContain('already in use');
  // The fault is used up by one call, so the same read now ends without an error.
  expect(await read()).toBeUndefined();
  await control.setRange({ device: 'bluetoothCollar', link: 'stick', inRange: false });
  expect(await read()).toContain('not present on any Bluetooth stick');
});

test('on the radio a call waits for the magnet, and goes on after a break', async () => {
  control.plug('radioStick');
  control.addFault({ device: 'secondCollar', kind: 'handshake' });
  // Breaks the connection during the read itself, after the handshake fault has already cost one
  // more turn with the magnet. Hence the statuses below: MagnetReapply before the first Connected,
  // then a second MagnetRequired and Connected for the resumed call.
  control.addFault({ device: 'secondCollar', kind: 'absent', command: 'readTelemetry' });
  const statuses: string[] = [];
  const access = Parameter.readDeviceTelemetry({ commType: 'UHF' }).subscribeDeviceStatus(({ status }) => {
    statuses.push(status);
    control.setMagnet({ device: 'secondCollar', isOn: false });
  });
  await dataOf(access);
  expect(statuses).toEqual(['MagnetRequired', 'MagnetReapply', 'Connected', 'MagnetRequired', 'Connected']);
});
