/*
 * Checks how the start copes with a missing driver module and a missing FTDI library. The order of
 * the tests matters: the first needs the untouched defaults of Assembly, and the second links the
 * module for the whole process.
 */
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { replacePackage } from '#stand-ins/devices/hardware/install';
import { useSimulatedDevices } from '#stand-ins/testing/use-simulated-devices';
import { DriverCalls } from '../driver-calls';
import { dataOf } from '../testing/data-of';
import { Assembly } from './assembly';
import { init, rebindInteropHooks } from './init';

const { control, getBleWindow } = await useSimulatedDevices();

test('without the module the start fails and no call can be made', async () => {
  vi.stubEnv('TARVOLA_DRIVER_MODULE', join(import.meta.dirname, 'missing'));
  await expect(init(undefined, undefined, getBleWindow)).rejects.toThrow('loader.js');
  vi.unstubAllEnvs();
  // Resolves even now, since the default for RestartHardwareDrivers does nothing.
  await rebindInteropHooks();
  expect(() => DriverCalls.Devices.getConnectedDevices()).toThrow('not loaded');
});

test('without the FTDI library there is a warning, and USB devices still work', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  replacePackage('ftdi-d2xx', () => {
    throw new Error('no such library');
  });
  // Passes no window source, but the BleHandle made by the failed start above is kept and still
  // has one.
  await init();
  expect(warn).toHaveBeenCalledWith(expect.stringMatching(/FTDI.*Driver might be missing\.$/), 'no such library');
  control.plug('radioStick');
  control.plug('terminal');
  // The plugged radio stick is absent from the list, because it is reached through the library
  // that failed to load.
  const [terminal, ...others] = await dataOf(DriverCalls.Devices.getConnectedHardware());
  expect([terminal.serialNumber, others]).toEqual(['901', []]);

  const { OpenDevice, ReceiveData, ConnectBleDevice } = Assembly.Imports;
  await expect(OpenDevice({ ...terminal, commType: 'UHF' })).rejects.toThrow(
    'openDevice is not available for this commType: UHF',
  );
  await expect(ReceiveData({ ...terminal, serialNumber: '1' }, 1, 10)).rejects.toThrow('not open');
  expect(await ConnectBleDevice(41002)).toBeNull();
});
