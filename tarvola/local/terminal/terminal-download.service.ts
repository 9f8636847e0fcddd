/*
 * Fetches collar data from terminals one type at a time and keeps the state of each collar for
 * display. downloadCollarData records the new types in the state and in a common queue, and
 * processQueue takes one item, reads it, stores the outcome and calls itself for the next.
 * Progress arrives separately over the bridge and is added to the matching state. State and queue
 * are two records of the same work, so types are added to both together. When a terminal leaves,
 * both are cleared of it.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, map, type Observable, of } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { TerminalEntry } from '#common/records/devices/terminal';
import { RoadService } from '#web/core/bridge/road.service';
import {
  type CurrentDownload,
  type DownloadWork,
  failedDownload,
  type FinishedDownload,
  pendingTypes,
  withProgress,
  withQueued,
} from '../download/download-state';
import { DeviceConnectionService } from '../page/device-connection.service';
import { downloadableTypes, type TerminalDataType } from './terminal-entries';

export interface TerminalDownloadState extends DownloadWork<TerminalDataType> {
  terminalId: number;
  collarId: number;
}

/**
 * Partial because a waiting type has neither the fields of a running download nor those of a
 * finished one. getDataState sets one of the flags below to tell them apart.
 */
export interface TerminalDataState extends Partial<
  CurrentDownload<TerminalDataType> & FinishedDownload<TerminalDataType>
> {
  isQueued?: boolean;
  isDownloading?: boolean;
  isDone?: boolean;
}

interface TerminalDownloadItem {
  terminal: DeviceConnection;
  collarId: number;
  dataType: TerminalDataType;
}

/**
 * The hyphen keeps the ids apart: terminal 1 with collar 23 gives "1-23", and terminal 12 with
 * collar 3 gives "12-3".
 */
const keyOf = (terminalId: number, collarId: number) => `${terminalId}-${collarId}`;

/** Downloads what terminals hold of their collars, through one queue for all terminals. */
@Injectable({ providedIn: 'root' })
export class TerminalDownloadService {
  private readonly road = inject(RoadService);
  private readonly connections = inject(DeviceConnectionService);
  /**
   * Needed in processQueue, which runs outside the injection context where takeUntilDestroyed
   * finds it by itself.
   */
  private readonly destroyRef = inject(DestroyRef);

  private readonly downloadStates = signal<ReadonlyMap<string, TerminalDownloadState>>(new Map());
  /**
   * Holds only waiting items, as the running one has already been shifted out.
   */
  private downloadQueue: TerminalDownloadItem[] = [];
  /**
   * Ensures a single read at a time across all terminals.
   */
  private isDownloading = false;

  constructor() {
    this.connections.deviceLeft$.pipe(takeUntilDestroyed()).subscribe((id) => this.forget(id));
    this.road
      .on('connectionCall', 'onProgress')
      .pipe(takeUntilDestroyed())
      .subscribe(([{ deviceId }, percent, count = 0, secondsLeft, collarId, dataType]) => {
        // Progress without a collar does not belong to a download handled here.
        if (!collarId) return;
        this.change(deviceId, collarId, ({ current, done }) => {
          // A report without a type is credited to the running download. One that names another
          // type goes to the finished entries below, where 40 records and a late count of 5 become
          // 45.
          if (current && (!dataType || dataType === current.dataType)) {
            return { current: withProgress(current, percent, count, secondsLeft) };
          }
          // The last progress can arrive after the answer.
          return {
            done: done.map((entry) =>
              entry.dataType === dataType ? { ...entry, amount: (entry.amount ?? 0) + count } : entry,
            ),
          };
        });
      });
  }

  /** Queues everything that the terminal holds of these collars and that is not on its way yet. */
  downloadCollarData(terminal: DeviceConnection, entries: readonly TerminalEntry[]): void {
    if (!this.road.isDesktop) return;
    const terminalId = terminal.deviceId;
    for (const entry of entries) {
      const collarId = entry.deviceId;
      // Read anew for each entry, so a collar listed twice sees what its first entry has just
      // queued.
      const state = this.stateOf(terminalId, collarId) ?? { terminalId, collarId, queue: [], done: [] };
      // If positions and activities are held and positions are still pending, only activities are
      // queued.
      const newTypes = downloadableTypes(entry).filter((type) => !pendingTypes(state).includes(type));
      if (newTypes.length === 0) continue;
      // Stored before processing starts, because change ignores a collar without a state.
      this.store({ ...state, ...withQueued(state, newTypes) });
      this.downloadQueue.push(...newTypes.map((dataType) => ({ terminal, collarId, dataType })));
    }
    this.processQueue();
  }

