/*
 * Drives the shell's calls directly, without a page, to show that a write takes effect over USB
 * and over Bluetooth alike. The drivers and the scan must be started before both collars can be
 * listed.
 */
import { test } from '../shell/trial/fixtures';
import { expect } from '../support/fixtures';

test.use({ plugged: ['collar'] });

test('the shell writes to a collar on the cable and to one on the own adapter', async ({
  trial: { call },
  devices,
}) => {
  await call('startDrivers');
  await devices.steer('setAdapter', 'on');
  await call('startBluetoothScan');
  await expect
    .poll(() => call('listDevices'))
    .toMatchObject([
      { deviceID: 41001, commType: 'USB' },
      { deviceID: 41002, commType: 'nBLE' },
    ]);

  for (const device of await call('listDevices')) await call('writeTimeZone', device, 120);
  for (const name of ['collar', 'bluetoothCollar'] as const) {
    // The 120 written above is held as '-8', which is 120 divided by -15.
    expect((await devices.steer('inspect', name)).parameters['129:6']).toBe('-8');
  }

  await devices.steer('setAdapter', 'off');
  await expect.poll(() => call('listDevices')).toHaveLength(1);
});
