/*
 * Swaps the app's own base layer for an ArcGIS one and back. A choice is stored in the shared
 * layer state and then mounted, which takes our layer off the map, fetches a token and creates the
 * new layer. Each mount has its own object, and comparing it with the current one after a wait
 * tells whether the answer is still wanted. A refused token is renewed once per choice; a further
 * refusal, or a failure to create the layer, restores our own map and clears the stored choice.
 */
import { inject, Injectable } from '@angular/core';
import type * as L from 'leaflet';
import { memberOf } from '#web/shared/objects/member-of';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { BaseLayerSets } from '../../library/base-layer-sets';
import type { BaseTileOption } from '../../shared/external-map-layers';
import { EsriAccessTokenService } from '../auth/esri-access-token.service';
import { EsriLayerState } from './esri-layer-state';
import { basemapErrorText, VECTOR_BASEMAP_FACTORY } from './vector-basemap';

export const ARCGIS_BASEMAPS: readonly BaseTileOption[] = [
  { key: 'arcgis/streets', label: 'Streets' },
  { key: 'arcgis/navigation', label: 'Navigation' },
  { key: 'arcgis/topographic', label: 'Topographic' },
  { key: 'arcgis/imagery', label: 'Satellite' },
  { key: 'arcgis/terrain', label: 'Terrain' },
];

/** Keeps the chosen ArcGIS base map on the current map in place of our own, which comes back when it goes or fails. */
@Injectable({ providedIn: 'root' })
export class DrawnBasemap {
  private readonly state = inject(EsriLayerState);
  private readonly tokens = inject(EsriAccessTokenService);
  private readonly baseLayerSets = inject(BaseLayerSets);
  private readonly snackbar = inject(SnackbarService);
  private readonly createLayer = inject(VECTOR_BASEMAP_FACTORY);

  /** The latest mount; it has no layer while it waits. What an earlier one brings is dropped. */
  private mounted?: { replaced?: L.Layer; layer?: L.Layer };
  private hasRetried = false;

  choose(key: string): void {
    // Choosing the active map again does nothing, unless it is not mounted, for instance because
    // there was no map yet.
    if (key === this.state.activeBaseTileKey() && this.mounted) return;
    this.state.activeBaseTileKey.set(key);
    this.state.rememberedBaseTileKey = key;
    this.hasRetried = false;
    this.state.persist();
    void this.mount(key);
  }

  async mount(key: string): Promise<void> {
    // Has to come before the search below: it puts our layer back on the map, where the search
    // then finds it. Otherwise a change from one ArcGIS map to another would lose track of the
    // layer to restore.
    this.remove();
    const { map } = this.state;
    if (!map) return;
    const ours = [...this.baseLayerSets.of(map).values()].find((layer) => map.hasLayer(layer));
    // Leaflet's remove returns the layer itself, so this both takes ours off and keeps it for
    // later.
    const mount: { replaced?: L.Layer; layer?: L.Layer } = { replaced: ours?.remove() };
    this.mounted = mount;
    // The renderer is not to be removed in the midst of its own event.
    const onError = (error: unknown) =>
      queueMicrotask(() => this.mounted === mount && this.onRendererError(key, error));
    try {
      const layer = await this.createLayer(key, await this.tokens.token(), onError);
      // Another choice or a removal may have come during the two waits; the finished layer is then
      // not added.
      if (this.mounted === mount) mount.layer = layer.addTo(map);
    } catch (error) {
      // The failure of an outdated mount must not undo the newer one.
      if (this.mounted !== mount) return;
      console.error('Failed to apply Esri base tiles', error);
      this.fail(error);
    }
  }

  remove(): void {
    this.mounted?.layer?.remove();
    if (this.state.map) this.mounted?.replaced?.addTo(this.state.map);
    this.mounted = undefined;
  }

  private onRendererError(key: string, error: unknown): void {
    const status = memberOf(error, 'status');
    // Other renderer errors, such as a 404, leave the map as it is.
    if (status !== 401 && status !== 403) return;
    if (this.hasRetried) {
      this.fail(error);
      return;
    }
    // Set before the remount and reset only by a new choice, so a 401 followed by a 403 ends in
    // failure instead of an endless loop.
    this.hasRetried = true;
    // Comes before the remount, which asks for a token again and should not be given the refused
    // one.
    this.tokens.invalidate();
    void this.mount(key);
  }

  private fail(error: unknown): void {
    // Brings our layer back first; the state is then cleared and saved, so that the failed map is
    // not kept as the remembered choice.
    this.remove();
    this.state.activeBaseTileKey.set(undefined);
    this.state.rememberedBaseTileKey = undefined;
    this.state.provider.set('tarvola');
    this.state.persist();
    this.snackbar.error(`${basemapErrorText(error)}. Switched back to the Tarvola basemap.`);
  }
}
