/*
 * Lets several Leaflet maps share one set of position layers by moving the layers to whichever map
 * is current. A caller attaches a map with set, hands over positions with displayPositions and
 * detaches the map with reset; the switch itself happens in makeCurrent. Layer switches go through
 * changeLayers, which writes them into the current map's preferences, shows or removes the layers
 * and repaints. Selections end in setSelectedMapItem, which keeps the signal, the canvas and the
 * popup in step. The preferences are a plain object, so code that must react to them reads
 * layerChanges.
 */
import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import * as L from 'leaflet';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { MobileService } from '#web/core/services/mobile.service';
import { LayoutResizeEventService } from '#web/shared/layout/layout-resize-event.service';
import { DrawingManagerService } from '../shared/drawing-manager.service';
import { MapCoversService } from './covers/map-covers.service';
import { fitToPositions } from './fit-to-positions';
import type { MapPositionsList, SpeciesMap } from './items/map-positions-list';
import { MapBaseLayersService } from './map-base-layers.service';
import { MapDistanceMeasurementService } from './map-distance-measurement.service';
import { MapMarkerService } from './map-marker.service';
import { createPanes, mapOptions, placeControls } from './map-options';
import { layerPreferences, type MapLayerId, workingPreferences } from './map-preferences';
import type { MapType } from './map-types';
import { PositionLayers } from './position-layers';

type ItemId = number | null | undefined;

/** Icons get the sizes of a new zoom once the map has been still for this long. */
const iconRedrawDelay = 300;

/** What is drawn and selected on the current map: of all attached maps, the one attached last. */
@Injectable({ providedIn: 'root' })
export class MapService {
  readonly mapMarkerService = inject(MapMarkerService);
  readonly covers = inject(MapCoversService);
  private readonly baseLayers = inject(MapBaseLayersService);
  private readonly distanceMeasurement = inject(MapDistanceMeasurementService);
  private readonly drawingManager = inject(DrawingManagerService);
  private readonly mobileService = inject(MobileService);

  readonly options = mapOptions;
  /**
   * The same map as the plain map field, but as a signal. It is set last in makeCurrent, so
   * whoever reacts to it finds the layers and preferences already switched.
   */
  readonly mapInstance = signal<L.Map | undefined>(undefined);
  readonly selectedMapItemId = signal<number | undefined>(undefined);
  readonly requestedFocusItemId = signal<number | undefined>(undefined);
  /** Rises whenever the layer switches in `userPreferences` may have changed. */
  readonly layerChanges = signal(0);

  map?: L.Map;
  /** The current map's working copy. */
  userPreferences?: UserPreferencesDto;

  private readonly positions = new PositionLayers(this.mapMarkerService, {
    // A function rather than a value, because the drawing mode has to be read at the moment of the
    // click.
    interceptsClicks: () => !this.drawingManager.activeDrawingMode(),
    onClusterClick: ({ source }) => this.selectItem(source.id),
    // A second click on the selected track deselects it, whereas clicks on clusters and points
    // only ever select.
    onTrackClick: ({ source }) =>
      this.setSelectedMapItem(source.id === this.selectedMapItemId() ? undefined : source.id),
    onPointClick: ({ item, index }, latlng) => {
      // Selecting comes first, since it closes the old popup when the item changes. Done after the
      // popup field is replaced, it would close the new popup instead.
      this.selectItem(item.source.id);
      const content = this.mapMarkerService.markerPopup(item.source.name, item.positions[index]);
      this.positionPopup = L.popup(latlng, { content });
      this.map?.openPopup(this.positionPopup);
    },
  });

  readonly layers = {
    /** The fence service fills it and puts it on its map. */
    polygons: L.featureGroup(),
    markers: this.positions.markers,
    lightCondition: this.positions.lightCondition,
    unifiedCanvas: this.positions.unifiedCanvas,
  };

  /** In the order of attaching. */
  private readonly attachedPreferences = new Map<L.Map, UserPreferencesDto>();
  /**
   * setMapLayers runs each time a map becomes current, so this remembers which maps already have
   * their scale bar. Being weak, it doesn't keep a discarded map in memory.
   */
  private readonly scaleBarMaps = new WeakSet<L.Map>();
  /**
   * The lists that zooming fits to. They can differ from what is drawn, after setMapPositions or
   * softReset(true).
   */
  private mapPositions: readonly MapPositionsList[] = [];
  private positionPopup?: L.Popup;
  private redrawTimer?: ReturnType<typeof setTimeout>;

