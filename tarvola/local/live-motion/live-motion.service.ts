import { DestroyRef, inject, Injectable, signal, type WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, type Observable, of } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MotionDataType } from '#common/records/enumerations/motion';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';

type Timer = ReturnType<typeof setTimeout>;

const liveDataSize = 200;
const inactivityLimit = 5500;
/** A collar stays busy after a cancel. On macOS the end of the monitor call tells us when it is free. */
const cooldown = { mac: 25_000, elsewhere: 5000 };

/** The application's one live monitor of a collar's motion sensors. */
@Injectable({ providedIn: 'root' })
export class LiveMotionService {
  private readonly road = inject(RoadService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly destroyRef = inject(DestroyRef);

  readonly dataType = signal<MotionDataType>('ACC');
  readonly isLive = signal(false);
  /** The newest samples. */
  readonly liveData = signal<readonly LiveMotionSample[]>([]);
  /** The whole of the last run, once it has been stopped. */
  readonly fullData = signal<readonly LiveMotionSample[] | undefined>(undefined);
  /** The smallest and the largest component of all samples of the run. */
  readonly min = signal<number | undefined>(undefined);
  readonly max = signal<number | undefined>(undefined);

  private readonly stoppingDeviceIds = signal<readonly number[]>([]);
  private readonly cooldownDeviceIds = signal<readonly number[]>([]);
  private readonly cooldownTimers = new Map<number, Timer>();
  private samples: LiveMotionSample[] = [];
  private activeConnection?: DeviceConnection;
  private inactivityTimer?: Timer;

  constructor() {
    this.road
      .on('connectionCall', 'onMotionData')
      .pipe(takeUntilDestroyed())
      .subscribe(([sample]) => this.receive(sample));
    this.destroyRef.onDestroy(() => [this.inactivityTimer, ...this.cooldownTimers.values()].forEach(clearTimeout));
  }

  start(connection: DeviceConnection, dataType: MotionDataType = 'ACC'): void {
    if (this.isLive() || this.isCooldown(connection) || this.isStopping(connection)) return;
    this.dataType.set(dataType);
    this.activeConnection = connection;
    this.isLive.set(true);
    this.reset();
    this.restartInactivityTimer();
    this.whenEnded(this.road.shell.connectionCall.motionMonitor(connection, dataType), () => {
      this.isLive.set(false);
      if (this.provider.isMac) this.endCooldown(connection.deviceId);
    });
  }

  stop(connection: DeviceConnection): void {
    if (!this.isLive() || this.isStopping(connection)) return;
    const { deviceId } = connection;
    clearTimeout(this.inactivityTimer);
    this.fullData.set([...this.samples]);
    mark(this.stoppingDeviceIds, deviceId, true);
    this.whenEnded(this.road.shell.connectionCall.cancel(connection), () => {
      this.isLive.set(false);
      mark(this.stoppingDeviceIds, deviceId, false);
      this.startCooldown(deviceId);
    });
  }

  /** Clears the run's data, after stopping the monitor of the given device. */
  reset(connection?: DeviceConnection): void {
    if (connection) this.stop(connection);
    this.samples = [];
    this.liveData.set([]);
    for (const value of [this.fullData, this.min, this.max]) value.set(undefined);
  }

  isStopping(connection: DeviceConnection | null | undefined): boolean {
    return !!connection && this.stoppingDeviceIds().includes(connection.deviceId);
  }

  isCooldown(connection: DeviceConnection | null | undefined): boolean {
    return !!connection && this.cooldownDeviceIds().includes(connection.deviceId);
  }

  private receive(sample: LiveMotionSample): void {
    // Samples that were on their way at the stop would refill a view that has been reset or shows another device.
    if (this.isStopping(this.activeConnection) || this.isCooldown(this.activeConnection)) return;
    this.isLive.set(true);
    this.restartInactivityTimer();
    this.min.update((min) => Math.min(min ?? Infinity, ...sample.xyz));
    this.max.update((max) => Math.max(max ?? -Infinity, ...sample.xyz));
    this.samples.push(sample);
    this.liveData.set(this.samples.slice(-liveDataSize));
  }

  private restartInactivityTimer(): void {
    clearTimeout(this.inactivityTimer);
    this.inactivityTimer = setTimeout(() => this.activeConnection && this.stop(this.activeConnection), inactivityLimit);
  }

  private startCooldown(deviceId: number): void {
    this.endCooldown(deviceId);
    mark(this.cooldownDeviceIds, deviceId, true);
    const timer = setTimeout(() => this.endCooldown(deviceId), this.provider.isMac ? cooldown.mac : cooldown.elsewhere);
    this.cooldownTimers.set(deviceId, timer);
  }

  private endCooldown(deviceId: number): void {
    clearTimeout(this.cooldownTimers.get(deviceId));
    this.cooldownTimers.delete(deviceId);
    mark(this.cooldownDeviceIds, deviceId, false);
  }

  /** A failure counts as an end: the bridge has shown its notice. */
  private whenEnded(call: Observable<unknown>, next: () => void): void {
    call
      .pipe(
        catchError(() => of(undefined)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(next);
  }
}

function mark(deviceIds: WritableSignal<readonly number[]>, deviceId: number, isMarked: boolean): void {
  const others = deviceIds().filter((id) => id !== deviceId);
  deviceIds.set(isMarked ? [...others, deviceId] : others);
}
