/*
 * Lets a test start the real device drivers inside the trial shell, scan over Bluetooth, list
 * devices and write one parameter. Start-up hands the drivers the function that opens the
 * Bluetooth window.
 */
import type { DeviceTarget } from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { init } from '#desktop/hardwareInterop/host/init';
import { LoggerConfig } from '#desktop/hardwareInterop/host/settings';
import { dataOf } from '#desktop/hardwareInterop/testing/data-of';
import { WindowService } from '#desktop/shell/windows/window.service';

const timeZone = { subsystem: 129, parameter: 6 };

export const driverOperations = {
  startDrivers() {
    // The log is turned on before init so that it covers the start-up too.
    LoggerConfig.enableNativeBleLog(true);
    return init(undefined, undefined, WindowService.loadBleWindow);
  },
  startBluetoothScan: () => DriverCalls.NativeBLE().startScan(),
  listDevices: async () =>
    (await dataOf(DriverCalls.Devices.getConnectedDevices())).map((entry) => entry.deviceContext),
  writeTimeZone: (device: DeviceTarget, byte: number) =>
    dataOf(DriverCalls.Parameter.writeParameter(device, [{ ...timeZone, value: [byte] }])),
};