  /**
   * Kept as one object because makeCurrent must pass Leaflet's off the very functions that it gave
   * to on.
   */
  private readonly mapListeners: L.LeafletEventHandlerFnMap = {
    preclick: ({ latlng }) => {
      // Leaflet fires preclick before click. Without the hit test, a click on the selected track
      // would first deselect it here, and onTrackClick would then find nothing selected and select
      // it again.
      if (this.drawingManager.activeDrawingMode() || this.positions.canvas?.hasHitAt(latlng)) return;
      this.setSelectedMapItem(undefined);
    },
    zoomend: () => {
      // Each further zoom restarts the wait, so a quick series of zooms ends in one redraw.
      clearTimeout(this.redrawTimer);
      this.redrawTimer = setTimeout(() => this.redraw(), iconRedrawDelay);
    },
  };

  constructor() {
    inject(LayoutResizeEventService)
      .resizeEndedEvent$.pipe(takeUntilDestroyed())
      .subscribe(() => this.refreshMap());
  }

  /** Whether the positions show as dots or as light-condition icons. */
  get areGpsLayersShown(): boolean {
    return Boolean(this.userPreferences?.showMarkers || this.userPreferences?.mapLightConditionIconToggle);
  }

  set(map: L.Map, preferences: UserPreferencesDto): void {
    // A new map starts empty, so that its first positions are fitted to it.
    this.positions.clear();
    // A Map keeps the place of a key that is set again. Deleting it first moves a map that is
    // attached anew to the end, where reset looks for the latest.
    this.attachedPreferences.delete(map);
    this.attachedPreferences.set(map, workingPreferences(preferences));
    createPanes(map);
    placeControls(map, this.mobileService.isOn());
    this.covers.attach(map);
    this.makeCurrent(map);
  }

  /** Detaches one map, or all of them. */
  reset(map?: L.Map): void {
    if (map) this.attachedPreferences.delete(map);
    else this.attachedPreferences.clear();
    // Detaching a map in the background only forgets its preferences; the current map stays as it
    // is.
    if (map && map !== this.map) return;

    // With A and then B attached, reset(B) makes A current again, with A's own preferences.
    // Without an argument the list is already empty and no map remains.
    const remaining = [...this.attachedPreferences.keys()].at(-1);
    if (!remaining) {
      this.mapMarkerService.popupCustomizer = undefined;
      this.baseLayers.clearBaseLayers();
      this.layers.polygons.remove();
      this.softReset();
    }
    this.makeCurrent(remaining);
  }

  /** Clears the drawn positions, but not the fences. */
  softReset(keepPositions = false): void {
    this.setSelectedMapItem(undefined);
    this.positions.clear();
    // With keepPositions the lists survive, so resetZoom can still fit the view to them while
    // nothing is drawn.
    if (!keepPositions) this.mapPositions = [];
  }

  setMapLayers(): void {
    const { map, userPreferences } = this;
    if (!map || !userPreferences) return;
    this.baseLayers.clearBaseLayers();
    this.baseLayers.restoreFromPreferences();
    if (userPreferences.scaleBar && !this.scaleBarMaps.has(map)) {
      L.control.scale().addTo(map);
      this.scaleBarMaps.add(map);
    }
    // Changes no switch, but puts the position layers on the map, repaints them and raises
    // layerChanges.
    this.changeLayers({});
  }

  setMapType(type: MapType): void {
    this.baseLayers.setMapType(type);
  }

  /** The view is fitted to the first positions, and from then on is the user's. */
  displayPositions(lists: readonly MapPositionsList[] | undefined, speciesMap?: SpeciesMap, resetZoom = true): void {
    if (!lists?.length) {
      this.softReset();
      return;
    }
    // Read before display, which fills the layers. Lists without positions leave the layers empty,
    // so the fit waits for the first list that has some.
    const wasEmpty = this.positions.isEmpty;
    this.mapPositions = lists;
    this.positions.display(lists, speciesMap, this.userPreferences ?? workingPreferences({}));
    // Keeps the selection if its item is still listed and drops it otherwise. It must follow
    // display, which may have made a new canvas that doesn't know the selected track yet.
    this.setSelectedMapItem(lists.find(({ id }) => id === this.selectedMapItemId())?.id);
    if (resetZoom && wasEmpty && !this.positions.isEmpty) this.resetZoomToPositions();
  }

  /** Notes the positions for fitting without drawing them, as during playback. */
  setMapPositions(lists: readonly MapPositionsList[]): void {
    this.mapPositions = lists;
  }

