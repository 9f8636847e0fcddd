/*
 * Holds the chosen layers and base map in signals that `EsriMapLayerService` and
 * `DrawnFeatureLayers` share. `append` gives new entries their key, and `change` replaces the
 * array instead of editing it, so readers of the signal notice. Neither of them saves: a change
 * outlives the page only once `persist` has run.
 */
import { Injectable, signal } from '@angular/core';
import type * as L from 'leaflet';
import type { BasemapProvider, FeatureLayerEntry } from '../../shared/external-map-layers';
import { EsriLayerStorage, type StoredFeatureLayer } from './esri-layer-storage';

export interface EsriLayerEntry extends FeatureLayerEntry, StoredFeatureLayer {}

/** What the user has chosen of ArcGIS, and the map that shows it. */
@Injectable({ providedIn: 'root' })
export class EsriLayerState {
  readonly layers = signal<readonly EsriLayerEntry[]>([]);
  readonly provider = signal<BasemapProvider>('tarvola');
  readonly activeBaseTileKey = signal<string | undefined>(undefined);
  /** Outlasts a sign-out, unlike the active key. */
  rememberedBaseTileKey?: string;
  map?: L.Map;

  find(key: string): EsriLayerEntry | undefined {
    return this.layers().find((entry) => entry.key === key);
  }

  /** Lists the layers that are not listed yet, and answers them. */
  append(records: readonly StoredFeatureLayer[]): EsriLayerEntry[] {
    // The key joins address and layer number: service `S` with layer 0 becomes `S_0`. Of two
    // records with the same key the later one counts.
    const byKey = new Map(records.map((record) => [`${record.serviceUrl}_${record.layerId}`, record]));
    const added = [...byKey].filter(([key]) => !this.find(key)).map(([key, record]) => ({ ...record, key }));
    if (added.length > 0) this.layers.update((layers) => [...layers, ...added]);
    return added;
  }

  change(key: string, changes: Partial<StoredFeatureLayer>): void {
    this.layers.update((layers) => layers.map((entry) => (entry.key === key ? { ...entry, ...changes } : entry)));
  }

  persist(): void {
    // The key is left out, as `append` builds it again. The remembered base map stands in while
    // none is active, so saving does not lose it.
    EsriLayerStorage.write({
      provider: this.provider(),
      baseTileKey: this.activeBaseTileKey() ?? this.rememberedBaseTileKey,
      featureLayers: this.layers().map(({ key: _key, ...record }) => record),
    });
  }
}
