/*
 * Turns lists of positions into rendered items and feeds the same items to a canvas and two
 * cluster layers. The owner calls display when the data changes, show when the map or the layer
 * switches change, and redraw when only the look does. None of these needs the others to have run:
 * data can be set without a map, and a redraw without a canvas does nothing. After clear, the next
 * display starts from nothing.
 */
import * as L from 'leaflet';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { CanvasLook } from './canvas/scene';
import { type CanvasListeners, UnifiedCanvasLayer } from './canvas/unified-canvas-layer';
import { ClusterLayer } from './items/cluster-layer';
import { lightConditionMarker, standardMarker } from './items/cluster-markers';
import { copiesOnMap } from './items/date-line';
import type { MapPositionsList, SpeciesMap } from './items/map-positions-list';
import { buildRenderedMapItem, type RenderedMapItem } from './items/rendered-map-item';
import type { MapMarkerService } from './map-marker.service';
import { canvasToggles, endpointColors } from './map-preferences';

interface PositionListeners extends CanvasListeners {
  onClusterClick(item: RenderedMapItem): void;
}

/** The layers that show the items' positions: the canvas, and the two kinds of clusters over it. */
export class PositionLayers {
  readonly markers: ClusterLayer;
  readonly lightCondition: ClusterLayer;
  /**
   * A lasting holder for the canvas: it can be handed out and put on a map once, while the canvas
   * inside comes and goes with the data.
   */
  readonly unifiedCanvas = L.featureGroup();
  /** Exists while something is displayed. */
  canvas?: UnifiedCanvasLayer;

  private renderedMapItems: RenderedMapItem[] = [];
  /**
   * Kept only to see whether display gets another species map object.
   */
  private speciesMap?: SpeciesMap;

  constructor(
    private readonly markerService: Pick<MapMarkerService, 'getAllIconSizes' | 'lightConditionIcon'>,
    private readonly listeners: PositionListeners,
  ) {
    const onClusterClick = (item: RenderedMapItem) => listeners.onClusterClick(item);
    this.markers = new ClusterLayer({ pane: 'clusterPane', markerAt: standardMarker, onClusterClick });
    this.lightCondition = new ClusterLayer({
      pane: 'clusterLightConditionPane',
      markerAt: (item, index) => lightConditionMarker(markerService, item, index),
      onClusterClick,
    });
  }

  /** Whether there is nothing to see. An item need not have any positions. */
  get isEmpty(): boolean {
    // True for an empty array as well, so no items at all also counts as empty.
    return this.renderedMapItems.every(({ positions }) => positions.length === 0);
  }

  /** Builds only the items whose list object, or the species map, is another than last time. */
  display(
    lists: readonly MapPositionsList[],
    speciesMap: SpeciesMap | undefined,
    preferences: UserPreferencesDto,
  ): void {
    const before = this.renderedMapItems;
    // Grouped by list object, because copiesOnMap can make several items from one list and they
    // must be reused together. Under another species map nothing is reusable, as the icons come
    // from it.
    const reusable = Map.groupBy(speciesMap === this.speciesMap ? before : [], ({ source }) => source);
    const items = lists.flatMap(
      (list) => reusable.get(list) ?? copiesOnMap(buildRenderedMapItem(list, speciesMap?.get(list.id)?.icon)),
    );
    this.speciesMap = speciesMap;
    // The same items in the same order leave the layers untouched. The length matters: going from
    // a, b, c to a, b passes the comparison item by item, and only the length shows that c has
    // gone.
    if (items.length === before.length && items.every((item, index) => item === before[index])) return;

    this.setItems(items);
    // One canvas serves until clear drops it; adding it to the group again has no effect.
    this.canvas ??= new UnifiedCanvasLayer(this.listeners);
    this.unifiedCanvas.addLayer(this.canvas);
    this.canvas.setData(items, this.look(preferences));
  }

  /** Puts the layers that the preferences ask for on the map, and takes the others off. */
  show(map: L.Map, preferences: UserPreferencesDto): void {
    const { showMarkers, mapLightConditionToggle } = canvasToggles(preferences);
    // Also run for layers that are already in the wanted state, so callers needn't know what is on
    // the map.
    const place = (layer: L.Layer, isShown: boolean | undefined) => (isShown ? layer.addTo(map) : layer.remove());
    place(this.unifiedCanvas, true);
    // A cluster layer needs both switches: clustering, and the kind of marker that it gathers.
    place(this.markers, preferences.positionsClustering && showMarkers);
    place(this.lightCondition, preferences.positionsClustering && mapLightConditionToggle);
  }

  hide(): void {
    for (const layer of [this.unifiedCanvas, this.markers, this.lightCondition]) layer.remove();
  }

  redraw(preferences: UserPreferencesDto): void {
    this.canvas?.redraw(this.look(preferences));
  }

  clear(): void {
    this.setItems([]);
    this.unifiedCanvas.clearLayers();
    // MapService hands the selected track to the canvas, so a selection has to be set again once
    // display has made the next one.
    this.canvas = undefined;
    this.speciesMap = undefined;
  }

  private setItems(items: RenderedMapItem[]): void {
    this.renderedMapItems = items;
    this.markers.setItems(items);
    this.lightCondition.setItems(items);
  }

  /**
   * Put together anew for each drawing, so that the icon sizes are those the marker service gives
   * at that moment.
   */
  private look(preferences: UserPreferencesDto): CanvasLook {
    return {
      toggles: canvasToggles(preferences),
      sizes: this.markerService.getAllIconSizes(),
      endpointColors: endpointColors(preferences),
    };
  }
}
