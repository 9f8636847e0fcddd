/*
 * Keeps the chart samples of the selected groups in step with the selection and the zoom window.
 * Both select and zoom go through loadWindow, which starts a load per group; the answers land in
 * baseData and zoomData, and publish merges them into the chartData signal. While base series are
 * loading, a new selection or zoom is parked and applied when the last of them has arrived. Failed
 * requests only leave gaps, so the loading counters still return to zero.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { catchError, EMPTY, forkJoin, from, mergeMap, noop, type Observable, of, toArray } from 'rxjs';
import type { PerformanceClass } from '#common/records/desktop';
import type { MotionDataRequest } from '#common/records/motion/motion-data';
import { RoadService } from '#web/core/bridge/road.service';
import type { MotionSessionGroup } from '../sessions/motion-session-group';
import { MotionSessionService } from '../sessions/motion-session.service';
import { enclosingWindow, spanOf, type TimeSpan, type TimeWindow, toSpan } from '../time/time-span';
import { type ChartData, type DataPiece, mergeSamples, toSamples } from './data-piece';
import { seriesRequests } from './series-requests';

/**
 * Both limits hold for one series of one group: several groups loading together can have more
 * calls in flight than parallelCalls.
 */
const levels: Record<PerformanceClass, { parallelCalls: number; chartDataAmount: number }> = {
  LOW: { parallelCalls: 2, chartDataAmount: 4000 },
  MEDIUM: { parallelCalls: 3, chartDataAmount: 6000 },
  HIGH: { parallelCalls: 4, chartDataAmount: 8000 },
};

/** Loads what the motion charts draw: a coarse series of each selected group, with a finer one over the zoom window. */
@Injectable({ providedIn: 'root' })
export class MotionDataService {
  private readonly road = inject(RoadService);
  private readonly sessionService = inject(MotionSessionService);

  readonly performance = signal<PerformanceClass>('MEDIUM');
  readonly selectedIds = signal<readonly string[]>([]);
  readonly selectedGroups = computed(() =>
    this.sessionService.tableData().filter(({ id }) => this.selectedIds().includes(id)),
  );
  readonly selectionBounds = computed(() => enclosingWindow(this.selectedGroups()));
  readonly currentZoom = signal<TimeWindow | undefined>(undefined);
  readonly chartData = signal<ChartData>(new Map());
  /**
   * A plain map, not a signal: readers notice a change only when publish sets chartData.
   */
  readonly zoomData = new Map<string, DataPiece[]>();

  private readonly loadingBaseCount = signal(0);
  readonly isBaseLoading = computed(() => this.loadingBaseCount() > 0);

  /** An entry counts only while its recording has not grown since. */
  private readonly baseData = new Map<string, { recording: string; pieces: DataPiece[] }>();
  /**
   * Identifies the selection last accepted, so that select can tell a repeated one.
   */
  private selectedRecordings: string | undefined;
  private loadingZoomCount = 0;
  private pendingSelect: readonly string[] | undefined;
  private pendingZoom: TimeWindow | undefined;

  constructor() {
    // Without a desktop, or when the call fails, the level stays MEDIUM.
    this.road.desktop?.app.performance().subscribe({ next: this.performance.set, error: noop });
  }

  select(ids: readonly string[]): void {
    // Only the latest selection made during a base load is kept; a call outside of one clears the
    // parked entry.
    this.pendingSelect = this.isBaseLoading() ? ids : undefined;
    if (this.pendingSelect) return;
    const groups = this.sessionService.tableData().filter(({ id }) => ids.includes(id));
    const recordings = groups.map(recordingOf).join();
    // Repeating a selection must not drop the zoom window. The key follows the order of tableData,
    // so the same ids in another order change nothing, while a recording that has grown passes.
    if (recordings === this.selectedRecordings) return;

    this.selectedRecordings = recordings;
    // Must come before loadWindow, which reads selectedGroups and so depends on these ids.
    this.selectedIds.set(ids);
    this.loadWindow(undefined);
    // Shows cached groups and removes deselected ones at once, without waiting for the new loads.
    this.publish();
  }

  zoom(window: TimeWindow): void {
    this.pendingZoom = this.isBaseLoading() ? window : undefined;
    if (!this.pendingZoom) this.loadWindow(window);
  }