  toggleMapLayer(id: MapLayerId, on: boolean): void {
    this.changeLayers({ [layerPreferences[id]]: on });
  }

  toggleClustering(on: boolean): void {
    this.toggleMapLayer('clustering', on);
  }

  toggleGpsLayers(on: boolean): void {
    // Switching off takes the light-condition icons along, as areGpsLayersShown would otherwise
    // stay true. Switching on leaves them as they were.
    const lightConditions = on ? {} : { mapLightConditionIconToggle: false };
    this.changeLayers({ showMarkers: on, showTracks: on, tracksArrows: on, ...lightConditions });
  }

  setSelectedMapItem(id: ItemId): void {
    // The popup of a position goes with its item.
    if (this.selectedMapItemId() !== (id ?? undefined)) this.positionPopup?.close();
    this.selectedMapItemId.set(id ?? undefined);
    this.positions.canvas?.setSelectedTrack(id ?? undefined);
  }

  selectItem(id: ItemId): void {
    // Null, undefined and 0 leave the selection alone; to deselect, call setSelectedMapItem.
    if (id) this.setSelectedMapItem(id);
  }

  focusItem(id: ItemId): void {
    this.selectItem(id);
    this.zoomToItem(id);
  }

  /** Selects the item now, and zooms to it when its positions have arrived. */
  requestFocusItem(id: ItemId): void {
    if (id) this.requestedFocusItemId.set(id);
    this.selectItem(id);
  }

  clearRequestedFocusItem(): void {
    this.requestedFocusItemId.set(undefined);
  }

  focusRequestedItem(lists: readonly MapPositionsList[]): void {
    const id = this.requestedFocusItemId();
    // If another item was selected in the meantime, the request is dropped, so that the view
    // doesn't jump away from it.
    if (id !== this.selectedMapItemId()) {
      this.clearRequestedFocusItem();
    } else if (lists.some((list) => list.id === id && list.positions.length > 0)) {
      // Cleared before focusing, so later updates of the same item don't zoom again. Until then, a
      // request for item 7 survives lists in which 7 is absent or has no positions.
      this.clearRequestedFocusItem();
      this.focusItem(id);
    }
  }

  zoomToItem(id: ItemId): void {
    if (id) this.resetZoomToPositions(id);
  }

  resetZoom(): void {
    this.resetZoomToPositions();
  }

  resetZoomToPositions(id?: number): void {
    const lists = this.mapPositions.filter((list) => id === undefined || list.id === id);
    if (this.map) fitToPositions(this.map, this.covers, lists);
  }

  refreshMap(): void {
    // Leaflet remembers the size of its container and has to be told to measure it again after the
    // layout has changed.
    this.map?.invalidateSize();
  }

  /** For the click handlers of other layers: true when a position or track took the click, which they then drop. */
  handleCanvasHitUnderFeatureClick(latlng: L.LatLng, event: L.LeafletMouseEvent): boolean {
    return this.positions.canvas?.resolveClick(latlng, event) ?? false;
  }

  onLeftSidebarToggle(hidden: boolean): void {
    if (this.map) placeControls(this.map, hidden);
  }

  /**
   * Takes layers and listeners off the old map before the field is overwritten, because afterwards
   * nothing here refers to that map. The base layers get the new map and preferences before
   * setMapLayers restores them. With undefined, the helpers are detached and setMapLayers returns
   * at once.
   */
  private makeCurrent(map: L.Map | undefined): void {
    clearTimeout(this.redrawTimer);
    this.positions.hide();
    this.map?.off(this.mapListeners);
    this.map = map?.on(this.mapListeners);
    this.userPreferences = map && this.attachedPreferences.get(map);
    this.mapMarkerService.initialize(map);
    this.distanceMeasurement.initialize(map);
    this.baseLayers.initialize(map, this.userPreferences);
    this.setMapLayers();
    this.mapInstance.set(map);
  }

  private changeLayers(changes: UserPreferencesDto): void {
    if (!this.map || !this.userPreferences) return;
    // Changes the attached working copy in place, so the switches are still there when this map
    // becomes current again later.
    Object.assign(this.userPreferences, changes);
    this.positions.show(this.map, this.userPreferences);
    this.redraw();
    this.layerChanges.update((count) => count + 1);
  }

  private redraw(): void {
    // A repaint from elsewhere makes a pending one after a zoom superfluous.
    clearTimeout(this.redrawTimer);
    if (this.userPreferences) this.positions.redraw(this.userPreferences);
  }
}
