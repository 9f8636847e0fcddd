/*
 * Gathers everything the map view of one session shows: the fixes, the corrected paths, the drift
 * lines and the playhead's label. The zoom window starts from the fixes and flows into the
 * comparison, the map's lists and the path requests. One effect watches a key made of all that
 * matters for the paths; when the key changes, the running load is aborted and a new one fills
 * `tracks` and `evalLines`. The map's lists and the path requests share the same left-out fixes,
 * so drift is measured against a path corrected without them.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { FixDto } from '#common/records/events/position';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { MapCoverDirective } from '#web/map/library/covers/map-cover.directive';
import { timeText, type TimeWindow, toSpan, windowOf } from '../../time/time-span';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { DeadReckoningSessionService, sessionKey } from '../dead-reckoning-session.service';
import { fixesWithin, windowOfFixes } from '../fixes';
import type { CollarTrack } from '../geometry/collar-track';
import { calculateEvalLines, type DriftLine } from '../geometry/path-line';
import { DeadReckoningMapComponent } from '../map/dead-reckoning-map.component';
import { Comparison, type ShownSession } from './comparison';
import { areFixListsEqual, fixLists } from './fix-lists';
import { initialWindow } from './fix-window';
import { TimelineComponent } from './timeline/timeline.component';
import { TrackLoader } from './track-loader';
import { ViewModes } from './view-modes';

const ownColor = '#0a56c8';

/** One session's path on the map, with a time window, other animals, an evaluation of the drift, and trackplay. */
@Component({
  selector: 'desktop-dead-reckoning-results',
  imports: [
    DeadReckoningMapComponent,
    MapCoverDirective,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    TimelineComponent,
  ],
  templateUrl: './dead-reckoning-results.component.html',
  styleUrl: './dead-reckoning-results.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningResultsComponent {
  /** Its record changes as the work goes on. For another session the page makes another view. */
  readonly session = input.required<DrSessionDto>();
  readonly sessions = input.required<readonly DrSessionDto[]>();

  private readonly sessionService = inject(DeadReckoningSessionService);
  private readonly status = inject(DeadReckoningControlService).status;
  protected readonly userPreferences = inject(DesktopFrontendProviderService).userPreferences;

  protected readonly fixes = this.sessionService.selectedPositions;
  protected readonly anchorTimes = computed(() => windowOfFixes(this.fixes()));
  /**
   * A window wished by the service, which the table sets for its page, comes before the one held
   * so far. The held one survives new fixes as `previous`. With neither, 1500 fixes start with the
   * window of the first 1000, while 1000 fixes give undefined, which means no cut.
   */
  protected readonly zoomRange = linkedSignal<readonly FixDto[], TimeWindow | undefined>({
    source: this.fixes,
    computation: (fixes, previous) => initialWindow(fixes, this.sessionService.activeZoomRange() ?? previous?.value),
  });
  /**
   * Has a value even when nothing is zoomed, because the compared sessions need bounds: they are
   * cut to the time of this session.
   */
  private readonly shownWindow = computed((): TimeWindow => this.zoomRange() ?? windowOf(this.session()));
  protected readonly sessionKeyWithZoom = computed(() =>
    [sessionKey(this.session()), this.shownWindow().start, this.shownWindow().end].join('_'),
  );

  /**
   * The order of these fields matters: the comparison takes `shownWindow`, and the modes take the
   * comparison's selected keys, so each must exist before the next is built.
   */
  protected readonly comparison = new Comparison(this.session, this.sessions, this.shownWindow);
  protected readonly modes = new ViewModes(this.fixes, this.comparison.selectedKeys);
  /**
   * Must be created while the component is constructed, because it injects a service. Its cache of
   * paths lasts as long as this view.
   */
  private readonly loader = new TrackLoader();

  protected readonly tracks = signal<CollarTrack[]>([]);
  protected readonly evalLines = signal<DriftLine[]>([]);
  protected readonly pathsLoading = signal(false);
  protected readonly playheadDateLabel = computed(() => timeText(this.modes.playhead.time() ?? NaN));

  /**
   * Has the same shape as a compared session, so that the map's lists and the path requests can
   * treat both alike.
   */
  private readonly own = computed((): ShownSession => ({
    session: this.session(),
    color: ownColor,
    fixes: this.fixes(),
  }));

  protected readonly mapPositions = computed(
    () => {
      // Makes a cut copy for the map alone. The path requests take the uncut fixes, because the
      // loader cuts them to each calibration instead.
      const cut = (shown: ShownSession, window?: TimeWindow) => ({ ...shown, fixes: fixesWithin(shown.fixes, window) });
      const compared = this.comparison.chosen().map((shown) => cut(shown, this.shownWindow()));
      return fixLists(cut(this.own(), this.zoomRange()), this.modes.evaluation.skippedTimes(), compared);
    },
    { equal: areFixListsEqual },
  );

  /** Running work reports several times a second; the paths are loaded again only when it takes another step. */
  private readonly loadTrigger = computed(() =>
    JSON.stringify([
      this.sessionKeyWithZoom(),
      this.fixes().length,
      [...this.modes.evaluation.skippedTimes()],
      this.comparison.chosen().map(({ session, fixes }) => [sessionKey(session), fixes.length]),
      this.status().stage,
      this.status().calibrationId,
    ]),
  );

  constructor() {
    effect((onCleanup) => {
      // The effect's only dependency. The key is a string, so new records with the same content
      // give an equal key and start no load.
      this.loadTrigger();
      const load = new AbortController();
      // `loadPaths` reads many signals before its first await. Tracked, they would restart the
      // load with every new status record.
      untracked(() => void this.loadPaths(load.signal));
      onCleanup(() => load.abort());
    });
  }

  /**
   * Plays within the zoom window, or from the first to the last fix without one. Does nothing as
   * long as there is neither.
   */
  protected startTrackplayAt(time: number): void {
    const window = this.zoomRange() ?? this.anchorTimes();
    if (window) this.modes.startTrackplayAt(time, toSpan(window));
  }

  /**
   * The left-out times are read once, before the wait, so that the drift lines belong to the same
   * choice as the paths. Only this session's request carries them; compared paths are corrected
   * with all their fixes.
   */
  private async loadPaths(abort: AbortSignal): Promise<void> {
    const skippedTimes = this.modes.evaluation.skippedTimes();
    const requests = [
      ...this.comparison.chosen().map((shown) => ({ ...shown, isCompare: true, window: this.shownWindow() })),
      { ...this.own(), isCompare: false, window: this.zoomRange(), skippedTimes },
    ];
    this.pathsLoading.set(true);
    // A single failed request rejects the whole load, which then empties the tracks instead of
    // leaving old ones on the map.
    const tracks = await this.loader.load(requests, abort).catch((error: unknown) => {
      console.error('Error loading dead reckoning paths:', error);
      return [];
    });
    // A newer load may already be running and owns the signals now. `pathsLoading` stays true for
    // it, and the newer load clears it.
    if (abort.aborted) return;

    const skipped = fixesWithin(this.fixes(), this.zoomRange()).filter((fix) => skippedTimes.has(fix.acquisitionTime));
    this.tracks.set(tracks);
    // The loader gives no track for a session without a path, so the own track may be absent and
    // there is nothing to measure the drift against.
    this.evalLines.set(calculateEvalLines(skipped, tracks.find(({ isCompare }) => !isCompare)?.lines ?? []));
    this.pathsLoading.set(false);
  }
}
