import { computed, DestroyRef, effect, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, defer, EMPTY, filter, of, repeat, Subject, takeUntil, takeWhile, timer } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ActiveDownload } from '#common/records/devices/device-data';
import { type DeviceDataType, isMotionData } from '#common/records/enumerations/connection';
import { isCancelled } from '#web/core/bridge/error-texts';
import { RoadService } from '#web/core/bridge/road.service';
import { runNow } from '#web/core/requests/run-now';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { MotionFileService } from '#web/motion/files/motion-file.service';
import { isBluetooth } from '../page/connection-facts';
import { DeviceConnectionService } from '../page/device-connection.service';
import { type DataKind, downloadableData } from './data-kinds';
import {
  type CurrentDownload,
  type DeviceDownloadState,
  failedDownload,
  type FinishedDownload,
  overallProgress,
  withProgress,
  withQueued,
} from './download-state';

type DownloadStates = ReadonlyMap<number, DeviceDownloadState>;

const resumeDelay = 500;
const startUpDownloadsPollInterval = 2000;

const begun = ({ deviceConnection }: DeviceDownloadState, dataType: DeviceDataType): CurrentDownload => ({
  dataType,
  progress: 0,
  isBluetooth: isBluetooth(deviceConnection),
});

/** Reads the data of connected devices: one type at a time for each device, and one Bluetooth device at a time. */
@Injectable({ providedIn: 'root' })
export class DataDownloadService {
  private readonly road = inject(RoadService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly motionFiles = inject(MotionFileService);
  private readonly destroyRef = inject(DestroyRef);

  /** By "<device id>-<data type>", how far the last failed attempt of a motion transfer came. */
  private readonly lastFailedProgress = new Map<string, number>();
  /** Reads that were already running when the pages loaded. Their outcome never reaches us. */
  private readonly startUpDownloads = signal<readonly ActiveDownload[]>([]);
  private readonly cancelledDeviceIds = new Subject<number>();

  private readonly states = linkedSignal<DeviceConnection[], DownloadStates>({
    source: this.connections.deviceConnections,
    computation: (connections, previous) =>
      new Map(
        connections.map((deviceConnection) => [
          deviceConnection.deviceId,
          { queue: [], done: [], ...previous?.value.get(deviceConnection.deviceId), deviceConnection },
        ]),
      ),
  });

  /** By device id, for every usable device. */
  readonly downloadStates = this.states.asReadonly();
  /** The states of the devices that have downloaded something or are doing so. */
  readonly history = computed(() => [...this.states().values()].filter(({ current, done }) => current || done.length));
  readonly activeBleDownloadCount = computed(() => this.history().filter(({ current }) => current?.isBluetooth).length);

  constructor() {
    askBeforeEnding('Data is still being downloaded from a device, and the rest would be missing.', () =>
      [...this.states().values()].some(({ current, queue }) => current !== undefined || queue.length > 0),
    );
    this.road
      .on('connectionCall', 'onProgress')
      .pipe(takeUntilDestroyed())
      .subscribe(([{ deviceId }, percent, amount, secondsLeft]) => {
        const current = this.states().get(deviceId)?.current;
        if (current) this.change(deviceId, { current: withProgress(current, percent, amount, secondsLeft) });
      });
    this.watchStartUpDownloads();

    effect(() => {
      this.states();
      this.startUpDownloads();
      this.connections.reloadingBleCount();
      this.connections.deletingBleCount();
      this.connections.maxParallelBle();
      untracked(() => {
        this.markStartUpDownloads();
        this.startWaitingDevices();
      });
    });
  }

  onNormalDownload(deviceId: number): void {
    this.request(deviceId, 'normalData');
  }

  onMotionDownload(deviceId: number): void {
    this.change(deviceId, { isMotion: true });
    this.request(deviceId, 'motionData');
  }

  onRetrySingleDownload(deviceId: number, dataType: DeviceDataType): void {
    if (this.finished(deviceId, dataType)?.error) this.enqueue(deviceId, [dataType]);
  }

  /** Drops the device's queue. Its running read then ends as a failure. */
  cancelDownload(connection: DeviceConnection): void {
    const state = this.states().get(connection.deviceId);
    if (!state) return;
    this.change(connection.deviceId, { queue: [] });
    this.cancelledDeviceIds.next(connection.deviceId);
    if (state.current) runNow(this.road.shell.connectionCall.cancel(connection));
    this.startWaitingDevices();
  }

  resetDownloadState(deviceConnection: DeviceConnection): void {
    const { deviceId } = deviceConnection;
    if (!this.states().has(deviceId)) return;
    this.states.update((states) => new Map(states).set(deviceId, { deviceConnection, queue: [], done: [] }));
    this.startWaitingDevices();
  }

  /** How the type ended, else how far it has come; nothing while it only waits. */
  getDataState(deviceId: number, dataType: DeviceDataType): Partial<FinishedDownload & CurrentDownload> | undefined {
    const current = this.states().get(deviceId)?.current;
    return this.finished(deviceId, dataType) ?? (current?.dataType === dataType ? current : undefined);
  }

  private finished(deviceId: number, dataType: DeviceDataType): FinishedDownload | undefined {
    const done = this.states().get(deviceId)?.done;
    return done?.find((download) => download.dataType === dataType);
  }

  private request(deviceId: number, kind: DataKind): void {
    const entries = downloadableData(kind, this.states().get(deviceId)?.deviceConnection.availableData);
    const types = entries.map(({ type }) => type);
    this.enqueue(deviceId, types);
  }

  private enqueue(deviceId: number, types: readonly DeviceDataType[]): void {
    const state = this.states().get(deviceId);
    if (!state) return;
    for (const type of types) this.lastFailedProgress.delete(`${deviceId}-${type}`);
    this.change(deviceId, withQueued(state, types));
    this.run(deviceId);
  }

  private run(deviceId: number): void {
    const state = this.states().get(deviceId);
    if (!state || state.current) return;
    const [dataType, ...queue] = state.queue;
    if (!dataType) return this.endBatch(state);
    if (!this.mayStart(state.deviceConnection)) return;

    this.change(deviceId, { queue, current: begun(state, dataType) });
    this.road.shell.connectionCall
      .readData(state.deviceConnection, dataType)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (result) => this.finish(deviceId, { dataType, latestRead: result?.latestRead }),
        error: (failure: unknown) => this.fail(deviceId, dataType, failure),
      });
  }

  private fail(deviceId: number, dataType: DeviceDataType, failure: unknown): void {
    const outcome = failedDownload(dataType, failure);
    if (outcome.error.includes('too many events')) this.connections.refreshDevicesAndCollars();

    const key = `${deviceId}-${dataType}`;
    const current = this.states().get(deviceId)?.current;
    const progress = current?.dataType === dataType ? current.progress : 0;
    const cameFurther = progress > (this.lastFailedProgress.get(key) ?? 0);
    const isCancelledRead = isCancelled(outcome.error);
    // Whoever cancels a read, be it in the window of a radio call, does not want those behind it either.
    if (isCancelledRead) this.change(deviceId, { queue: [] });
    if (isMotionData(dataType) && cameFurther && !isCancelledRead) {
      this.lastFailedProgress.set(key, progress);
      this.resume(deviceId, dataType);
    } else {
      this.lastFailedProgress.delete(key);
      this.finish(deviceId, outcome);
    }
  }

  /** The shell goes on after the blocks that it has stored. */
  private resume(deviceId: number, dataType: DeviceDataType): void {
    this.change(deviceId, { current: undefined });
    const cancelled = this.cancelledDeviceIds.pipe(filter((id) => id === deviceId));
    timer(resumeDelay)
      .pipe(takeUntil(cancelled), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.change(deviceId, { queue: [dataType, ...(this.states().get(deviceId)?.queue ?? [])] });
        this.run(deviceId);
      });
  }

  private finish(deviceId: number, outcome: FinishedDownload): void {
    const state = this.states().get(deviceId);
    // The device has left since the read began, and may even be back with a new state. What it had sent is stored.
    if (state?.current?.dataType !== outcome.dataType) {
      this.connections.refreshAfterNewEvents();
      return this.startWaitingDevices();
    }
    const finished = outcome.error ? outcome : { ...outcome, amount: state.current.amount };
    this.change(deviceId, { current: undefined, done: [...state.done, finished] });
    this.run(deviceId);
  }

  private endBatch({ isMotion }: DeviceDownloadState): void {
    this.startWaitingDevices();
    this.connections.refreshAfterNewEvents();
    if (isMotion) this.motionFiles.reload();
  }

  private mayStart(connection: DeviceConnection): boolean {
    if (!isBluetooth(connection)) return true;
    const limit = connection.type === 'BLUETOOTH' ? this.connections.maxParallelBle() : 1;
    const { reloadingBleCount, deletingBleCount } = this.connections;
    return this.activeBleDownloadCount() + reloadingBleCount() + deletingBleCount() < limit;
  }

  private startWaitingDevices(): void {
    for (const [deviceId, { deviceConnection, queue }] of this.states()) {
      // A broken transfer of motion data, which only cables carry, goes on by itself after a pause.
      const isPausing = !isBluetooth(deviceConnection) && queue.some(isMotionData);
      if (queue.length > 0 && !isPausing) this.run(deviceId);
    }
  }

  /** Asks the shell again and again until the last of these reads has ended. */
  private watchStartUpDownloads(): void {
    const channels: Partial<RoadService['shell']['connection']> = this.road.bridge?.connection ?? {};
    if (!channels.getActiveDownloads) return;
    defer(() => channels.getActiveDownloads?.() ?? EMPTY)
      .pipe(
        catchError(() => of([])),
        repeat({ delay: startUpDownloadsPollInterval }),
        takeWhile((running, index) => this.takeRunningReads(running, index === 0)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** True while one of them still runs. Later answers also list our own reads, which are not taken up. */
  private takeRunningReads(running: readonly ActiveDownload[], isFirstAnswer: boolean): boolean {
    const known = isFirstAnswer ? running : this.startUpDownloads();
    const isRunning = ({ deviceId, dataType }: ActiveDownload) =>
      running.some((read) => read.deviceId === deviceId && read.dataType === dataType);
    this.startUpDownloads.set(known.filter(isRunning));
    for (const { deviceId } of known.filter((read) => !isRunning(read))) {
      this.change(deviceId, { current: undefined });
      this.run(deviceId);
    }
    return this.startUpDownloads().length > 0;
  }

  private markStartUpDownloads(): void {
    for (const { deviceId, dataType } of this.startUpDownloads()) {
      const state = this.states().get(deviceId);
      if (!state || state.current) continue;
      this.change(deviceId, { current: begun(state, dataType), isMotion: isMotionData(dataType) });
    }
  }

  /** Does nothing for a device that has left. */
  private change(deviceId: number, changes: Partial<DeviceDownloadState>): void {
    const state = this.states().get(deviceId);
    if (!state) return;
    const changed = { ...state, ...changes };
    this.states.set(new Map(this.states()).set(deviceId, { ...changed, overallProgress: overallProgress(changed) }));
  }
}
