/*
 * Joins the user's choices, the session and the live maps. An action changes the shared state,
 * saves it and then brings the drawn layers in line. One map at a time carries the layers:
 * `setMap` moves them to a new map, and `reset` hands them back to the one attached before. An
 * effect follows the sign-in, and feature layers are added only where a map is attached, so
 * signing in and attaching may come in either order.
 */
import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import * as L from 'leaflet';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { MapCoversService } from '../../library/covers/map-covers.service';
import { MapBaseLayersService } from '../../library/map-base-layers.service';
import type {
  BasemapChoice,
  BasemapProvider,
  ExternalMapLayersService,
  LayerLegend,
} from '../../shared/external-map-layers';
import { EsriAuthService } from '../auth/esri-auth.service';
import { EsriPortalService } from '../portal/esri-portal.service';
import type { ResolvedFeatureLayer } from '../portal/portal-types';
import { ARCGIS_BASEMAPS, DrawnBasemap } from './drawn-basemap';
import { DrawnFeatureLayers } from './drawn-feature-layers';
import { EsriLayerState } from './esri-layer-state';
import { EsriLayerStorage } from './esri-layer-storage';

/** Puts ArcGIS feature layers and base maps on the map that was attached last, and remembers the user's choices. */
@Injectable({ providedIn: 'root' })
export class EsriMapLayerService implements ExternalMapLayersService {
  private readonly state = inject(EsriLayerState);
  private readonly features = inject(DrawnFeatureLayers);
  private readonly basemap = inject(DrawnBasemap);
  private readonly auth = inject(EsriAuthService);
  private readonly portal = inject(EsriPortalService);
  private readonly baseLayers = inject(MapBaseLayersService);
  private readonly covers = inject(MapCoversService);
  private readonly dialogService = inject(DialogService);
  private readonly snackbar = inject(SnackbarService);

  /** In the order of attaching. */
  private readonly liveMaps = new Set<L.Map>();
  /**
   * Holds promises, not finished legends, so that calls made at the same time share one request.
   */
  private readonly legends = new Map<string, Promise<LayerLegend>>();

  readonly layers = this.state.layers.asReadonly();
  readonly provider = this.state.provider.asReadonly();
  readonly activeBaseTileKey = this.state.activeBaseTileKey.asReadonly();
  readonly authenticated = this.auth.isAuthenticated;
  readonly username = this.auth.username;
  readonly available = () => this.auth.available;
  readonly canAddLayers = this.available;
  readonly baseTileOptions = computed(() =>
    this.authenticated() && this.auth.baseTileAccess() ? ARCGIS_BASEMAPS : [],
  );

  constructor() {
    const { provider, baseTileKey, featureLayers } = EsriLayerStorage.read();
    this.state.rememberedBaseTileKey = baseTileKey;
    // With no provider stored, a remembered base map counts as a choice of ArcGIS, but only for a
    // user who is signed in.
    this.state.provider.set(provider ?? (this.authenticated() && baseTileKey ? 'esri' : 'tarvola'));
    this.state.append(featureLayers);
    effect(() => {
      const isSignedIn = this.authenticated();
      // Only the sign-in is tracked. The handlers read and write other signals, which would
      // otherwise run the effect again at each change of a layer.
      untracked(() => (isSignedIn ? this.onSignedIn() : this.onSignedOut()));
    });
  }

  setMap(map: L.Map): void {
    // The old map is cleared while the state still points to it, because `removeAll` stops the map
    // that it finds there. With the same map again nothing is cleared, and layers already drawn
    // are skipped.
    if (this.state.map !== map) this.clearMap();
    this.state.map = map;
    this.liveMaps.add(map);
    this.features.addChecked();
    const key = this.activeBaseTileKey();
    if (key && this.provider() === 'esri') void this.basemap.mount(key);
  }

  /** Without a map, lets go of all of them. */
  reset(map?: L.Map): void {
    if (map) this.liveMaps.delete(map);
    else this.liveMaps.clear();
    // A map that is not the current one just leaves the set; the layers stay where they are.
    if (map && map !== this.state.map) return;

    this.clearMap();
    this.state.map = undefined;
    // With maps A, B and C attached in turn, a reset of C gives the layers to B.
    const earlier = [...this.liveMaps].at(-1);
    if (!earlier) return;
    this.baseLayers.reattach(earlier);
    this.setMap(earlier);
  }

  setBasemap(choice: BasemapChoice): void {
    this.setProvider(choice.provider);
    if (choice.provider === 'tarvola') {
      this.basemap.remove();
      this.baseLayers.setMapType(choice.mapType);
    } else if (this.authenticated()) {
      this.basemap.choose(choice.tile);
    }
  }

