import { inject, Injectable } from '@angular/core';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { MapService } from '../../library/map.service';
import { EsriAccessTokenService } from '../auth/esri-access-token.service';
import { EsriAuthService } from '../auth/esri-auth.service';
import { isTokenRejection, mayReceiveToken, tokenWithheldText } from '../auth/token-recipients';
import type { AttributedFeatureLayer } from './attributed-feature-layer';
import { type EsriLayerEntry, EsriLayerState } from './esri-layer-state';

/** One add of a layer. It holds the key from its start, and counts only as long as it is the key's latest. */
interface Drawing {
  /** The user did not ask for it just now, and is not told that it needs a sign-in. */
  readonly isQuiet: boolean;
  hasToken?: boolean;
  layer?: AttributedFeatureLayer;
}

/** Keeps the feature layers on the current map, and deals with services that turn them away. */
@Injectable({ providedIn: 'root' })
export class DrawnFeatureLayers {
  private readonly state = inject(EsriLayerState);
  private readonly auth = inject(EsriAuthService);
  private readonly tokens = inject(EsriAccessTokenService);
  private readonly mapService = inject(MapService);
  private readonly snackbar = inject(SnackbarService);

  private readonly drawings = new Map<string, Drawing>();
  private readonly retriedKeys = new Set<string>();

  layerOf(key: string): AttributedFeatureLayer | undefined {
    return this.drawings.get(key)?.layer;
  }

  /** Fails when the layer needs a token and none can be had. */
  async add({ key, serviceUrl, public: isPublic }: EsriLayerEntry, isQuiet = false): Promise<void> {
    if (!this.state.map || this.drawings.has(key)) return;
    const drawing: Drawing = { isQuiet };
    this.drawings.set(key, drawing);
    const isCurrent = () => this.drawings.get(key) === drawing;
    try {
      const { AttributedFeatureLayer } = await import('./attributed-feature-layer');
      const wantsToken = isPublic === false && this.auth.isAuthenticated() && mayReceiveToken(serviceUrl);
      const token = (wantsToken && (await this.tokens.token())) || undefined;
      const entry = this.state.find(key);
      if (!isCurrent() || !entry || !this.state.map) return;

      drawing.hasToken = token !== undefined;
      drawing.layer = new AttributedFeatureLayer(entry, token, {
        loaded: () => isCurrent() && this.onLoaded(key),
        refused: (code) => isCurrent() && this.onRefused(entry, drawing, code),
        clicked: (event) => this.mapService.handleCanvasHitUnderFeatureClick(event.latlng, event),
      });
      drawing.layer.setTransparency(entry.transparency).addTo(this.state.map);
    } catch (error) {
      if (isCurrent()) this.remove(key);
      throw error;
    }
  }

  /** For adds that nobody waits for. A layer that fails stays ticked, and is tried again with the next map. */
  addEach(entries: readonly EsriLayerEntry[], isQuiet = false): void {
    for (const entry of entries) this.add(entry, isQuiet).catch(() => undefined);
  }

  addChecked(): void {
    const checked = this.state.layers().filter((entry) => entry.checked);
    this.addEach(checked, true);
  }

  remove(key: string): void {
    this.retriedKeys.delete(key);
    this.takeOff(key);
  }

  removeAll(): void {
    if (this.drawings.size > 0) this.state.map?.stop();
    for (const key of this.drawings.keys()) this.takeOff(key);
    this.retriedKeys.clear();
  }

  private takeOff(key: string): void {
    this.layerOf(key)?.remove();
    this.drawings.delete(key);
  }

  private onLoaded(key: string): void {
    this.retriedKeys.delete(key);
    if (this.state.find(key)?.public === undefined) this.state.change(key, { public: true });
  }

  /** The first refusal ends the drawing, so one notice stands for all of its requests. */
  private onRefused({ key, label, serviceUrl }: EsriLayerEntry, drawing: Drawing, code: unknown): void {
    if (code !== 403 && !isTokenRejection(code)) return;
    this.takeOff(key);
    if (code === 403) {
      this.snackbar.error(`You do not have permission to display "${label}".`);
    } else if (!this.auth.isAuthenticated()) {
      if (!drawing.isQuiet) this.snackbar.info('This is a private layer. Please log in to access it.');
    } else if (!mayReceiveToken(serviceUrl)) {
      if (!drawing.isQuiet) this.snackbar.error(tokenWithheldText);
    } else if (this.retriedKeys.has(key)) {
      this.snackbar.error('ArcGIS rejected the refreshed token. Please check your ArcGIS sign-in and layer access.');
    } else {
      void this.retryWithFreshToken(key, drawing);
    }
  }

  private async retryWithFreshToken(key: string, rejected: Drawing): Promise<void> {
    this.retriedKeys.add(key);
    if (rejected.hasToken) this.tokens.invalidate();
    this.state.change(key, { public: false });
    const entry = this.state.find(key);
    try {
      if (entry?.checked) await this.add(entry);
    } catch (error) {
      this.auth.handleApiError(error);
      this.snackbar.error('Could not refresh the ArcGIS token. Please check your ArcGIS sign-in and try again.');
    }
  }
}
