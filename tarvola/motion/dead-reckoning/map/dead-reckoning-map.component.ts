/*
 * Turns its inputs into Leaflet layers through effects, and sends clicks and map movements back as
 * outputs. Everything hangs on the map signal: without a map the effects that draw or fit return
 * early, and with one the layer makers are built once and shared. Paths and drift lines are
 * removed and drawn anew when their inputs change, while a single playback layer is reused, so a
 * moving playhead does not redraw the paths.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import * as L from 'leaflet';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { BaseMapComponent } from '#web/map/base-map/base-map.component';
import { isLocated, type MapPositionsList } from '#web/map/library/items/map-positions-list';
import type { PopupCustomizer } from '#web/map/library/map-marker.service';
import { completeMapPreferences } from '#web/map/library/map-preferences';
import { MapService } from '#web/map/library/map.service';
import { MapToolbarComponent } from '#web/map/panels/map-toolbar/map-toolbar.component';
import type { CompareOption } from '#web/map/panels/nearby-animals/nearby-animals.component';
import { DrawingManagerService } from '#web/map/shared/drawing-manager.service';
import type { TimeWindow } from '../../time/time-span';
import type { CollarTrack } from '../geometry/collar-track';
import type { DriftLine } from '../geometry/path-line';
import { calculateSpeedThresholds } from '../geometry/speed-classes';
import { fixPopupExtras } from './fix-popup';
import { infoText } from './info-text';
import { pathPane, toLatLng } from './map-look';
import { PathLayers } from './path-layers';
import { PlaybackLayer } from './playback/playback-layer';

/**
 * Measured on the screen, so the reach around a fix is the same at every zoom level.
 */
const nearFixPixels = 10;

