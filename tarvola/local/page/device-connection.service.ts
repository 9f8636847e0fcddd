import { computed, DestroyRef, inject, Injectable, signal, type WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { catchError, delay, finalize, merge, noop, type Observable, of } from 'rxjs';
import type { EventArguments, EventName } from '#common/channel/api';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { SuccessResult } from '#common/records/result';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import type { Bridge } from '#web/core/bridge/bridge.types';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { DialogWrapperComponent } from '#web/shared/dialog/dialog-wrapper.component';
import { isFirmwareOfferDeclined } from '../firmware/firmware-opt-out';
import { FirmwareUpdateService } from '../firmware/firmware-update.service';
import { unaskedMove } from '../sidebar/drafts/unsaved-changes-question';
import { isBluetooth, isConfigurationDevice, isSameDevice, isUsable } from './connection-facts';
import { DeviceConnectionMockService } from './device-connection-mock.service';
import { extractDialogDeviceIds } from './dialog-device-ids';

const localAddress = '/local';
/** Pages that go on looking for devices after the last one has left. */
const scanningAddresses = [localAddress, 'rma/intake'];
const remoteStickStartUpTime = 2000;

/** Knows which devices and sticks are connected right now, greets those that arrive and tidies up after those that leave. */
@Injectable({ providedIn: 'root' })
export class DeviceConnectionService {
  private readonly road = inject(RoadService);
  private readonly router = inject(Router);
  private readonly dialogs = inject(MatDialog);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly firmwareUpdate = inject(FirmwareUpdateService);
  private readonly mockDevices = inject(DeviceConnectionMockService);

  readonly allConnections = signal<DeviceConnection[]>([]);
  /** The devices that can be worked with. One that is reached over several links counts once, over the first. */
  readonly deviceConnections = computed(() => {
    const usable = this.allConnections().filter(isUsable);
    return usable.filter((one, index) => usable.findIndex((other) => isSameDevice(other, one)) === index);
  });

  /** Devices with a load or reload that was started here and has not ended, in start order. */
  readonly reloadingDeviceIds = signal<readonly number[]>([]);
  readonly reloadingDeviceId = computed(() => this.reloadingDeviceIds().at(-1));
  readonly reloadingBleCount = computed(() => this.countBle(this.reloadingDeviceIds()));
  /** Devices whose data is being deleted. */
  readonly deletingDeviceIds = signal<readonly number[]>([]);
  /** Devices whose configuration is being changed, from the first request to the last. */
  readonly writingDeviceIds = signal<readonly number[]>([]);
  private readonly changingDeviceIds = computed(() => [...this.deletingDeviceIds(), ...this.writingDeviceIds()]);
  /** Devices whose links are taken, each of which carries one request at a time. Downloads have a queue of their own. */
  readonly busyDeviceIds = computed(() => [...this.reloadingDeviceIds(), ...this.changingDeviceIds()]);
  readonly busyBleCount = computed(() => this.countBle(this.busyDeviceIds()));
  /** How many loads, reloads and downloads may run through a Bluetooth stick at a time. */
  readonly maxParallelBle = signal(1).asReadonly();

  readonly bluetoothStickCount = signal(0);
  readonly isBluetoothConnected = computed(() => this.bluetoothStickCount() > 0);
  readonly isRFConnected = signal(false);
  readonly isNativeBleAvailable = signal(false);
  readonly isNativeBleOn = signal(false);

  /** Clear it to have the devices of the next list greeted as if they had just been connected. */
  didHandleInitialRefreshConnections = false;
  private didInitialPermissionRequest = false;

  /** A phone shell need not offer every channel, and a browser offers none. */
  private get channels(): Partial<Bridge['connection']> {
    return this.road.bridge?.connection ?? {};
  }

  constructor() {
    // The shell gives up what is under way when the application ends.
    const loss = 'A device is still being changed, and would get only a part of the changes.';
    askBeforeEnding(loss, () => this.changingDeviceIds().length > 0);
    this.follow(this.mockDevices.changed$, () => this.refreshDevices());
  }

  load(): void {
    this.refreshDevices();
    this.refreshSticks();
    this.loadNativeBleState();
  }

  subscribe(): void {
    this.follow(merge(this.on('onBluetoothStickDisconnect'), this.on('onRFStickDisconnect')), () =>
      this.refreshSticks(),
    );
    for (const event of [
      'onDeviceConnect',
      'onDeviceReload',
      'onBluetoothLost',
      'onBluetoothFound',
      'onDeviceLoading',
    ] as const) {
      this.follow(this.on(event), () => this.refreshDevices());
    }
    if (!this.provider.isMac) {
      this.follow(this.on('onNativeBleAvailabilityChange'), ([isAvailable]) =>
        this.isNativeBleAvailable.set(isAvailable),
      );
      this.follow(this.on('onNativeBleTurned'), ([isOn]) => this.isNativeBleOn.set(isOn));
    }
    this.follow(this.on('onBluetoothStickConnect'), () => {
      this.stopNativeBleScan();
      // The devices that were in the stick's reach from the start come without a notification of their own.
      this.refreshDevices();
    });
    this.follow(merge(this.on('onBluetoothStickConnect'), this.on('onRFStickConnect')), () => {
      this.routeToLocal();
      this.refreshSticks();
    });
    this.follow(this.on('onRFStickConnect').pipe(delay(remoteStickStartUpTime)), () => this.connectRfDevice());
    this.follow(this.on('onDeviceDisconnect'), ([connection]) => {
      this.refreshDevices();
      this.handleDeviceDisconnect(connection);
    });
  }

  /** The callback also runs when the shell could not answer, so that nobody waits for ever. */
  refreshDevices(afterRefresh?: () => void): void {
    this.follow(this.channels.getDevices?.().pipe(catchError(() => of(undefined))), (connections) => {
      if (connections) this.takeList(connections);
      afterRefresh?.();
    });
  }

  refreshDevicesAndCollars(): void {
    this.refreshDevices();
    this.provider.refreshCollars();
  }

  /** Call it once a download or an import has ended. */
  refreshAfterNewEvents(): void {
    this.refreshDevices();
    this.provider.showNewEvents();
  }

  refreshSticks(): void {
    this.follow(this.channels.getBluetoothSticks?.(), (count) => this.bluetoothStickCount.set(count));
    this.follow(this.channels.getRFSticks?.(), (count) => this.isRFConnected.set(count > 0));
  }

  startNativeBleScan(): void {
    this.follow(this.channels.startNativeBleScan?.());
  }

  stopNativeBleScan(): void {
    this.follow(this.channels.stopNativeBleScan?.());
  }

  /** The shell guides the user through connecting one device over the remote stick. */
  connectRfDevice(): void {
    this.follow(this.channels.connectRfDevice?.());
  }

  writeParameter(connection: DeviceConnection, values: ParameterDataEntry[]): Observable<SuccessResult> {
    return this.requestsFor(connection).writeParameter(connection, values);
  }

  resetParameter(connection: DeviceConnection): Observable<SuccessResult> {
    const request = this.requestsFor(connection).resetParameter(connection);
    return request.pipe(finalize(occupy(this.writingDeviceIds, [connection.deviceId])));
  }

  writeSchedule(connection: DeviceConnection, schedule: ScheduleDto): Observable<SuccessResult> {
    return this.requestsFor(connection).writeSchedule(connection, schedule);
  }

  resetSchedule(connection: DeviceConnection, scheduleType: ScheduleType): Observable<SuccessResult> {
    return this.requestsFor(connection).resetSchedule(connection, scheduleType);
  }

  writeVirtualFence(connection: DeviceConnection, rules: VirtualFenceConstructionRuleDto[]): Observable<SuccessResult> {
    return this.requestsFor(connection).writeVirtualFence(connection, rules);
  }

  resetVirtualFence(connection: DeviceConnection): Observable<SuccessResult> {
    return this.requestsFor(connection).resetVirtualFence(connection);
  }

  deleteData(connection: DeviceConnection): Observable<SuccessResult> {
    const request = this.requestsFor(connection).deleteData(connection);
    return request.pipe(finalize(occupy(this.deletingDeviceIds, [connection.deviceId])));
  }

  /** Reads a device that has only been heard so far. The callback gets what is listed afterwards, whatever the outcome. */
  loadDevice(connection: DeviceConnection, afterLoad?: (listed: DeviceConnection | undefined) => void): void {
    const { deviceId } = connection;
    const endLoading = occupy(this.reloadingDeviceIds, [deviceId]);
    this.allConnections.update((connections) => this.withLoadsMarked(connections));
    this.whenEnded(this.requestsFor(connection).loadDevice(connection), () =>
      this.refreshDevices(() => {
        endLoading();
        // A device that failed to load would otherwise keep our own mark, and could not be tried again.
        this.allConnections.update((connections) =>
          connections.map((other) =>
            other.deviceId === deviceId && other.isNotLoaded ? { ...other, isLoading: false } : other,
          ),
        );
        afterLoad?.(this.find(deviceId));
      }),
    );
  }

  reload(connection: DeviceConnection): void {
    const endReloading = occupy(this.reloadingDeviceIds, [connection.deviceId]);
    this.whenEnded(this.requestsFor(connection).reloadDevice(connection), () => {
      this.refreshDevices();
      endReloading();
    });
  }

  find(deviceId: number | undefined): DeviceConnection | undefined {
    const isMeant = (connection: DeviceConnection) => connection.deviceId === deviceId;
    return this.deviceConnections().find(isMeant) ?? this.allConnections().find(isMeant);
  }

  /** Asks for access to the devices that the user may not read, unless one of them has done so on arrival. */
  initialPermissionRequest(): void {
    if (!this.didInitialPermissionRequest) this.requestPermission(this.deviceConnections().filter(needsPermission));
  }

  private on<Event extends EventName<'connection'>>(event: Event): Observable<EventArguments<'connection', Event>> {
    return this.road.on('connection', event);
  }

  private requestsFor({ mock }: DeviceConnection) {
    return mock ? this.mockDevices : this.road.shell.connection;
  }

  private loadNativeBleState(): void {
    if (this.provider.isMac) return;
    this.follow(this.channels.isNativeBleAvailable?.(), (isAvailable) => this.isNativeBleAvailable.set(isAvailable));
    this.follow(this.channels.isNativeBleOn?.(), (isOn) => this.isNativeBleOn.set(isOn));
  }

  private takeList(connections: DeviceConnection[]): void {
    const known = this.didHandleInitialRefreshConnections ? [...this.allConnections()] : [];
    this.didHandleInitialRefreshConnections = true;
    // The mock records change in place, and the views notice only a new object.
    const mocks = structuredClone(this.mockDevices.mockConnections());
    this.allConnections.set(this.withLoadsMarked([...connections, ...mocks]));
    for (const connection of connections) {
      if (hasArrived(connection, known)) this.handleDeviceConnect(connection);
      known.push(connection);
    }
  }

  private withLoadsMarked(connections: DeviceConnection[]): DeviceConnection[] {
    return connections.map((connection) =>
      connection.isNotLoaded && this.reloadingDeviceIds().includes(connection.deviceId)
        ? { ...connection, isLoading: true }
        : connection,
    );
  }

  private countBle(deviceIds: readonly number[]): number {
    return this.allConnections().filter((one) => isBluetooth(one) && deviceIds.includes(one.deviceId)).length;
  }

  private handleDeviceConnect(connection: DeviceConnection): void {
    this.routeToLocal();
    if (needsPermission(connection)) this.requestPermission([connection]);
    if (connection.write) this.checkFirmwareUpdate(connection);
  }

  private handleDeviceDisconnect({ deviceId, type }: DeviceConnection): void {
    // The next link may go too before the fresh list is here.
    this.allConnections.update((all) => all.filter((other) => other.deviceId !== deviceId || other.type !== type));
    const isScanNeeded =
      scanningAddresses.some((address) => this.router.url.includes(address)) ||
      this.allConnections().some((other) => other.type === 'NATIVE_BLUETOOTH');
    if (!isScanNeeded) this.stopNativeBleScan();
    // A device on two links has not left with the first of them.
    if (this.deviceConnections().some((other) => other.deviceId === deviceId)) return;
    this.closeActiveDialogs(deviceId);
  }

  private routeToLocal(): void {
    if (this.router.url !== localAddress) void this.router.navigateByUrl(localAddress, { info: unaskedMove });
  }

  private requestPermission(connections: DeviceConnection[]): void {
    this.didInitialPermissionRequest = true;
    const idsByTarget = new Map<ItemTarget, number[]>();
    for (const { deviceItem, deviceId } of connections) {
      if (deviceItem) idsByTarget.set(deviceItem, [...(idsByTarget.get(deviceItem) ?? []), deviceId]);
    }
    if (idsByTarget.size === 0) return;
    this.provider.openRequestDevicePermissionModal([...idsByTarget].map(([target, ids]) => ({ target, ids })));
  }

  private checkFirmwareUpdate(connection: DeviceConnection): void {
    if (this.firmwareUpdate.isNewUpdateAvailable(connection) && !isFirmwareOfferDeclined()) {
      this.firmwareUpdate.updateFirmware(connection);
    }
  }

  private closeActiveDialogs(deviceId: number): void {
    // One about several devices stays for those that are left.
    const belongsToDevice = (content: unknown) => {
      const ids =
        content instanceof DialogWrapperComponent ? extractDialogDeviceIds(content.frameData.originalData) : [];
      return ids.includes(deviceId) && !ids.some((id) => this.find(id));
    };
    const dialogs = this.dialogs.openDialogs.filter(({ componentInstance }) => belongsToDevice(componentInstance));
    for (const dialog of dialogs) dialog.close();
  }

  private whenEnded(request: Observable<unknown>, next: () => void): void {
    this.follow(request.pipe(catchError(() => of(undefined))), next);
  }

  /** Failures are dropped: the bridge has shown their notices. */
  private follow<Value>(source: Observable<Value> | undefined, next: (value: Value) => void = noop): void {
    source?.pipe(takeUntilDestroyed(this.destroyRef)).subscribe({ next, error: noop });
  }
}

/** Lists the devices among the busy ones, and answers how to free them again. */
export function occupy(busyIds: WritableSignal<readonly number[]>, deviceIds: readonly number[]): () => void {
  busyIds.update((ids) => [...ids, ...deviceIds]);
  return () => busyIds.update((ids) => ids.filter((id) => !deviceIds.includes(id)));
}

/** What is still being read carries no rights yet. A device that can be worked with is no news over another link. */
function hasArrived(connection: DeviceConnection, known: readonly DeviceConnection[]): boolean {
  const isBeingRead = ({ isLoading, isNotLoaded }: DeviceConnection) => isLoading && !isNotLoaded;
  const isListed = (other: DeviceConnection) => other.type === connection.type && !isBeingRead(other);
  return (
    !isBeingRead(connection) &&
    !known.some((other) => isSameDevice(other, connection) && (isUsable(other) || isListed(other)))
  );
}

function needsPermission(connection: DeviceConnection): boolean {
  return !connection.read && !connection.isUnsupported && !isConfigurationDevice(connection);
}
