import { computed, DestroyRef, effect, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, defer, EMPTY, map, type Observable, of, repeat, takeWhile, timer } from 'rxjs';
import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ActiveDownload, AvailableDataEntry } from '#common/records/devices/device-data';
import type { TerminalEntry } from '#common/records/devices/terminal';
import { type DeviceDataType, isMotionData } from '#common/records/enumerations/connection';
import { isCancelled } from '#web/core/bridge/error-texts';
import { RoadService } from '#web/core/bridge/road.service';
import { runNow } from '#web/core/requests/run-now';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { MotionFileService } from '#web/motion/files/motion-file.service';
import { LiveMotionService } from '../live-motion/live-motion.service';
import { isBluetooth, isTerminal } from '../page/connection-facts';
import { DeviceConnectionService } from '../page/device-connection.service';
import { downloadableParts } from '../terminal/terminal-entries';
import { type DataKind, downloadableData } from './data-kinds';
import {
  type CurrentDownload,
  type DataPart,
  type DataState,
  type DeviceDownloadState,
  failedDownload,
  type FinishedDownload,
  isSamePart,
  overallProgress,
} from './download-state';

type DownloadStates = ReadonlyMap<number, DeviceDownloadState>;

/** Within this time after a failed read, a device that was pulled leaves the list, and takes its queue along. */
const departureDelay = 500;
const startUpDownloadsPollInterval = 2000;

const begun = ({ deviceConnection }: DeviceDownloadState, part: DataPart): CurrentDownload => ({
  ...part,
  progress: 0,
  isBluetooth: isBluetooth(deviceConnection),
});

/**
 * Reads the data of connected devices, and what terminals hold of their collars: one part at a time for each device, and
 * one Bluetooth device at a time.
 */
