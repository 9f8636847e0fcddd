/*
 * Checks how collars come, go and take changes over a Bluetooth stick and over the computer's own
 * adapter. The cases plug sticks, switch the adapter, move collars out of range or add faults
 * through `control`, then compare the results, the events sent and the listed records. `plugStick`
 * and `scanWithAdapter` bring the collar onto one link first. Most operations go through the
 * connection service, while a few cases feed a manager's `handleConnect` directly to control
 * exactly what it sees.
 */
import { expect, test, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import { TimeUtil } from '#desktop/support/time.util';
import { parameterValue } from '#stand-ins/demo/catalogue/parameters';
import { ServiceHardware } from '../../service.hardware';
import { userValue } from '../../testing/use-pipeline';
import { ConnectionService as service } from '../connection.service';
import { useConnections } from '../testing/use-connections';
import { BluetoothConnection } from './bluetooth.connection';
import { NativeBleConnection } from './native-ble.connection';

const { control, config, find, listed, sent, whenSent } = await useConnections();
const device = 'bluetoothCollar';
const values = [userValue(2, 4, '3')];

async function plugStick() {
  control.plug('bluetoothStick');
  await whenSent('onBluetoothStickConnect');
  return listed(device);
}

async function scanWithAdapter() {
  await control.setAdapter('on');
  expect(await service.startNativeBleScan()).toEqual({ success: true });
  return listed(device);
}

test('a collar out of range is lost, found again, and dropped when it stays away', async () => {
  const collar = await plugStick();
  await control.setRange({ device, link: 'stick', inRange: false });
  await whenSent('onBluetoothLost');
  await control.setRange({ device, link: 'stick', inRange: true });
  await whenSent('onBluetoothFound');
  // `toBe` asks for the very same record: a collar that returns in time is not replaced by a new
  // one.
  expect(find(device)).toBe(collar);
  expect(collar.isBluetoothLost).toBe(false);
  expect(sent('onDeviceDisconnect')).toEqual([]);

  // Shortened only now, because the first half needs the collar to come back before its time is
  // up.
  vi.spyOn(config.bluetooth, 'lostDuration', 'get').mockReturnValue(50);
  await control.setRange({ device, link: 'stick', inRange: false });
  await whenSent('onDeviceDisconnect');
  control.unplug('bluetoothStick');
  await whenSent('onBluetoothStickDisconnect');
  // The first entry is the collar that stayed away. Unplugging the stick then reports only 41005,
  // which was still listed.
  expect(sent('onDeviceDisconnect')).toMatchObject([[{ deviceId: 41002 }], [{ deviceId: 41005 }]]);
});

test('a lost collar has its full time to return after an operation, which kept the stick from looking', async () => {
  vi.useFakeTimers();
  const collar: DeviceConnection = { deviceId: 41002, type: 'BLUETOOTH' };
  BluetoothConnection.connections = [collar];
  // An empty list makes the collar count as lost and starts its time.
  await BluetoothConnection.handleConnect([]);
  BluetoothConnection.isBlocked = true;
  vi.advanceTimersByTime(9500);
  BluetoothConnection.isBlocked = false;
  // By now 18,500 ms have passed since the loss, but only 9,000 since the block ended, so the
  // collar must still be listed. The next 1,000 complete its time.
  vi.advanceTimersByTime(9000);
  // Removal assigns a new array, so this one still shows the state before the last step.
  const afterOperation = BluetoothConnection.connections;
  vi.advanceTimersByTime(1000);
  // Restored before the expectations, so that a failing one does not leave fake timers to the next
  // case.
  vi.useRealTimers();
  expect(afterOperation).toEqual([collar]);
  expect(BluetoothConnection.connections).toEqual([]);
});

test('an unreadable collar is reported once, and the others are still watched', async () => {
  control.addFault({ device, kind: 'refused', command: 'readTelemetry', times: 9999 });
  control.plug('bluetoothStick');
  await whenSent('onDeviceLoading', 2);
  // Waiting for the other collar's loss lets polling go on, which gives a repeated report of the
  // unreadable one the chance to show up.
  await control.setRange({ device: 'colleaguesCollar', link: 'stick', inRange: false });
  await whenSent('onBluetoothLost');
  expect(sent('onDeviceLoading')).toMatchObject([[{ deviceId: 41002 }], []]);
});

test('the stick does one thing at a time, and repeats a write five times but a download never', async () => {
  const collar = await plugStick();
  // The real function is taken out first, because the mock calls it with a hundredth of the time.
  // Calling it through `TimeUtil` would reach the mock again.
  const { wait } = TimeUtil;
  vi.spyOn(TimeUtil, 'wait').mockImplementation((milliseconds, value) => wait(milliseconds / 100, value));
  const missing = 'bluetooth device not found on bluetooth stick';
  // The first write uses up six faults, one attempt and five repeats, and fails. The remaining
  // five hit the second write, which succeeds at its sixth attempt.
  control.addFault({ device, kind: 'absent', command: 'writeParameters', times: 6 + 5 });
  // Not awaited, so that the reload below meets a stick in use.
  const write = service.writeParameter(collar, values);
  expect(await service.reloadDevice(await listed('colleaguesCollar'))).toMatchObject({
    error: 'BluetoothConnection already in use',
  });
  await expect(write).rejects.toBe(`${missing} (the device may have taken the change)`);
  expect(await service.writeParameter(collar, values)).toEqual({ success: true });

  // A download goes through `busyCall`, which has no repeats, so the first failure reaches the
  // caller.
  control.addFault({ device, kind: 'absent', command: 'readRecords' });
  await expect(service.readData(collar, 'POSITION')).rejects.toBe(missing);
});

test('what a collar has taken before it went out of range is known when it returns', async () => {
  const collar = await plugStick();
  const { wait } = TimeUtil;
  vi.spyOn(TimeUtil, 'wait').mockImplementation((milliseconds, value) => wait(milliseconds / 100, value));
  // The driver reads the value back.
  control.addFault({ device, kind: 'absent', command: 'readTelemetry', times: 1 });
  // The first attempt writes the value but fails at reading it back. The five repeats then fail at
  // the write itself, so the call is rejected although the collar holds the new value.
  control.addFault({ device, kind: 'absent', command: 'writeParameters', after: 1, times: 5 });
  const write = service.writeParameter(collar, [userValue(4, 2, '3')]);
  await expect(write).rejects.toMatch('not found on bluetooth stick (the device may have taken the change)');
  await whenSent('onDeviceReload');
  // The value is known from the new read, since the write never reported success.
  expect(parameterValue(find(device)?.device?.parameterDataList, 4, 2)).toBe('3');
  expect(sent('onDeviceDisconnect')).toEqual([]);
});

test('the own adapter serves a collar until it is pulled out', async () => {
  const collar = await scanWithAdapter();
  expect(collar.type).toBe('NATIVE_BLUETOOTH');
  expect(await service.writeParameter(collar, values)).toEqual({ success: true });
  await control.setAdapter('absent');
  await whenSent('onDeviceDisconnect');
  expect(sent('onNativeBleTurned').at(-1)).toEqual([false]);
  expect(service.getDevices()).toEqual([]);
});

test('on macOS a device is recognised by its provisional identity, also after it was dropped', async () => {
  // Lets the case run on any platform.
  vi.spyOn(NativeBleConnection, 'isMac', 'get').mockReturnValue(true);
  vi.spyOn(config.nativeBluetooth, 'lostDuration', 'get').mockReturnValue(1);
  const read = vi.spyOn(ServiceHardware.read, 'device');
  read.mockImplementation(async () => ({ deviceId: 41002, type: 'NATIVE_BLUETOOTH' }));
  // An id below 1000 with type 10 counts as provisional, while the read answers with the real id
  // 41002.
  const list = [
    { id: 500, deviceClassIdentifier: 1, deviceTypeIdentifier: 10, connectionType: 'NATIVE_BLUETOOTH' },
  ] as const;
  await NativeBleConnection.handleConnect(list);
  await NativeBleConnection.handleConnect(list);
  // The second list still says 500, which is matched to 41002 through the stored mapping, so
  // nothing is read again.
  expect(read).toHaveBeenCalledOnce();
  expect(sent('onDeviceLoading')).toEqual([]);
  expect(sent('onBluetoothLost')).toEqual([]);

  await NativeBleConnection.handleConnect([]);
  await expect.poll(service.getDevices).toEqual([]);
  await NativeBleConnection.handleConnect(list);
  expect(service.getDevices()).toMatchObject([{ deviceId: 41002 }]);
});

// Last, because the driver keeps the devices of a stopped scan in its list.
test("a stick takes the own adapter's place", async () => {
  await scanWithAdapter();
  expect((await plugStick()).type).toBe('BLUETOOTH');
  // The adapter's record goes exactly once, and the same collar is then listed under the stick.
  expect(sent('onDeviceDisconnect')).toMatchObject([[{ deviceId: 41002, type: 'NATIVE_BLUETOOTH' }]]);
});
