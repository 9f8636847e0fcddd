/*
 * Runs the device list against the in-memory mock records, with a stubbed shell whose list arrives
 * synchronously. Requests go through DeviceConnectionService, which hands them to the mock
 * service; the tests then read the refreshed list back. A fake clock stands in for the answer
 * delays, so results are there as soon as the clock has been moved.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { type Observable, of } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ruleWith } from '#web/remote-commands/testing/schedule-fixtures';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { FirmwareUpdateService } from '../firmware/firmware-update.service';
import { DeviceConnectionMockService } from './device-connection-mock.service';
import { DeviceConnectionService } from './device-connection.service';

// The next test awaits a dynamic import in its first toggle, so it should start on real timers.
afterEach(() => vi.useRealTimers());

/** The shell lists one device and offers no request for it. */
async function switchedOn(isAdmin: boolean) {
  const notices: string[] = [];
  const greet = vi.fn();
  // With read set and write missing, this device triggers neither a permission request nor a
  // firmware check, so the empty FirmwareUpdateService is enough.
  const getDevices = () => of([{ deviceId: 1, type: 'USB', read: true }]);
  TestBed.configureTestingModule({
    providers: [
      { provide: RoadService, useValue: { bridge: { connection: { getDevices } } } },
      { provide: DesktopFrontendProviderService, useValue: { isAdmin } },
      { provide: FirmwareUpdateService, useValue: {} },
      { provide: Router, useValue: { navigateByUrl: greet } },
      { provide: SnackbarService, useValue: { success: (text: string) => notices.push(text) } },
    ],
  });
  // Injected before the first toggle, because its constructor subscribes to changed$, and a
  // Subject does not replay what was emitted earlier.
  const devices = TestBed.inject(DeviceConnectionService);
  const toggle = () => TestBed.inject(DeviceConnectionMockService).toggleMockConnection();
  await toggle();
  vi.useFakeTimers();
  const listed = (id: number): DeviceConnection => devices.find(id) ?? expect.unreachable(`${id} is not listed`);
  const usableIds = () => devices.deviceConnections().map(({ deviceId }) => deviceId);
  return { devices, toggle, listed, usableIds, notices, greet };
}

/**
 * The clock moves by exactly the mock's answer time, so the record is written and the list
 * refreshed on return.
 */
function run(request: Observable<unknown>): void {
  request.subscribe();
  vi.advanceTimersByTime(2000);
}

test('writes change one record only, and outlast the switch', async () => {
  const { devices, toggle, listed, usableIds, notices, greet } = await switchedOn(false);
  expect(usableIds()).toEqual([1, 36976, 36978, 39923]);
  // One call, for device 1: mock records are appended to the list but not greeted.
  expect(greet).toHaveBeenCalledOnce();
  const sibling = listed(36978);

  const gps = { scheduleType: 'GPS' as const, userDefined: true, rules: [ruleWith()] };
  run(devices.writeSchedule(listed(36976), gps));
  run(devices.resetSchedule(listed(36976), 'VHF'));
  run(devices.resetParameter(listed(36976)));
  run(devices.resetVirtualFence(listed(36976)));
  await toggle();
  expect(usableIds()).toEqual([1]);
  await toggle();

  const { schedules, parameterDataList, virtualFenceConstructionRules } = listed(36976).device ?? {};
  // The GPS schedule stands first because it replaced an entry at its index; an appended one would
  // follow CAMERA.
  expect(schedules).toMatchObject([gps, { userDefined: false }, { userDefined: false }, { scheduleType: 'CAMERA' }]);
  expect([parameterDataList?.length, virtualFenceConstructionRules]).toEqual([68, []]);
  expect(listed(36978)).toEqual(sibling);
  expect(notices[0]).toBe('Mock Schedule written to device 36976.');
});

test('a Bluetooth record loads after three seconds, and a missing user flag counts as false', async () => {
  const { devices, toggle, listed, usableIds } = await switchedOn(true);
  devices.loadDevice(listed(39743));
  vi.advanceTimersByTime(2999);
  expect(listed(39743)).toMatchObject({ isNotLoaded: true, isLoading: true });
  vi.advanceTimersByTime(1);
  expect(usableIds()).toEqual([1, 36976, 36978, 39923, 39743]);

  const parameterId = '62a0532567a4b86f63c16c85';
  run(devices.writeParameter(listed(39743), [{ parameterId, data: '8', isUserData: false }]));
  const entries = listed(39743).device?.parameterDataList?.filter((entry) => entry.parameterId === parameterId);
  // Two entries mean that '8' went into an existing one. Comparing a missing flag strictly with
  // false would find no match and append a third.
  expect(entries?.map(({ data }) => data)).toEqual(['8', '-40']);

  // Turning the switch forgets finished loads, although written values stay.
  await toggle();
  await toggle();
  expect(listed(39743).isNotLoaded).toBe(true);
});
