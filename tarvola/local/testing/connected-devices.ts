/*
 * Builds connected devices for tests and starts the application's device connections over a fake
 * desktop bridge. The fake `getDevices` and the helpers returned by `connectDevices` share the
 * variable `listed`: a helper changes it first, then has the application notice, and waits until
 * things have settled.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import { TestBed } from '@angular/core/testing';
import { settle } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { fakeDesktopBridge, type FakeHandlers } from '#web/testing/fake-bridges';
import { DeviceConnectionService } from '../page/device-connection.service';

export const success = { success: true };

/**
 * Only the release varies, so `firmware(2)` is version 3.1.2 with the ID "firmware-2".
 */
export function firmware(release: number, fields: Partial<FirmwareVersionDto> = {}): FirmwareVersionDto {
  return { id: `firmware-${release}`, version: { major: 3, minor: 1, release }, ...fields };
}

/** A collar on a cable, with all rights. */
export function connectedCollar(deviceId: number, fields: Partial<DeviceConnection> = {}): DeviceConnection {
  // The given fields come last and replace whole values, so a `device` passed in has to bring its
  // own ID.
  return {
    deviceId,
    type: 'USB',
    deviceItem: 'collar',
    deviceClass: { identifier: 1, name: 'Collar' },
    read: true,
    write: true,
    upload: true,
    firmwareVersion: firmware(1),
    device: { id: deviceId },
    ...fields,
  };
}

/** A started application over a fake shell that lists these devices. */
export async function connectDevices(devices: DeviceConnection[], handlers: FakeHandlers = {}) {
  let listed = devices;
  const shell = fakeDesktopBridge({
    app: { getMissingDrivers: () => [] },
    connection: {
      // Reads the list at each call and hands out a copy, so nothing the application does to it
      // reaches the test's own objects.
      getDevices: () => structuredClone(listed),
      getActiveDownloads: () => [],
      stopNativeBleScan: () => success,
    },
  });
  // Has to precede the first refresh, so that the test's handlers are in place for the requests it
  // sets off.
  shell.serve(handlers);
  TestBed.configureTestingModule({ providers: frameProviders() });
  const connections = TestBed.inject(DeviceConnectionService);
  connections.subscribe();
  connections.refreshDevices();
  await settle();

  /** Changes what the shell lists, and lets the application hear of it. */
  async function relist(next: DeviceConnection[]): Promise<void> {
    listed = next;
    connections.refreshDevices();
    await settle();
  }

  async function disconnect(connection: DeviceConnection): Promise<void> {
    // Taken off the list before the event, or a refresh caused by the event would find the device
    // again.
    listed = listed.filter(({ deviceId }) => deviceId !== connection.deviceId);
    shell.emit('connection', 'onDeviceDisconnect', connection);
    await settle();
  }

  return { shell, connections, relist, disconnect };
}
