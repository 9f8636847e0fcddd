import { inject, Injectable, InjectionToken } from '@angular/core';
import * as L from 'leaflet';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { environment } from '#web/core/environment/environment';
import { type MapType, mapTypes } from './map-types';

/** Address of the base maps' tiles, with the placeholders `{type}`, `{z}`, `{x}` and `{y}`; empty for no base map. */
export const MAP_TILES_URL = new InjectionToken<string>('MAP_TILES_URL', { factory: () => environment.mapTilesUrl });

const tileOptions: L.TileLayerOptions = { updateWhenZooming: false, updateWhenIdle: true, keepBuffer: 4, maxZoom: 20 };
const retryDelay = 10_000;

/** The map library itself asks for each tile only once. */
function retry({ tile }: L.TileErrorEvent): void {
  const address = tile.src;
  setTimeout(() => tile.isConnected && (tile.src = address), retryDelay);
}

/** The four base maps, of which one lies on the current map. */
@Injectable({ providedIn: 'root' })
export class MapBaseLayersService {
  private readonly tilesUrl = inject(MAP_TILES_URL);
  /** Each map has its own, so that a page keeps its picture while a dialog's map is the current one. */
  private readonly layersByMap = new WeakMap<L.Map, Map<MapType, L.TileLayer>>();
  private map?: L.Map;
  private userPreferences?: UserPreferencesDto;

  initialize(map: L.Map | undefined, preferences: UserPreferencesDto | undefined): void {
    this.map = map;
    this.userPreferences = preferences;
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

  getInitialLayer(): L.TileLayer | undefined {
    return this.layers().get(mapTypes[this.userPreferences?.mapProvider ?? 0] ?? 'satellite');
  }

  restoreFromPreferences(): void {
    if (this.map) this.getInitialLayer()?.addTo(this.map);
  }

  clearBaseLayers(): void {
    for (const layer of this.layers().values()) layer.remove();
  }

  private layers(): ReadonlyMap<MapType, L.TileLayer> {
    if (!this.map || !this.tilesUrl) return new Map();
    const layer = (type: MapType) =>
      L.tileLayer(this.tilesUrl.replaceAll('{type}', type), tileOptions).on('tileerror', retry);
    const layers = this.layersByMap.get(this.map) ?? new Map(mapTypes.map((type) => [type, layer(type)]));
    this.layersByMap.set(this.map, layers);
    return layers;
  }
}
