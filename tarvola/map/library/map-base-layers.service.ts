import { inject, Injectable } from '@angular/core';
import type * as L from 'leaflet';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { BaseLayerSets } from './base-layer-sets';
import { type MapType, mapTypes } from './map-types';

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
  private readonly sets = inject(BaseLayerSets);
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
    return this.map ? this.sets.of(this.map) : new Map();
  }
}
