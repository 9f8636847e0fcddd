/*
 * Keeps a switch for a set of in-memory device records and answers load, reload and write requests
 * on them after a fixed delay. The records come from a module that is imported on the first
 * toggle; until then the set is empty. Writes share one helper, which alters the record in place
 * and then fires changed$, upon which the device list is read again. A load merely remembers the
 * device id, and that makes the set offer the loaded record in place of the unloaded one.
 */
import { inject, Injectable, signal } from '@angular/core';
import { map, type Observable, Subject, timer } from 'rxjs';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { CollarDto } from '#common/records/items/device';
import type { SuccessResult } from '#common/records/result';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import type * as MockModule from '#web/mock/mock-connections';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';

/**
 * The tests move a fake clock by exactly these two delays, so a change here has to be made there
 * too.
 */
const loadMilliseconds = 3000;
const answerMilliseconds = 2000;

/** For development: devices that exist only in memory, and that answer the same requests as the shell's. */
@Injectable({ providedIn: 'root' })
export class DeviceConnectionMockService {
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly snackbar = inject(SnackbarService);
  private readonly changes = new Subject<void>();
  private readonly loadedDeviceIds = new Set<number>();
  /**
   * The type-only import is erased, so the module's code is fetched by the dynamic import alone.
   */
  private records?: typeof MockModule;

  readonly showMockConnections = signal(false);
  /** The switch was turned, or a record was written to. */
  readonly changed$ = this.changes.asObservable();

  /**
   * Hands out the live records, which later writes alter, so a caller that needs a stable or new
   * object must clone them.
   */
  mockConnections(): DeviceConnection[] {
    return this.showMockConnections() ? this.offeredSet() : [];
  }

  async toggleMockConnection(): Promise<void> {
    // Awaited before the switch turns, so that the records are there when listeners ask for them.
    // If the import fails, the switch stays as it was.
    this.records ??= await import('#web/mock/mock-connections');
    this.showMockConnections.update((isOn) => !isOn);
    // Cleared before the notification, since listeners run inside next() and would otherwise still
    // list the devices as loaded.
    this.loadedDeviceIds.clear();
    this.changes.next();
  }

  /**
   * The id is added when the timer fires, and changed$ stays silent, so the caller has to refresh
   * the list afterwards.
   */
  loadDevice({ deviceId }: DeviceConnection): Observable<unknown> {
    return timer(loadMilliseconds).pipe(map(() => this.loadedDeviceIds.add(deviceId)));
  }

  reloadDevice({ deviceId }: DeviceConnection): Observable<unknown> {
    return timer(answerMilliseconds).pipe(map(() => this.snackbar.success(`Mock Device ${deviceId} reloaded.`)));
  }

  writeParameter(connection: DeviceConnection, values: ParameterDataEntry[]): Observable<SuccessResult> {
    return this.write(connection, 'Parameter written to', ({ parameterDataList = [] }) => {
      // Without the clone, setting held.data would alter the stored entry itself, and any other
      // record that shares the list.
      const entries = structuredClone(parameterDataList);
      for (const { parameterId, data, isUserData } of values) {
        // One parameter may be held twice, as user data and not. The negations make a missing flag
        // equal to false: !undefined === !false.
        const held = entries.find((entry) => entry.parameterId === parameterId && !entry.isUserData === !isUserData);
        if (held) held.data = data;
        else entries.push({ parameterId, data, isUserData });
      }
      return { parameterDataList: entries };
    });
  }

  resetParameter(connection: DeviceConnection): Observable<SuccessResult> {
    return this.write(connection, 'Parameters reset on', ({ parameterDataList }) => ({
      parameterDataList: parameterDataList?.filter(({ isUserData }) => !isUserData),
    }));
  }

  writeSchedule(connection: DeviceConnection, schedule: ScheduleDto): Observable<SuccessResult> {
    const isReplaced = ({ scheduleType, userDefined }: ScheduleDto) =>
      scheduleType === schedule.scheduleType && !userDefined === !schedule.userDefined;
    // The check with some() matters: findIndex would give -1 for a new schedule, and with(-1)
    // would overwrite the last one. A replaced schedule keeps its position.
    return this.write(connection, 'Schedule written to', ({ schedules = [] }) => ({
      schedules: schedules.some(isReplaced)
        ? schedules.with(schedules.findIndex(isReplaced), schedule)
        : [...schedules, schedule],
    }));
  }

  resetSchedule(connection: DeviceConnection, type: ScheduleType): Observable<SuccessResult> {
    // Resetting VHF drops a user-defined VHF schedule, but keeps a VHF one that is not
    // user-defined and a user-defined GPS one.
    return this.write(connection, 'Schedule reset on', ({ schedules }) => ({
      schedules: schedules?.filter(({ scheduleType, userDefined }) => scheduleType !== type || !userDefined),
    }));
  }

  writeVirtualFence(connection: DeviceConnection, rules: VirtualFenceConstructionRuleDto[]): Observable<SuccessResult> {
    return this.write(connection, 'Virtual Fence written to', () => ({ virtualFenceConstructionRules: rules }));
  }

  resetVirtualFence(connection: DeviceConnection): Observable<SuccessResult> {
    return this.write(connection, 'Virtual Fence reset on', () => ({ virtualFenceConstructionRules: [] }));
  }

  deleteData(connection: DeviceConnection): Observable<SuccessResult> {
    return this.write(connection, 'Data deleted from', () => ({}));
  }

  /** The pages hold copies, so the record itself is looked up. It is written even if the switch is off by then. */
  private write(
    { deviceId }: DeviceConnection,
    deed: string,
    change: (device: CollarDto) => Partial<CollarDto>,
  ): Observable<SuccessResult> {
    // Looked up when the request is made, not when the answer is due, so a toggle in between
    // cannot change which record is written. An unknown id writes nothing and still reports
    // success.
    const device = this.offeredSet().find((record) => record.deviceId === deviceId)?.device;
    return timer(answerMilliseconds).pipe(
      map(() => {
        // The change is worked out at answer time, so overlapping writes build on each other. The
        // clone keeps the record apart from the caller's schedule or rules.
        if (device) Object.assign(device, structuredClone(change(device)));
        this.snackbar.success(`Mock ${deed} device ${deviceId}.`);
        this.changes.next();
        return { success: true };
      }),
    );
  }

  private offeredSet(): DeviceConnection[] {
    const { records } = this;
    if (!records) return [];
    if (!this.provider.isAdmin) {
      return [records.mockConnection36976, records.mockConnection36978, records.mockConnection39923];
    }
    // Swaps in the loaded record once the id is remembered, at the same place in the list.
    const variant = (heard: DeviceConnection, loaded: DeviceConnection) =>
      this.loadedDeviceIds.has(heard.deviceId) ? loaded : heard;
    return [
      records.mockAdminConnection36976,
      records.mockAdminConnection36978,
      records.mockAdminConnection39923,
      variant(records.mockNativeBleConnection39743NotLoaded, records.mockNativeBleConnection39743),
      variant(records.mockNativeBleConnection39744NotLoaded, records.mockNativeBleConnection39744),
    ];
  }
}
