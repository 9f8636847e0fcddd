/*
 * Creates a Leaflet map in its container and hands it to the shared map services, which do the
 * drawing. This goes in stages: after the first render the plugins load and the map is created,
 * then it waits for the preferences, and once attached it lets the effects pass on popups and
 * positions. Those effects act only while this map is the service's current one. Destruction
 * undoes the stages that were reached, with the services letting go before the map itself is
 * removed.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import * as L from 'leaflet';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { acrossDateLine } from '../library/items/date-line';
import type { MapPositionsList, SpeciesMap } from '../library/items/map-positions-list';
import type { PopupCustomizer } from '../library/map-marker.service';
import { MapService } from '../library/map.service';
import { DrawingManagerService } from '../shared/drawing-manager.service';
import { EXTERNAL_MAP_LAYERS_SERVICE } from '../shared/external-map-layers';
import { loadMapPlugins } from '../shared/load-map-plugins';
import { VirtualFenceService } from '../virtual-fence/virtual-fence.service';
import { removeMap } from './remove-map';

/** The one map view. It fills its parent, which needs a height, and keeps the map service in step with its inputs. */
@Component({
  selector: 'bm-base-map',
  imports: [MatProgressSpinnerModule],
  templateUrl: './base-map.component.html',
  styleUrl: './base-map.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BaseMapComponent {
  readonly mapPositions = input<readonly MapPositionsList[]>([]);
  readonly speciesMap = input<SpeciesMap>();
  readonly loading = input(false);
  /** The map waits for them, and takes them only once. */
  readonly userPreferences = input<UserPreferencesDto | null>();
  readonly isVirtualFenceEnabled = input(false, { transform: booleanAttribute });
  /** Leaves the drawing to the track playback. */
  readonly isAnimationPlayActive = input(false);
  readonly shouldResetMapZoom = input(true);
  readonly popupCustomizer = input<PopupCustomizer>();

  protected readonly drawingMode = inject(DrawingManagerService).activeDrawingMode;
  private readonly mapService = inject(MapService);
  private readonly virtualFenceService = inject(VirtualFenceService);
  private readonly externalLayers = inject(EXTERNAL_MAP_LAYERS_SERVICE, { optional: true });
  private readonly destroyRef = inject(DestroyRef);
  private readonly container = viewChild.required<ElementRef<HTMLElement>>('container');

  /**
   * Computed once for a set of positions, so that drawing, focusing and playback work on the same
   * tracks.
   */
  private readonly tracks = computed(() => acrossDateLine(this.mapPositions()));
  /**
   * Set once the map exists, while attachedMap follows when the services have it too. In between,
   * the map waits for the preferences.
   */
  private readonly createdMap = signal<L.Map | undefined>(undefined);
  private readonly attachedMap = signal<L.Map | undefined>(undefined);
  /**
   * A plain field and not a signal, so writing it inside the effect does not trigger the effect
   * again.
   */
  private wasAnimationPlayActive = false;

  constructor() {
    // The container must be in the page before Leaflet can use it, and it is not yet there while
    // the constructor runs.
    afterNextRender(() => void this.createMap());
    effect(() => {
      const map = this.createdMap();
      const preferences = this.userPreferences();
      if (map && preferences && !this.attachedMap()) untracked(() => this.attach(map, preferences));
    });
    // Reads the current map as well, so the customizer is put back into the shared marker service
    // when this map becomes current again after another one.
    effect(() => {
      if (this.isCurrent()) this.mapService.mapMarkerService.popupCustomizer = this.popupCustomizer();
    });
    effect(() => {
      // While a load runs nothing is redrawn, and the earlier positions stay on the map until the
      // new ones are there.
      if (!this.isCurrent() || this.loading()) return;
      if (this.isAnimationPlayActive()) this.leaveToPlayback();
      else this.displayPositions();
    });
  }

  /** Not while the map of a dialog lies over this one. */
  private isCurrent(): boolean {
    // The first test matters before attachment: without it, undefined on both sides would count as
    // a match.
    return this.attachedMap() !== undefined && this.attachedMap() === this.mapService.mapInstance();
  }

  private async createMap(): Promise<void> {
    await loadMapPlugins();
    // The component can go while the plugins load. Creating a map then would leave one that nobody
    // removes.
    if (this.destroyRef.destroyed) return;
    const container = this.container().nativeElement;
    const map = L.map(container, this.mapService.options);
    // Stays empty until an outside layer brings its credits.
    map.attributionControl.setPrefix(false);
    // The map library itself notices only when the window changes its size.
    const observer = new ResizeObserver(
      () => container.clientWidth > 0 && map.invalidateSize({ debounceMoveend: false }),
    );
    // Observing also reports the present size once. A hidden container has width 0 and is passed
    // over, so the map keeps its last real size until it shows again.
    observer.observe(container);
    // The order counts: the observer stops first, so that it cannot resize a removed map, and the
    // services are detached while the map still works.
    this.destroyRef.onDestroy(() => {
      observer.disconnect();
      this.detach();
      removeMap(map);
    });
    this.createdMap.set(map);
  }

  private attach(map: L.Map, preferences: UserPreferencesDto): void {
    // The container may have changed its size while the map waited for the preferences, so it is
    // measured again before the service sets the view.
    map.invalidateSize();
    this.mapService.set(map, preferences);
    if (this.isVirtualFenceEnabled()) this.virtualFenceService.setMap(map);
    this.externalLayers?.setMap(map);
    // Comes last because it makes isCurrent true and so starts the effects, which need services
    // that already know the map.
    this.attachedMap.set(map);
  }

  private detach(): void {
    const map = this.attachedMap();
    // Undefined when the component goes before the preferences came. The services never got this
    // map then, and there is nothing to take back.
    if (!map) return;
    this.virtualFenceService.destroyMap(map);
    this.mapService.reset(map);
    this.externalLayers?.reset(map);
  }

  private leaveToPlayback(): void {
    // Clears the map on entering the playback and not on later runs, which merely hand over
    // changed tracks. displayPositions lowers the flag again, so the next playback starts with a
    // reset too.
    if (!this.wasAnimationPlayActive) untracked(() => this.mapService.softReset(true));
    this.wasAnimationPlayActive = true;
    this.mapService.setMapPositions(this.tracks());
  }

  /** Both calls read the selection, so that a focus request from elsewhere runs this again. */
  private displayPositions(): void {
    this.wasAnimationPlayActive = false;
    this.mapService.displayPositions(this.tracks(), this.speciesMap(), this.shouldResetMapZoom());
    this.mapService.focusRequestedItem(this.tracks());
  }
}
