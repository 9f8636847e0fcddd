/*
 * Runs at most one live recording at a time and guards each collar while it is still busy from the
 * last one. A run begins through start or with the first sample that arrives unasked, collects
 * samples from the bridge, and ends by stop, by silence or when the monitor call ends. After stop
 * the collar counts as stopping until the cancel call answers, and then as cooling down until its
 * timer fires. Both states are kept by device id, so another collar can start meanwhile.
 */
import { computed, DestroyRef, inject, Injectable, signal, type WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, type Observable, of } from 'rxjs';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MotionDataType } from '#common/records/enumerations/motion';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { LiveRun } from './live-run';

type Timer = ReturnType<typeof setTimeout>;

/**
 * In milliseconds, counted from the begin of the run or from its latest accepted sample.
 */
const inactivityLimit = 5500;
/** A collar stays busy after a cancel. On macOS the end of the monitor call tells us when it is free. */
const cooldown = { mac: 25_000, elsewhere: 5000 };

/** The application's one live monitor of a collar's motion sensors. */
@Injectable({ providedIn: 'root' })
export class LiveMotionService {
  private readonly road = inject(RoadService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly destroyRef = inject(DestroyRef);

  /** The last one, until it is reset. */
  private readonly run = signal<LiveRun | undefined>(undefined);
  readonly device = computed(() => this.run()?.device);
  readonly dataType = computed(() => this.run()?.dataType ?? 'ACC');
  readonly isLive = computed(() => !!this.run()?.isLive());
  readonly liveData = computed(() => this.run()?.liveData() ?? []);
  readonly fullData = computed(() => this.run()?.fullData());
  readonly min = computed(() => this.run()?.min());
  readonly max = computed(() => this.run()?.max());

  private readonly stoppingDeviceIds = signal<readonly number[]>([]);
  private readonly cooldownDeviceIds = signal<readonly number[]>([]);
  private readonly cooldownTimers = new Map<number, Timer>();
  private inactivityTimer?: Timer;

  constructor() {
    this.road
      .on('connectionCall', 'onMotionData')
      .pipe(takeUntilDestroyed())
      .subscribe(([sample, device, dataType]) => this.receive(sample, device, dataType));
    // clearTimeout ignores undefined, so it does not matter whether an inactivity timer was ever
    // set.
    this.destroyRef.onDestroy(() => [this.inactivityTimer, ...this.cooldownTimers.values()].forEach(clearTimeout));
  }

  start(connection: DeviceConnection, dataType: MotionDataType = 'ACC'): void {
    // A start at the wrong moment is dropped silently, without a call to the collar.
    if (this.isLive() || this.isCooldown(connection) || this.isStopping(connection)) return;
    const run = this.begin(connection, dataType);
    // The callback holds on to its own run. If the call ends late, when another collar is already
    // measured, only the old run is marked as ended.
    this.whenEnded(this.road.shell.connectionCall.motionMonitor(connection, dataType), () => {
      run.isLive.set(false);
      if (this.provider.isMac) this.endCooldown(connection.deviceId);
    });
  }

  /** Ends the run and keeps what it has measured. */
  stop(): void {
    const run = this.run();
    if (!run?.isLive()) return;
    const { deviceId } = run.device;
    // From here on fullData yields the recording, without waiting for the cancel call.
    run.isLive.set(false);
    // Marked before the call goes out: an answer that came at once would otherwise remove the mark
    // before it was set, and the collar would remain stopping.
    mark(this.stoppingDeviceIds, deviceId, true);
    this.whenEnded(this.road.shell.connectionCall.cancel(run.device), () => {
      mark(this.stoppingDeviceIds, deviceId, false);
      this.startCooldown(deviceId);
    });
  }

  reset(): void {
    // Has to come first, since stop finds the collar to cancel through the current run.
    this.stop();
    this.run.set(undefined);
  }

  isStopping(device: DeviceReference): boolean {
    return this.stoppingDeviceIds().includes(device.deviceId);
  }

  isCooldown(device: DeviceReference): boolean {
    return this.cooldownDeviceIds().includes(device.deviceId);
  }

  private begin(device: DeviceReference, dataType: MotionDataType): LiveRun {
    const run = new LiveRun(device, dataType);
    this.run.set(run);
    this.restartInactivityTimer();
    return run;
  }

  private receive(sample: LiveMotionSample, device: DeviceReference, dataType: MotionDataType): void {
    // It was on its way at the stop.
    if (this.isStopping(device) || this.isCooldown(device)) return;
    // A monitor outlasts the pages that have started it when they are loaded anew.
    const run = this.isLive() ? this.run() : this.begin(device, dataType);
    // While one collar is live, samples of another are dropped and do not prolong the run.
    if (run?.device.deviceId !== device.deviceId) return;
    run.add(sample);
    this.restartInactivityTimer();
  }

  private restartInactivityTimer(): void {
    clearTimeout(this.inactivityTimer);
    // Only one such timer is pending at a time. One that is left over from an earlier stop does no
    // harm, because stop returns when the run is no longer live.
    this.inactivityTimer = setTimeout(() => this.stop(), inactivityLimit);
  }

  private startCooldown(deviceId: number): void {
    // Drops an older timer of the same collar, which would otherwise end the new cooldown too
    // early.
    this.endCooldown(deviceId);
    mark(this.cooldownDeviceIds, deviceId, true);
    const timer = setTimeout(() => this.endCooldown(deviceId), this.provider.isMac ? cooldown.mac : cooldown.elsewhere);
    this.cooldownTimers.set(deviceId, timer);
  }

  private endCooldown(deviceId: number): void {
    // Works for a collar without a cooldown as well: there is no timer to clear and no id to
    // remove.
    clearTimeout(this.cooldownTimers.get(deviceId));
    this.cooldownTimers.delete(deviceId);
    mark(this.cooldownDeviceIds, deviceId, false);
  }

  /** A failure counts as an end: the bridge has shown its notice. */
  private whenEnded(call: Observable<unknown>, next: () => void): void {
    // The callback runs on an emitted value, not on completion. A failure is turned into one
    // emission of undefined, so the clean-up is the same on both paths.
    call
      .pipe(
        catchError(() => of(undefined)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(next);
  }
}

/**
 * Removes the id before adding it, so it is listed at most once: marking 1 in [1, 2] gives [2, 1].
 * A new array is set each time because a signal does not notice a change inside the old one.
 */
function mark(deviceIds: WritableSignal<readonly number[]>, deviceId: number, isMarked: boolean): void {
  const others = deviceIds().filter((id) => id !== deviceId);
  deviceIds.set(isMarked ? [...others, deviceId] : others);
}
