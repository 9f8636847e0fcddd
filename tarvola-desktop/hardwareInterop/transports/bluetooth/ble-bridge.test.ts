/*
 * Tests the address form and the path to a collar over the computer's own Bluetooth adapter. One
 * test goes through init and DriverCalls; the two after it drive a BleBridge of their own over an
 * in-process window. The simulator moves the collar out of range and switches the adapter, and
 * because such changes are noticed with a delay, the tests poll for the outcome.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { InProcessBleWindow } from '#stand-ins/devices/bluetooth/in-process-window';
import { useSimulatedDevices } from '#stand-ins/testing/use-simulated-devices';
import { DriverCalls } from '../../driver-calls';
import { init } from '../../host/init';
import { dataOf } from '../../testing/data-of';
import { deviceToHex, hexToDevice } from './address';
import { BleBridge } from './ble-bridge';

const { control, desk, getBleWindow } = await useSimulatedDevices();
const collar = { deviceID: 41002, category: [1, 10] as [number, number], commType: 'nBLE' as const };

/**
 * The adapter must be on before the scan, since a scan with it off is rejected. Each call makes a
 * window of its own and closes it when the test ends.
 */
async function scanningBridge(period?: number) {
  await control.setAdapter('on');
  const window = new InProcessBleWindow(desk);
  const bridge = new BleBridge(() => window, period);
  onTestFinished(() => window.close());
  await bridge.startScan();
  return bridge;
}

test.each([
  ['00:0A:00:00:30:39', 12345],
  ['00:32:05:F5:E0:FF', 99_999_999],
  ['00:0A:05:F5:E1:00', undefined],
  ['00:0E:00:00:30:39', undefined],
  ['00:0A:00:30:39', undefined],
])('%s is the device %s', (address, id) => {
  const device = hexToDevice(address);
  expect(device?.deviceID).toBe(id);
  // For a refused address id is undefined, so the expected value on the way back is undefined as
  // well.
  expect(deviceToHex(device ?? {})).toBe(id && address);
});

test('a collar on the own adapter is found among foreign devices, written to and read', async () => {
  await control.setAdapter('on');
  await init(undefined, undefined, getBleWindow);
  const onList = vi.fn();
  DriverCalls.Devices.subscribeDeviceList(onList);
  await DriverCalls.NativeBLE().startScan();
  await expect.poll(() => onList.mock.lastCall).toEqual([[{ deviceContext: collar }]]);
  expect(DriverCalls.NativeBLE().getAvailability()).toBe(true);

  await dataOf(DriverCalls.Parameter.writeParameter(collar, [{ subsystem: 130, parameter: 4, value: [3] }]));
  expect(control.inspect('bluetoothCollar').parameters['130:4']).toBe('3');
  await control.setRange({ device: 'bluetoothCollar', link: 'adapter', inRange: false });
  expect((await DriverCalls.Parameter.readDeviceTelemetry(collar).call()).failed).toBe(true);
  DriverCalls.NativeBLE().stopScan();
});

test('a device that leaves and an adapter that is switched off and on are noticed', async () => {
  const bridge = await scanningBridge(200);
  const turns: boolean[] = [];
  bridge.setOnNativeBleTurned((isOn) => turns.push(isOn));
  await control.setRange({ device: 'bluetoothCollar', link: 'adapter', inRange: false });
  await expect.poll(() => bridge.getDevices()).toEqual([]);
  await control.setAdapter('off');
  await expect.poll(() => turns).toEqual([false]);
  bridge.stopScan();
  await expect(bridge.startScan()).rejects.toContain('powered off');
  await control.setAdapter('on');
  await expect.poll(() => turns).toEqual([false, true]);
});

test('a scan that is stopped completes, and the next one can connect', async () => {
  const bridge = await scanningBridge();
  bridge.stopScan();
  const stopped = bridge.startScan();
  // Stops the scan while its start is still pending; the promise must resolve all the same, or the
  // await below would hang.
  bridge.stopScan();
  await stopped;
  await bridge.startScan();
  // Scanning alone opens no connection. The bridge rejects with plain text and not with an Error,
  // so toBe can compare it.
  await expect(bridge.readData(collar, 1)).rejects.toBe('00:0A:00:00:A0:2A not connected');

  // Not awaited yet, so the next line meets a connection in progress. That refusal must leave the
  // first attempt intact.
  const connecting = bridge.connect(collar);
  await expect(bridge.connect({ ...collar, deviceID: 1 })).rejects.toContain('already connecting to different device');
  expect(await connecting).toBe(true);
  await expect(bridge.readData(collar, 1, 20)).rejects.toBe('timeout');
  await expect(bridge.connect({ ...collar, deviceID: 1 }, 20)).rejects.toBe('timeout');
});
