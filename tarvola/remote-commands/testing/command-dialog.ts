/*
 * Sets up the customer's remote command dialog for tests, with real services over a fake desktop
 * bridge. Five fixed collars differ in what they can do, and the fake works out its answers from
 * their ids. A test calls `setUpCommandDialog`, opens the dialog with the returned `open`, drives
 * it through the small screen helpers, and finds in `cloud.created` what was sent. Replacing
 * `cloud.isValid` or `cloud.takes` makes the fake refuse.
 */
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { MatIconTestingModule } from '@angular/material/icon/testing';
import { expect } from 'vitest';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import type { CollarDto } from '#common/records/items/device';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { kindOfStatus, writeRequestFailure } from '#common/request-failure';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import { DesktopService } from '#web/core/desktop/desktop.service';
import type { RemoteCommandModalData } from '#web/core/desktop/remote-command-modal-data';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { me, refuse, setUpItems } from '#web/items/testing/item-test-bed';
import { control, eventually, openDialog, press, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { AppRemoteCommandProviderService } from '../command/app-remote-command-provider.service';
import { AppScheduleTemplatesProviderService } from '../command/app-schedule-templates-provider.service';
import { RemoteCommandProviderService } from '../command/remote-command-provider';
import { ScheduleTemplatesProviderService } from '../command/schedule-templates-provider';
import { CustomerRemoteCommandModalComponent } from '../dialog/customer-modal/customer-remote-command-modal.component';

export const [iridium, gsm, plain, globalstar, foreign] = [1, 2, 3, 4, 5];

function collar(id: number, more: Partial<CollarDto> = {}): CollarDto {
  const shares = [{ email: me, role: 'OWNER' } as const];
  // `more` is spread last, so it overrides the defaults: `foreign` becomes a READER and `plain`
  // gets firmware 'old'.
  return { id, role: 'OWNER', shares, comType: 'IRIDIUM', firmwareVersionId: 'new', deviceTypeId: 'alder', ...more };
}

export const collars = [
  collar(iridium, {
    internalDropOffId: 11,
    externalDropOffId: 12,
    internalDropOffRadioFiringParameterData: '1',
    externalDropOffRadioFiringParameterData: 'ON',
  }),
  collar(gsm, { comType: 'GSM', internalDropOffId: 21, internalDropOffRadioFiringParameterData: '0' }),
  // Old firmware, and nothing on offer but the beacon schedule.
  collar(plain, { firmwareVersionId: 'old' }),
  collar(globalstar, { comType: 'GLOBALSTAR' }),
  collar(foreign, { role: 'READER' }),
];

/**
 * Its category and subsystem ids are those of the entries that `setUpCommandDialog` puts into the
 * device data, 'general' and 'system'.
 */
const parameter: ParameterDto = {
  id: 'delay',
  identifier: 1,
  name: 'Delay',
  subsystemId: 'system',
  categoryId: 'general',
  value: 'UNSIGNED_INT',
  length: 1,
  validValueRange: { min: 1, max: 20 },
  write: true,
  isAvailableAsUserParameter: true,
};
/**
 * The value is text, and as a number lies within the parameter's valid range of 1 to 20.
 */
export const delay = { parameterId: parameter.id, data: '5', isUserData: true };

export function permanentSchedule(scheduleType: 'GPS' | 'VHF'): ScheduleDto {
  // One sequence fills the whole period, from 0 to 1440. For VHF the spread gets false, which adds
  // nothing, so `fixRate` is absent.
  const sequences = [{ offset: 0, duration: 1440, ...(scheduleType === 'GPS' && { fixRate: 7200 }) }];
  const rule = { startTime: '2000-01-01T00:00:00Z', endTime: '2050-01-01T00:00:00Z', periodLength: 1440, sequences };
  return { scheduleType, userDefined: true, rules: [rule] };
}

/**
 * Reads the attribute at the moment of the call, which is why `untilEnabled` wraps it in a
 * callback.
 */
export const isEnabled = (button: string) => !control(button).hasAttribute('disabled');
export const untilEnabled = (button: string) => eventually(() => expect(isEnabled(button)).toBe(true));
export const untilShown = (text: string) => eventually(() => expect(document.body.textContent).toContain(text));
export const openDialogCount = () => TestBed.inject(MatDialog).openDialogs.length;

/**
 * The text has to be in the field before Enter is pressed, hence the two awaits in turn.
 */
export async function addCollars(text: string): Promise<void> {
  await type('input[placeholder="Add collar"]', text);
  await press('Enter');
}

/**
 * The kind is derived from the status, so a test chooses only the status and the message.
 */
export const cloudFailure = (status: number, message: string) =>
  writeRequestFailure({ method: 'POST', path: '/web/commands', kind: kindOfStatus(status), status, message });

/** The real dialog and services over a fake desktop shell, whose cloud refuses what `cloud` says. */
export function setUpCommandDialog() {
  // The handlers below look up `isValid` and `takes` on this object at each call, so a test may
  // replace them after the set-up.
  const cloud = {
    created: new Array<CustomerNewRemoteCommandDto>(),
    isValid: (_command: CustomerNewRemoteCommandDto) => true,
    takes: (_command: CustomerNewRemoteCommandDto) => true,
  };
  // Leaves out the plain collar: [1, 3] gives [1]. That collar is thereby offered neither the GPS,
  // fence and sensor schedules nor the parameter, while VHF goes to all ids asked for.
  const capable = (ids: number[]) => ids.filter((id) => id !== plain);
  const shell = fakeDesktopBridge({
    parameter: {
      // Answers with the 'new' version whatever ids are asked for, so firmware 'old' has no record
      // here and no features.
      getFirmwareVersionsByIds: () => [
        {
          id: 'new',
          version: { major: 2, minor: 0, release: 0 },
          availableDeviceFeatures: ['SHORT_HEADER_MESSAGE_FORMAT', 'HIGH_ACTIVITY_CAMERA_TRIGGER'],
        },
      ],
    },
    command: {
      getScheduleTemplates: () => [],
      getRemote: (ids) => ({ DROP_OFF_RELEASE: ids, DROP_OFF_RELEASE_LONG: ids }),
      getRemoteSchedules: (ids) => ({
        GPS: capable(ids),
        VIRTUAL_FENCE: capable(ids),
        EXTERNAL_SENSOR_RECEIVER: capable(ids),
        VHF: ids,
      }),
      getRemoteParameter: (ids) => [
        { parameterId: parameter.id, userAccess: 'WRITE_REMOTE', availableForDevices: capable(ids) },
      ],
      // A valid command is answered with undefined, an invalid one with a refusal of status 400.
      validateRemoteCommand: (command) =>
        cloud.isValid(command) ? undefined : refuse(cloudFailure(400, 'Out of range')),
      // `push` returns the new length, which serves as the id: the first command taken gets 1, the
      // second 2. A refused command is not recorded.
      addRemoteCommand: (command) =>
        cloud.takes(command)
          ? { ...command, idCommand: cloud.created.push(command), commandState: 'CREATED' }
          : refuse('Unavailable'),
    },
  });
  // Has to run before the first `TestBed.inject`, because the test module cannot be configured
  // once its injector exists. `useExisting` makes the provider token and the app service one and
  // the same instance.
  TestBed.configureTestingModule({
    imports: [MatIconTestingModule],
    providers: [
      { provide: RemoteCommandProviderService, useExisting: AppRemoteCommandProviderService },
      { provide: ScheduleTemplatesProviderService, useExisting: AppScheduleTemplatesProviderService },
      { provide: LoggedInUserService, useValue: { username: () => '' } },
    ],
  });
  const { cache, notices } = setUpItems({ collar: collars });
  TestBed.inject(DesktopService).isOnline.set(true);
  TestBed.inject(DeviceDataService).parameters.set([parameter]);
  TestBed.inject(DeviceDataService).parameterCategories.set([{ id: 'general', name: 'General' }]);
  TestBed.inject(DeviceDataService).parameterSubsystems.set([{ id: 'system', identifier: 1, name: 'System' }]);
  // `data` is spread after the default, so a caller can still ask for a read-only dialog.
  const open = (data: RemoteCommandModalData) =>
    openDialog(CustomerRemoteCommandModalComponent, { readonly: false, ...data });
  return { cloud, shell, cache, notices, open };
}