  getDataState(terminalId: number, collarId: number, dataType: TerminalDataType): TerminalDataState | undefined {
    const state = this.stateOf(terminalId, collarId);
    // Running comes before waiting and finished, so a repeated download shows its progress and not
    // the earlier result.
    if (state?.current?.dataType === dataType) return { ...state.current, isDownloading: true };
    if (state?.queue.includes(dataType)) return { dataType, progress: 0, isQueued: true };
    const finished = state?.done.find((entry) => entry.dataType === dataType);
    return finished && { ...finished, isDone: true };
  }

  isCollarDownloading(terminalId: number, collarId: number): boolean {
    return pendingTypes(this.stateOf(terminalId, collarId)).length > 0;
  }

  isTerminalDownloading(terminalId: number): boolean {
    return [...this.downloadStates().values()].some(
      (state) => state.terminalId === terminalId && pendingTypes(state).length > 0,
    );
  }

  resetCollarDownloadState(terminalId: number, collarId: number): void {
    // Works on a copy, since the signal notifies only when it gets a new reference.
    const states = new Map(this.downloadStates());
    states.delete(keyOf(terminalId, collarId));
    this.downloadStates.set(states);
  }

  private processQueue(): void {
    if (this.isDownloading) return;
    const item = this.downloadQueue.shift();
    // The refresh waits until the queue has run empty, so that it is not repeated after each type.
    if (!item) return this.connections.refreshAfterNewEvents();

    const { terminal, collarId, dataType } = item;
    // Set before the read starts, so that calls arriving meanwhile only add to the queue.
    this.isDownloading = true;
    // Moves the type from waiting to running in one step, so it does not appear as both or as
    // neither.
    this.change(terminal.deviceId, collarId, ({ queue }) => ({
      queue: queue.filter((type) => type !== dataType),
      current: { dataType, progress: 0 },
    }));
    this.read(item)
      .pipe(
        map((result): FinishedDownload<TerminalDataType> => {
          // Telemetry answers with undefined, and the present time then serves as its read time.
          const { latestRead = new Date().toISOString(), latestReadDuration } = result ?? {};
          // The count was gathered by the progress reports on the running entry, so it has to be
          // taken before the outcome clears that entry.
          const amount = this.stateOf(terminal.deviceId, collarId)?.current?.amount;
          return { dataType, latestRead, latestReadDuration, amount };
        }),
        catchError((failure: unknown) => of(failedDownload(dataType, failure))),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((outcome) => {
        // A failure arrives here as an outcome too, because catchError turns it into one, so a
        // failed read does not hold up the rest of the queue.
        this.change(terminal.deviceId, collarId, ({ done }) => ({ current: undefined, done: [...done, outcome] }));
        this.isDownloading = false;
        this.processQueue();
      });
  }

  private read({ terminal, collarId, dataType }: TerminalDownloadItem): Observable<AvailableDataEntry | undefined> {
    const channels = this.road.shell.terminalConnection;
    // Telemetry has its own channel and its answer is dropped, which gives both branches the same
    // result type.
    return dataType === 'TELEMETRY'
      ? channels.readTelemetry(terminal, collarId).pipe(map(() => undefined))
      : channels.downloadData(terminal, collarId, dataType);
  }

  private forget(leftId: number): void {
    // An item that is already being read is no longer in the queue and runs on; its outcome finds
    // no state and is ignored.
    this.downloadQueue = this.downloadQueue.filter(({ terminal }) => terminal.deviceId !== leftId);
    this.downloadStates.update((states) => new Map([...states].filter(([, { terminalId }]) => terminalId !== leftId)));
  }

  private stateOf(terminalId: number, collarId: number): TerminalDownloadState | undefined {
    return this.downloadStates().get(keyOf(terminalId, collarId));
  }

  /** Does nothing for a collar that has been removed meanwhile. */
  private change(
    terminalId: number,
    collarId: number,
    changes: (state: TerminalDownloadState) => Partial<TerminalDownloadState>,
  ): void {
    // The state is read at the time of the change, so updates from progress and from the queue
    // build on each other.
    const state = this.stateOf(terminalId, collarId);
    if (state) this.store({ ...state, ...changes(state) });
  }

  private store(state: TerminalDownloadState): void {
    // A new map is made for each update, because changing the old one in place would not notify
    // the readers of the signal.
    this.downloadStates.update((states) => new Map(states).set(keyOf(state.terminalId, state.collarId), state));
  }
}