  /** Forgets the given groups' samples; without ids all of them, and the zoom window. */
  clear(...ids: string[]): void {
    if (ids.length === 0) {
      this.baseData.clear();
      this.zoomData.clear();
      this.currentZoom.set(undefined);
      this.pendingZoom = undefined;
      // Otherwise selecting the same recordings again would return early and load nothing.
      this.selectedRecordings = undefined;
    }
    for (const id of ids) {
      this.baseData.delete(id);
      this.zoomData.delete(id);
    }
    this.publish();
  }

  private loadWindow(window: TimeWindow | undefined): void {
    this.currentZoom.set(window);
    this.zoomData.clear();
    for (const group of this.selectedGroups()) this.load(group, window);
  }

  private load(group: MotionSessionGroup, window: TimeWindow | undefined): void {
    const recording = recordingOf(group);
    // A zoom on a group with a valid cached base fetches only the finer series.
    const needsBase = this.baseData.get(group.id)?.recording !== recording;
    if (!needsBase && !window) return;
    if (needsBase) {
      // The outdated pieces go first, so that a publish during the load cannot show them.
      this.baseData.delete(group.id);
      this.loadingBaseCount.update((count) => count + 1);
    }
    if (window) this.loadingZoomCount++;

    // The part that is not needed is an empty array, because forkJoin emits only when every source
    // has given a value.
    forkJoin([
      needsBase ? this.requestSeries(group, spanOf(group)) : of([]),
      window ? this.requestSeries(group, toSpan(window)) : of([]),
    ]).subscribe(([base, zoom]) => {
      // An empty answer is not cached, so a later load asks for the base again.
      if (base.length > 0) this.baseData.set(group.id, { recording, pieces: base });
      // Windows are compared by identity: an answer for a window that has been replaced meanwhile
      // is dropped.
      if (zoom.length > 0 && window === this.currentZoom()) this.zoomData.set(group.id, zoom);
      if (needsBase) {
        // The count must fall before applyPending, since select and zoom park their argument again
        // while it is above zero.
        this.loadingBaseCount.update((count) => count - 1);
        if (!this.isBaseLoading()) this.applyPending();
      }
      if (window) this.loadingZoomCount--;
      // Publishes once, after the last group. The base count is tested anew because applyPending
      // may just have started further loads.
      if (!this.isBaseLoading() && this.loadingZoomCount === 0) this.publish();
    });
  }

  private applyPending(): void {
    if (this.pendingSelect) this.select(this.pendingSelect);
    else if (this.pendingZoom) this.zoom(this.pendingZoom);
  }

  private requestSeries({ sessions }: MotionSessionGroup, span: TimeSpan): Observable<DataPiece[]> {
    const { parallelCalls, chartDataAmount } = levels[this.performance()];
    return from(seriesRequests(sessions, span, chartDataAmount)).pipe(
      mergeMap((request) => this.requestPiece(request), parallelCalls),
      toArray(),
    );
  }

  private requestPiece(request: MotionDataRequest): Observable<DataPiece> {
    return this.road.shell.motion.getData(request).pipe(
      mergeMap((answer) => {
        // An answer of null becomes undefined, as only that triggers the default parameter of
        // toSamples.
        const data = toSamples(answer ?? undefined);
        return data ? [{ session: request.session, data }] : [];
      }),
      catchError((error) => {
        console.error(`Error fetching motionData: ${error}.`);
        // Completing without a value lets toArray still deliver the other pieces of the series.
        return EMPTY;
      }),
    );
  }

  private publish(): void {
    const selected = [...this.baseData].filter(([id]) => this.selectedIds().includes(id));
    // A group lies in one file, whose name changes with each device read.
    const merge = (id: string, { session, data }: DataPiece): DataPiece => {
      // Pieces cannot be matched by position: mergeMap delivers them in order of arrival, and the
      // window may touch fewer sessions than the base.
      const zoom = this.zoomData.get(id)?.find((piece) => piece.session.startSector === session.startSector);
      return { session, data: zoom ? mergeSamples(data, zoom.data) : data };
    };
    this.chartData.set(new Map(selected.map(([id, { pieces }]) => [id, pieces.map((piece) => merge(id, piece))])));
  }
}

/**
 * The end date is part of the key, so a recording that has grown no longer matches its cached
 * samples.
 */
function recordingOf({ id, endDate, sensorRange }: MotionSessionGroup): string {
  return [id, endDate, sensorRange].join('_');
}
