import { InjectionToken } from '@angular/core';
import type * as L from 'leaflet';
import type { MapType } from '../library/map-types';

export interface FeatureLayerEntry {
  key: string;
  label: string;
  /** Shown on the map. */
  checked: boolean;
  /** Percent. */
  transparency?: number;
}

export interface LegendEntry {
  label?: string;
  /** The swatch, in Base64. */
  imageData?: string;
  contentType?: string;
  width?: number;
  height?: number;
}

export interface LayerLegend {
  entries: LegendEntry[];
  /** The layer's default transparency, in percent. */
  transparency?: number;
}

export interface BaseTileOption {
  key: string;
  label: string;
}

export type BasemapProvider = 'tarvola' | 'esri';
export type BasemapChoice = { provider: 'esri'; tile: string } | { provider: 'tarvola'; mapType: MapType };

/** A source of further base maps and of feature layers. Members that answer its state must read signals. */
export interface ExternalMapLayersService {
  setMap(map: L.Map): void;
  reset(map: L.Map): void;

  layers(): readonly FeatureLayerEntry[];
  baseTileOptions(): readonly BaseTileOption[];
  /** False hides every control of the provider. */
  available?(): boolean;
  authenticated?(): boolean;
  username?(): string | null | undefined;
  canAddLayers?(): boolean;
  provider?(): BasemapProvider;
  activeBaseTileKey?(): string | null | undefined;

  setBasemap(choice: BasemapChoice): void;
  toggle(key: string, checked: boolean): void;
  legend?(key: string): Promise<LayerLegend>;
  setLayerTransparency?(key: string, percent: number): void;
  focusLayer?(key: string): void;
  removeLayer?(key: string): void;
  addLayers?(): void;
  login?(): void;
  logout(): void;
}

/** Optional: every map works without it. */
export const EXTERNAL_MAP_LAYERS_SERVICE = new InjectionToken<ExternalMapLayersService>('EXTERNAL_MAP_LAYERS_SERVICE');

export function isProviderAvailable(provider: ExternalMapLayersService | null): boolean {
  return provider !== null && provider.available?.() !== false;
}
