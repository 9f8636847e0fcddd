/*
 * Tests the path of a shared configuration, from the merging of several devices through the
 * editors to the writing. The first cases call the merging functions directly with small collars.
 * The later ones connect the collars to a fake shell and look at the rendered editors, the tracked
 * edits or the recorded calls. The helpers build collars that are alike except for the values and
 * schedules a test is about.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { refuse } from '#web/items/testing/item-test-bed';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { click, eventually, render, texts } from '#web/shared/testing/screen';
import { ConfigurationWriterService } from '../../sidebar/configuration/configuration-writer.service';
import { LocalUnsavedChangesService } from '../../sidebar/drafts/local-unsaved-changes.service';
import { connectDevices, connectedCollar, firmware, success } from '../../testing/connected-devices';
import { LocalMultiSidebarLayoutComponent } from '../layout/local-multi-sidebar-layout.component';
import { sharedConfiguration, sharedFormats } from './shared-configuration';

/**
 * skipCount is the only part of the rule that varies, so two schedules of the same type can be
 * made equal or different.
 */
const schedule = (scheduleType: ScheduleType, skipCount = 0): ScheduleDto => ({
  scheduleType,
  userDefined: true,
  rules: [{ startTime: '2000-01-01', endTime: '2050-01-01', periodLength: 86_400, sequences: [], skipCount }],
});

/**
 * Each value counts as set by the user, and its parameter is also made available for local
 * writing. Each schedule is listed as writeable, so nothing drops out for lack of access.
 */
function collar(id: number, values: Record<string, string>, schedules: ScheduleDto[]): DeviceConnection {
  const parameterDataList = Object.entries(values).map(([parameterId, data]): ParameterDataEntry => ({
    parameterId,
    data,
    isUserData: true,
  }));
  return connectedCollar(id, {
    deviceType: {
      id: 'type',
      name: 'Orbeth Alder',
      identifier: 1,
      availableParameters: parameterDataList.map(({ parameterId }) => ({ parameterId, userAccess: 'WRITE_LOCAL' })),
    },
    writeableSchedules: schedules.map(({ scheduleType }) => scheduleType),
    device: { id, parameterDataList, schedules },
  });
}

/**
 * Covers each case of the merging: 'same' and GPS agree, 'other' and VHF exist on both but differ,
 * and 'own' and PROXIMITY exist on the first collar only.
 */
const devices = [
  collar(1, { same: '1', other: '10', own: '5' }, [schedule('GPS'), schedule('VHF'), schedule('PROXIMITY')]),
  collar(2, { same: '1', other: '20' }, [schedule('GPS'), schedule('VHF', 1)]),
];

async function renderEditors(deviceConnections: DeviceConnection[]): Promise<void> {
  // Stored before the layout is rendered, so it is already there when the layout is created.
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  await render(LocalMultiSidebarLayoutComponent, { deviceConnections, editedConnections: deviceConnections });
}

test('the editors start with what all devices have in common, and warn of the rest', () => {
  const shared = sharedConfiguration(devices);
  // The differing parameter keeps its entry but has no data, so the editor can show it without
  // claiming a value. The one that only the first collar has is left out.
  expect(shared.parameterDataList).toEqual([
    { parameterId: 'same', isUserData: true, data: '1' },
    { parameterId: 'other', isUserData: true },
  ]);
  // The values stand in the order of the devices, which the tooltip needs to name the right
  // collar.
  expect([...shared.multiDeviceValuesByParameterId]).toEqual([['other', ['10', '20']]]);
  // VHF stays a shared type although its rules differ (skipCount 0 and 1). It can be edited, but
  // starts without a schedule and with a warning.
  expect(shared.scheduleTypes).toEqual(['GPS', 'VHF']);
  expect(shared.schedules).toEqual([schedule('GPS')]);
  expect([...shared.scheduleWarnings.keys()]).toEqual(['VHF']);
});

test('a value that is in force on all devices is shown, whether the user or the factory has set it', () => {
  const [parameterId, factory, user] = ['same', { isUserData: false }, { isUserData: true }];
  const [set, preset] = [collar(1, { same: '7' }, []), collar(2, { same: '7' }, [])];
  // The first collar now has a factory value of 10 beneath the user's 7, while the second has only
  // a factory value of 7. In force is 7 on both, so it appears as the user's value without a Multi
  // mark. The factory values 10 and 7 differ, and that entry remains without data.
  set.device?.parameterDataList?.push({ parameterId, data: '10', ...factory });
  preset.device!.parameterDataList = [{ parameterId, data: '7', ...factory }];
  expect(sharedConfiguration([set, preset])).toMatchObject({
    parameterDataList: [
      { parameterId, data: '7', ...user },
      { parameterId, ...factory },
    ],
    multiDeviceValuesByParameterId: new Map(),
  });
});