@Injectable({ providedIn: 'root' })
export class DataDownloadService {
  private readonly road = inject(RoadService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly motionFiles = inject(MotionFileService);
  private readonly liveMotion = inject(LiveMotionService);
  private readonly destroyRef = inject(DestroyRef);

  /** Reads that were already running when the pages loaded. Their outcome never reaches us. */
  private readonly startUpDownloads = signal<readonly ActiveDownload[]>([]);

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
  /** The states of the devices that have downloaded data of their own or are doing so. */
  readonly history = computed(() =>
    [...this.states().values()].filter(
      ({ deviceConnection, current, done }) => !isTerminal(deviceConnection) && (current || done.length),
    ),
  );
  readonly activeBleDownloadCount = computed(() => this.history().filter(({ current }) => current?.isBluetooth).length);

  constructor() {
    askBeforeEnding('Data is still being downloaded from a device, and the rest would be missing.', () =>
      [...this.states().keys()].some((deviceId) => this.pending(deviceId).length > 0),
    );
    this.road
      .on('connectionCall', 'onProgress')
      .pipe(takeUntilDestroyed())
      .subscribe(([{ deviceId }, progress, count = 0, estimatedTimeLeftInSecs, collarId, dataType]) => {
        const { current, done = [] } = this.states().get(deviceId) ?? {};
        // Only the progress of a terminal's download names its data.
        const isMeant = (part: DataPart) => part.collarId === collarId && part.dataType === (dataType ?? part.dataType);
        const add = ({ amount = 0 }: Pick<CurrentDownload, 'amount'>) => ({ amount: amount + count });
        if (current && isMeant(current)) {
          this.change(deviceId, { current: { ...current, ...add(current), progress, estimatedTimeLeftInSecs } });
        } else if (dataType) {
          // The last progress can arrive after the answer.
          this.change(deviceId, { done: done.map((part) => (isMeant(part) ? { ...part, ...add(part) } : part)) });
        }
      });
    this.watchStartUpDownloads();

    effect(() => {
      this.states();
      this.startUpDownloads();
      this.connections.busyDeviceIds();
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

  /** Queues everything that the terminal holds of these collars and that is not on its way yet. */
  onTerminalDownload(terminalId: number, entries: readonly TerminalEntry[]): void {
    const isPending = (part: DataPart) => this.pending(terminalId).some((other) => isSamePart(other, part));
    const parts = entries.flatMap(downloadableParts).filter((part) => !isPending(part));
    this.enqueue(terminalId, parts);
  }

  onRetrySingleDownload(deviceId: number, dataType: DeviceDataType): void {
    if (this.getDataState(deviceId, dataType)?.error) this.enqueue(deviceId, [{ dataType }]);
  }

  /** Drops the device's queue. Its running read then ends as a failure. */
  cancelDownload(connection: DeviceConnection): void {
    const state = this.states().get(connection.deviceId);
    if (!state) return;
    // A read that has just failed is not resumed either.
    const current = state.current && { ...state.current, earlierProgress: 100 };
    this.change(connection.deviceId, { queue: [], current });
    if (current) runNow(this.road.shell.connectionCall.cancel(connection));
    this.startWaitingDevices();
  }

  resetDownloadState(deviceConnection: DeviceConnection): void {
    const { deviceId } = deviceConnection;
    if (!this.states().has(deviceId)) return;
    this.states.update((states) => new Map(states).set(deviceId, { deviceConnection, queue: [], done: [] }));
    this.startWaitingDevices();
  }

  /** Call it once the terminal no longer holds the collar. */
  forgetCollar(terminalId: number, collarId: number): void {
    const { done = [] } = this.states().get(terminalId) ?? {};
    this.change(terminalId, { done: done.filter((part) => part.collarId !== collarId) });
  }

  /** Why the devices can be neither read nor changed now. Whatever needs their links asks here first. */
  objection(deviceIds: readonly number[]): string | undefined {
    const isPending = deviceIds.some((deviceId) => this.pending(deviceId).length > 0);
    if (isPending) return 'Wait until the download has ended';
    const monitoredId = this.liveMotion.isLive() && this.liveMotion.device()?.deviceId;
    if (deviceIds.some((deviceId) => deviceId === monitoredId)) return 'Not while the live data runs';
    const isBusy = this.connections.busyDeviceIds().some((deviceId) => deviceIds.includes(deviceId));
    return isBusy ? 'Wait until the device is ready again' : undefined;
  }

  /** What is being read, then what waits. */
  pending(deviceId: number): readonly DataPart[] {
    const { current, queue = [] } = this.states().get(deviceId) ?? {};
    return current ? [current, ...queue] : queue;
  }

  /** How the part ended, else how far it has come; no more than its name while it only waits. */
  getDataState(deviceId: number, dataType: DataPart['dataType'], collarId?: number): DataState | undefined {
    const { done = [] } = this.states().get(deviceId) ?? {};
    const parts: readonly DataState[] = [...done, ...this.pending(deviceId)];
    return parts.find((part) => part.dataType === dataType && part.collarId === collarId);
  }

  private request(deviceId: number, kind: DataKind): void {
    const entries = downloadableData(kind, this.states().get(deviceId)?.deviceConnection.availableData);
    this.enqueue(
      deviceId,
      entries.map(({ type }) => ({ dataType: type })),
    );
  }

  /** Forgets how the parts ended before. */
  private enqueue(deviceId: number, parts: readonly DataPart[]): void {
    const { queue = [], done = [] } = this.states().get(deviceId) ?? {};
    const isNew = (part: DataPart) => !parts.some((other) => isSamePart(other, part));
    this.change(deviceId, { queue: [...queue, ...parts], done: done.filter(isNew) });
    this.run(deviceId);
  }

  private run(deviceId: number): void {
    const state = this.states().get(deviceId);
    if (!state || state.current) return;
    const [part, ...queue] = state.queue;
    if (!part) return this.endBatch(state);
    if (!this.mayStart(state.deviceConnection)) return;

    this.change(deviceId, { queue, current: begun(state, part) });
    this.read(state.deviceConnection, part)
      .pipe(
        map((entry): FinishedDownload => {
          const { latestRead = new Date().toISOString(), latestReadDuration } = entry ?? {};
          return { ...part, latestRead, latestReadDuration };
        }),
        catchError((failure: unknown) => timer(departureDelay).pipe(map(() => failedDownload(part, failure)))),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((outcome) => this.finish(deviceId, outcome));
  }

  private read(device: DeviceConnection, { dataType, collarId }: DataPart): Observable<AvailableDataEntry | undefined> {
    const { connectionCall, terminalConnection } = this.road.shell;
    if (dataType === 'TELEMETRY') {
      return terminalConnection.readTelemetry(device, collarId).pipe(map(() => undefined));
    }
    return collarId === undefined
      ? connectionCall.readData(device, dataType)
      : terminalConnection.downloadData(device, collarId, dataType);
  }

  private finish(deviceId: number, outcome: FinishedDownload): void {
    const { dataType, collarId, error = '' } = outcome;
    if (error.includes('too many events')) this.connections.refreshDevicesAndCollars();
    const state = this.states().get(deviceId);
    // The device has left since the read began, and may even be back with a new state. What it had sent is stored.
    if (!state?.current || !isSamePart(state.current, outcome)) {
      this.connections.refreshAfterNewEvents();
      return this.startWaitingDevices();
    }

    const { progress, earlierProgress = 0, amount } = state.current;
    const done = [...state.done, { ...outcome, amount }];
    if (isCancelled(error) || error.includes(ErrorEnum.BLE_DEVICE_MISSING)) {
      // Whoever cancels a read, be it in the window of a radio call, does not want those behind it either. A device out of
      // reach would fail them all.
      this.change(deviceId, { current: undefined, queue: [], done });
    } else if (error && collarId === undefined && isMotionData(dataType) && progress > earlierProgress) {
      // The shell goes on after the blocks that it has stored.
      const rest = { dataType, earlierProgress: progress };
      this.change(deviceId, { current: undefined, queue: [rest, ...state.queue] });
    } else {
      this.change(deviceId, { current: undefined, done });
    }
    this.run(deviceId);
  }

  private endBatch({ isMotion }: DeviceDownloadState): void {
    this.startWaitingDevices();
    this.connections.refreshAfterNewEvents();
    if (isMotion) this.motionFiles.reload();
  }

  private mayStart(connection: DeviceConnection): boolean {
    const { busyDeviceIds, busyBleCount, maxParallelBle } = this.connections;
    if (busyDeviceIds().includes(connection.deviceId)) return false;
    if (!isBluetooth(connection)) return true;
    const limit = connection.type === 'BLUETOOTH' ? maxParallelBle() : 1;
    return this.activeBleDownloadCount() + busyBleCount() < limit;
  }

  private startWaitingDevices(): void {
    for (const [deviceId, { queue }] of this.states()) if (queue.length > 0) this.run(deviceId);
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
      this.change(deviceId, { current: begun(state, { dataType }), isMotion: isMotionData(dataType) });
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