/** Draws what the results view hands it: fixes, paths, drift lines and the playback. */
@Component({
  selector: 'desktop-dead-reckoning-map',
  imports: [BaseMapComponent, MapToolbarComponent],
  templateUrl: './dead-reckoning-map.component.html',
  styleUrl: './dead-reckoning-map.component.scss',
  host: { '(click)': 'onPopupButton($event)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningMapComponent {
  readonly isLoading = input(false);
  /** Names the session and time window; the map fits itself once to each. */
  readonly sessionKey = input<string>();
  /** The selected session's list comes first. */
  readonly mapPositions = input<readonly MapPositionsList[]>([]);
  readonly tracks = input<readonly CollarTrack[]>([]);
  readonly evalLines = input<readonly DriftLine[]>([]);
  readonly evalActive = input(false);
  /**
   * Acquisition times exactly as the fixes carry them. They are compared as strings, so another
   * notation of the same instant would not match.
   */
  readonly skippedTimes = input<ReadonlySet<string>>(new Set());
  readonly anchorTimes = input<TimeWindow>();
  readonly speedHeatmapActive = input(true);
  readonly deadReckoningPathActive = input(true);
  readonly compareOptions = input<readonly CompareOption[]>([]);
  readonly selectedCompareKeys = input<readonly string[]>([]);
  /**
   * Milliseconds since 1970; undefined means that no playback is shown.
   */
  readonly playheadTime = input<number>();
  readonly userPreferences = input<UserPreferencesDto | null>();

  readonly evalToggled = output<boolean>();
  readonly gpsPositionsToggled = output<boolean>();
  readonly deadReckoningPathToggled = output<boolean>();
  readonly speedHeatmapToggled = output<boolean>();
  readonly compareSelectionChanged = output<string[]>();
  /**
   * Carries the fix's acquisition time as text, in the form that the skipped times use.
   */
  readonly positionSkipToggled = output<string>();
  /**
   * In milliseconds, whether it comes from a click on a path or from a popup's play button.
   */
  readonly pathTimeClicked = output<number>();
  readonly mapBoundsChanged = output<L.LatLngBounds>();

  private readonly mapService = inject(MapService);
  private readonly drawingManager = inject(DrawingManagerService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly infoText = infoText;
  protected readonly computedUserPreferences = computed(() => completeMapPreferences(this.userPreferences()));
  /**
   * Compared with undefined and not tested for truth, so a playhead at 0 would count as playback
   * too.
   */
  protected readonly isGhostMode = computed(() => this.playheadTime() !== undefined);
  /**
   * Becomes true again with each new session key, and false once the map has been fitted. Later
   * changes under the same key leave the user's view alone.
   */
  protected readonly shouldResetMapZoom = linkedSignal({ source: this.sessionKey, computation: () => true });

  /** Stays ours while the map of a dialog is the service's current one. */
  private readonly map = linkedSignal<L.Map | undefined, L.Map | undefined>({
    source: this.mapService.mapInstance,
    // A map outside this component's element is ignored, and so is the service having none; the
    // previous map then stays.
    computation: (current, previous) =>
      current && this.host.contains(current.getContainer()) ? current : previous?.value,
  });

  /**
   * Being computed, this runs once for each map, so the effects share one pane and one playback
   * layer. The listeners run later, on pointer events: they read the current state without making
   * it a dependency that would rebuild the layers.
   */
  private readonly layers = computed(() => {
    const map = this.map();
    if (!map) return undefined;
    const pathLayers = new PathLayers(map, {
      yieldsAt: (event) => Boolean(this.drawingManager.activeDrawingMode()) || this.isNearGpsPosition(map, event),
      onYieldedClick: (event) => this.mapService.handleCanvasHitUnderFeatureClick(event.latlng, event),
      onTimeClick: (time) => this.pathTimeClicked.emit(time),
    });
    return { map, pane: map.createPane(pathPane), pathLayers, playback: new PlaybackLayer() };
  });

  /** All shown collars share one scale. */
  private readonly speedThresholds = computed(() =>
    this.speedHeatmapActive() ? calculateSpeedThresholds(this.tracks().flatMap(({ segments }) => segments)) : undefined,
  );

  /**
   * An arrow function, so that it keeps its component when it is handed on as a value.
   */
  protected readonly popupCustomizer: PopupCustomizer = (position, html) => {
    if (this.isGhostMode() || !position.acquisitionTime) return html;
    // A fix counts as compared when its object is not in the first list. The test is by identity,
    // so a copy of a selected fix would count as compared. In evaluation mode no fix does.
    const extras = fixPopupExtras(position.acquisitionTime, {
      isCompared: !this.evalActive() && !this.mapPositions().at(0)?.positions.includes(position),
      anchorTimes: this.anchorTimes(),
      skippedTimes: this.skippedTimes(),
      evalLines: this.evalLines(),
    });
    return html + extras;
  };

  constructor() {
    effect((onCleanup) => {
      const map = this.map();
      if (!map) return;
      const report = () => this.mapBoundsChanged.emit(map.getBounds());
      map.on('moveend', report);
      // The event only tells of later movements, so the first bounds are reported by hand.
      report();
      onCleanup(() => map.off('moveend', report));
    });
    effect(() => this.stackPane());
    // The cleanup runs before the next drawing and on destruction, so old layers never pile up
    // under new ones.
    effect((onCleanup) => {
      const drawn = this.drawPaths();
      onCleanup(() => drawn.forEach((layer) => layer.remove()));
    });
    effect(() => this.drawPlayback());
    effect(() => this.fitOnce());
  }

  /**
   * The popup's buttons come from an HTML string and have no handlers of their own, so one
   * listener on the host looks for them. Clicks elsewhere find no button and end here.
   */
  protected onPopupButton({ target }: Event): void {
    const button = target instanceof Element ? target.closest<HTMLElement>('.fix-actions button') : null;
    const time = button?.dataset['time'];
    if (!time) return;
    this.map()?.closePopup();
    // Skipping passes the text on unchanged, because it has to match the skipped times. Playing
    // needs a number, so a time that cannot be parsed is dropped.
    if (button.dataset['action'] === 'skip') this.positionSkipToggled.emit(time);
    else if (Number.isFinite(Date.parse(time))) this.pathTimeClicked.emit(Date.parse(time));
  }

  /** Over the canvas of the fixes, but under their clusters, which have to stay clickable. */
  private stackPane(): void {
    this.mapService.layerChanges();
    const hasClusters = this.mapService.userPreferences?.positionsClustering && this.mapService.areGpsLayersShown;
    // Both values lie between Leaflet's marker pane at 600 and its tooltip pane at 650, so the
    // hover tooltip stays above the paths.
    this.layers()?.pane.style.setProperty('z-index', hasClusters ? '615' : '625');
  }

  private drawPaths(): L.Layer[] {
    const layers = this.layers();
    if (!layers) return [];
    // Reads the ghost mode and not the playhead itself, so the paths are redrawn when playback
    // starts or ends, not at each step.
    const look = { speedThresholds: this.speedThresholds(), isFaded: this.isGhostMode() };
    // A hidden path gives an empty group instead of an early return, because the drift lines are
    // still drawn.
    const paths = layers.pathLayers.paths(this.deadReckoningPathActive() ? this.tracks() : [], look);
    return [paths.addTo(layers.map), layers.pathLayers.drift(this.evalLines()).addTo(layers.map)];
  }

  private drawPlayback(): void {
    const layers = this.layers();
    const playhead = this.playheadTime();
    // Reached without a map, and also when playback ends; only the second case has a layer to
    // remove.
    if (!layers || playhead === undefined) {
      layers?.playback.remove();
      return;
    }
    layers.playback.addTo(layers.map).show({
      tracks: this.tracks(),
      playhead,
      showsPath: this.deadReckoningPathActive(),
      speedThresholds: this.speedThresholds(),
    });
  }

  /** Not while loading: the paths are then still those of the previous window. */
  private fitOnce(): void {
    const map = this.map();
    // Returns without clearing the flag, so the effect tries again once loading is over.
    if (!map || !this.shouldResetMapZoom() || this.isLoading()) return;
    const pathPoints = this.tracks().flatMap(({ lines }) => lines.flat());
    // Without any path the fixes decide the view. If there are none either, the flag stays set and
    // the fit waits for data.
    const places = pathPoints.length > 0 ? pathPoints : this.fixes();
    if (places.length === 0) return;
    this.mapService.covers.fit(map, L.latLngBounds(places.map(toLatLng)), L.point(30, 30), { animate: false });
    // This effect also reads the flag, so setting it causes one more run, which ends at the check
    // above.
    this.shouldResetMapZoom.set(false);
  }

  private fixes() {
    return this.mapPositions().flatMap(({ positions }) => positions.filter(isLocated));
  }

  private isNearGpsPosition(map: L.Map, { containerPoint }: L.LeafletMouseEvent): boolean {
    // With the fixes hidden, or during playback, the path keeps the clicks that fall close to a
    // fix.
    if (this.isGhostMode() || !this.mapService.areGpsLayersShown) return false;
    return this.fixes().some(
      (fix) => map.latLngToContainerPoint(toLatLng(fix)).distanceTo(containerPoint) <= nearFixPixels,
    );
  }
}
