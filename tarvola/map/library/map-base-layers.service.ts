import { inject, Injectable } from '@angular/core';
import * as L from 'leaflet';
import GoogleMutant from 'leaflet.gridlayer.googlemutant/src/Leaflet.GoogleMutant.mjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { MAP_SCRIPT, MAP_TILES_URL } from './map-source';
import { type MapType, mapTypes } from './map-types';

const tileOptions: L.GridLayerOptions = { updateWhenZooming: false, updateWhenIdle: true, keepBuffer: 4, maxZoom: 20 };
const withoutLabels = [{ featureType: 'all', elementType: 'labels', stylers: [{ visibility: 'off' }] }];
const retryDelay = 10_000;

/** Neither the map library nor the provider's plug-in asks for a tile again. */
function retry({ target: tile }: Event): void {
  if (!(tile instanceof HTMLImageElement)) return;
  const address = tile.src;
  setTimeout(() => tile.isConnected && (tile.src = address), retryDelay);
}

/** The four base maps, of which one lies on the current map. */
@Injectable({ providedIn: 'root' })
export class MapBaseLayersService {
  private readonly tilesUrl = inject(MAP_TILES_URL);
  private readonly script = inject(MAP_SCRIPT);
  /** Each map has its own, so that a page keeps its picture while a dialog's map is the current one. */
  private readonly layersByMap = new WeakMap<L.Map, Map<MapType, L.Layer>>();
  private map?: L.Map;
  private userPreferences?: UserPreferencesDto;

  initialize(map: L.Map | undefined, preferences: UserPreferencesDto | undefined): void {
    this.map = map;
    this.userPreferences = preferences;
    // Only the capturing phase brings the errors of pictures to an element around them.
    map?.getPane('tilePane')?.addEventListener('error', retry, true);
  }

  reattach(map: L.Map): void {
    this.map = map;
  }

  setMapType(type: MapType): void {
    if (this.userPreferences) this.userPreferences.mapProvider = mapTypes.indexOf(type);
    if (this.map) this.layers().get(type)?.addTo(this.map);
    for (const [other, layer] of this.layers()) {
      if (other !== type) layer.remove();
    }
  }

  getInitialLayer(): L.Layer | undefined {
    return this.layers().get(mapTypes[this.userPreferences?.mapProvider ?? 0] ?? 'satellite');
  }

  restoreFromPreferences(): void {
    if (this.map) this.getInitialLayer()?.addTo(this.map);
  }

  clearBaseLayers(): void {
    for (const layer of this.layers().values()) layer.remove();
  }

  private layers(): ReadonlyMap<MapType, L.Layer> {
    if (!this.map) return new Map();
    const layers = this.layersByMap.get(this.map) ?? new Map(mapTypes.map((type) => [type, this.createLayer(type)]));
    this.layersByMap.set(this.map, layers);
    return layers;
  }

  private createLayer(type: MapType): L.Layer {
    if (this.tilesUrl) return L.tileLayer(this.tilesUrl.replaceAll('{type}', type), tileOptions);
    // Chosen and switched like any other, it stays empty until the script has come.
    const layer = L.layerGroup();
    const styles = type === 'satellite' ? withoutLabels : undefined;
    void this.script.promise.then(() => layer.addLayer(new GoogleMutant({ ...tileOptions, type, styles })));
    return layer;
  }
}