  async toggle(key: string, checked: boolean): Promise<void> {
    const entry = this.state.find(key);
    if (!entry || entry.checked === checked) return;
    // `entry` keeps the old `checked` from before this change. That does no harm, since `add`
    // looks the entry up again by its key before it draws.
    this.state.change(key, { checked });
    this.state.persist();
    // Ticking removes too: `add` does nothing while a drawing holds the key, and a layer ticked
    // anew gets a new chance to refresh its token.
    this.features.remove(key);
    if (checked) await this.features.add(entry);
  }

  async addLayers(): Promise<void> {
    const { EsriAddFeatureLayerDialogComponent } =
      await import('../dialogs/add-feature-layer/esri-add-feature-layer-dialog.component');
    this.dialogService.open(EsriAddFeatureLayerDialogComponent, { afterConfirm: (layers) => this.register(layers) });
  }

  register(layers: readonly ResolvedFeatureLayer[]): void {
    // New layers start ticked. Those already listed keep their own tick, and are not among the
    // answers.
    const added = this.state.append(layers.map((layer) => ({ ...layer, checked: true })));
    if (added.length === 0) return;
    this.state.persist();
    this.features.addEach(added);
  }

  removeLayer(key: string): void {
    if (!this.state.find(key)) return;
    this.state.layers.update((layers) => layers.filter((entry) => entry.key !== key));
    // A layer that is added again later asks for its legend anew.
    this.legends.delete(key);
    this.features.remove(key);
    this.state.persist();
  }

  async focusLayer(key: string): Promise<void> {
    if (!this.state.map) return;
    const [entry, layer] = [this.state.find(key), this.features.layerOf(key)];
    if (!layer && entry?.checked && !this.authenticated()) {
      this.snackbar.info(`Sign in to ArcGIS to display "${entry.label}".`);
    }
    const bounds = await layer?.queryBounds();
    // The map may have gone while the bounds were on their way, so it is looked up again. A layer
    // that is not drawn has no bounds, and the view stays.
    if (bounds && this.state.map) this.covers.fit(this.state.map, bounds, L.point(24, 24));
  }

  async legend(key: string): Promise<LayerLegend> {
    const entry = this.state.find(key);
    if (!entry) return { entries: [] };
    // Only a layer known to be public is asked for without a token; one whose access is not known
    // yet counts as private here.
    const request =
      this.legends.get(key) ??
      this.portal.legend(entry.serviceUrl, entry.layerId, entry.public === true).then(
        (legend) => this.takeDefaultTransparency(key, legend),
        (error: unknown) => {
          // A failure is not kept, so the next call asks again.
          this.legends.delete(key);
          throw error;
        },
      );
    this.legends.set(key, request);
    return request;
  }

  setLayerTransparency(key: string, transparency: number): void {
    this.state.change(key, { transparency });
    this.state.persist();
    // A layer that is not drawn now takes the value from the state when it is next added.
    this.features.layerOf(key)?.setTransparency(transparency);
  }

  login(): void {
    this.auth.login();
  }

  logout(): void {
    this.auth.logout();
  }

  /**
   * The service's own transparency fills in only where none is set. If it says 40, a layer without
   * a value gets 40 and is saved with it, while a layer set to 0 stays at 0.
   */
  private takeDefaultTransparency(key: string, legend: LayerLegend): LayerLegend {
    if (legend.transparency !== undefined && this.state.find(key)?.transparency === undefined) {
      this.setLayerTransparency(key, legend.transparency);
    }
    return legend;
  }

  /** Nothing is written here, so that the ArcGIS base map comes back with the session. */
  private onSignedOut(): void {
    // Set directly, because `setProvider` would save it.
    this.state.provider.set('tarvola');
    this.state.activeBaseTileKey.set(undefined);
    // Layers drawn with a token go as well. The ticked ones are then tried without one, quietly,
    // so private layers give no notice.
    this.clearMap();
    this.features.addChecked();
  }

  private onSignedIn(): void {
    // Read before `setProvider` saves, as the conditions below need the provider that was stored
    // until now.
    const stored = EsriLayerStorage.read();
    const isJustLinked = this.auth.consumeJustLinked();
    const tile = this.state.rememberedBaseTileKey;
    this.state.append(stored.featureLayers);
    if (isJustLinked || (!stored.provider && tile)) this.setProvider('esri');
    // A layer refused while signed out gave up its key and is tried again here; one that is still
    // drawn is left alone.
    this.features.addChecked();
    // The remembered base map returns with the session, but not right after linking, nor when the
    // user last stored our own.
    if (this.auth.baseTileAccess() && !isJustLinked && tile && stored.provider !== 'tarvola') {
      this.setBasemap({ provider: 'esri', tile });
    }
  }

  private setProvider(provider: BasemapProvider): void {
    if (provider === this.provider()) return;
    this.state.provider.set(provider);
    this.state.persist();
    this.features.addChecked();
  }

  /**
   * Takes the drawings off but leaves the ticks, from which `addChecked` draws them again.
   */
  private clearMap(): void {
    this.features.removeAll();
    this.basemap.remove();
  }
}