test('a camera format is offered only when it means the same to every camera', () => {
  const [wide, narrow] = [
    { value: 1, label: '1920 x 1080' },
    { value: 2, label: '1280 x 720' },
  ];
  // The number 2 stands for different labels in the two lists and is dropped. The undefined list
  // restricts nothing.
  expect(sharedFormats([undefined, [wide, narrow], [wide, { ...narrow, label: '640 x 480' }]])).toEqual([wide]);
  // Without a single list the result is undefined and not an empty list, which would mean that no
  // format is shared.
  expect(sharedFormats([undefined])).toBeUndefined();
});

test('a shared camera rule shows its format and keeps its high-activity trigger', async () => {
  const camera: ScheduleDto = {
    scheduleType: 'CAMERA',
    userDefined: true,
    cameraScheduleRules: [
      {
        cameraScheduleRuleType: 'VIDEO',
        cameraScheduleRuleMainTrigger: 'HIGH_ACTIVITY',
        mainTriggerValue: 30,
        startTime: '2026-01-01T05:00:00Z',
        endTime: '2027-12-31T23:59:59Z',
        cycleTime: 86_400,
        onTime: 14_400,
        size: 20,
        cameraFormatId: 86,
        videoRecordMode: 1,
      },
    ],
  };
  // Both collars get this firmware, since the trigger is offered only if every device has the
  // feature.
  const firmwareVersion = firmware(1, { availableDeviceFeatures: ['HIGH_ACTIVITY_CAMERA_TRIGGER'] });
  const deviceConnections = [1, 2].map((id) => ({ ...collar(id, {}, [camera]), firmwareVersion }));
  await connectDevices(deviceConnections);
  // Answers the same for any camera, so the format with the number 86 is shared and its label can
  // be shown.
  vi.spyOn(TestBed.inject(DesktopFrontendProviderService), 'videoFormats').mockReturnValue([
    { value: 86, label: 'Full HD' },
  ]);
  await renderEditors(deviceConnections);
  await click('Camera Schedule');
  await eventually(() => expect(texts('rc-camera-rule').join()).toContain('Full HD'));
  // Merely displaying the rule must not alter it, or an untouched schedule would count as an edit.
  expect(TestBed.inject(ScheduleServices).CAMERA.isChanged()).toBe(false);
});

test('a factory reset that one of several devices has refused stays an edit', async () => {
  await connectDevices([]);
  const editors = TestBed.inject(LocalUnsavedChangesService);
  // The position of a value becomes the id of its collar: follow('', '7') describes collar 0 with
  // empty data and collar 1 with 7.
  const follow = (...values: string[]) =>
    editors.follow(sharedConfiguration(values.map((power, id) => collar(id, { power }, []))));
  follow('7', '7');
  // An entry without data stands for the reset to the factory value.
  TestBed.inject(ParameterDataService).record({ parameterId: 'power', isUserData: true });
  // The first collar has carried out the reset and the second still has its 7. The edit must
  // survive this, or the user could not send it again.
  follow('', '7');
  expect([editors.hasEdits(), editors.hasUnsavedChanges()]).toEqual([true, true]);
});

test('a fence that an earlier editor cleared is no change here', async () => {
  await connectDevices(devices);
  const fences = TestBed.inject(VirtualFenceService);
  // Done before the editors exist, as if another one had left its state in the shared fence
  // service.
  fences.onSetEmptyVirtualFence();
  await renderEditors(devices);
  expect(fences.isVirtualFenceChanged()).toBe(false);
});

test('the devices are written one after another, and a refusal holds up nothing', async () => {
  const { shell } = await connectDevices(devices, {
    connection: {
      // Only the first collar refuses, and only its parameters. Its schedule and its fence must
      // still be written.
      writeParameter: ({ deviceId }) => (deviceId === 1 ? refuse('unauthorized') : success),
      writeSchedule: () => success,
      resetVirtualFence: () => success,
    },
  });
  // Connecting the devices has made calls of its own, which would blur the order checked below.
  shell.calls.length = 0;
  await TestBed.inject(ConfigurationWriterService).write(devices, {
    parameters: [{ parameterId: 'same', data: '', isUserData: true }],
    schedules: [schedule('VHF')],
    fenceRules: [],
  });
  // One collar is finished with all three steps before the next begins, and the devices are read
  // again once at the end.
  const forEachDevice = ['connection.writeParameter', 'connection.writeSchedule', 'connection.resetVirtualFence'];
  expect(shell.calls.map(([name]) => name).filter((name) => name.startsWith('connection.'))).toEqual([
    ...forEachDevice,
    ...forEachDevice,
    'connection.getDevices',
  ]);
  // The second call belongs to the second collar. The empty string of the edit reaches the bridge
  // as an entry without data; toEqual does not tell a missing key from an undefined one.
  expect(shell.callsTo('connection', 'writeParameter')[1]).toEqual([
    devices[1],
    [{ parameterId: 'same', isUserData: true }],
  ]);
});
