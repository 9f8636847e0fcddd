import * as L from 'leaflet';
import { FeatureLayer } from 'esri-leaflet';
import { escapeHtml } from '#web/shared/format/escape-html';
import { memberOf } from '#web/shared/objects/member-of';
import { buildFeaturePopupHtml } from '../content/feature-popup';
import { layerUrl } from '../portal/service-address';
import type { StoredFeatureLayer } from './esri-layer-storage';

export interface FeatureLayerListeners {
  /** The service has answered a request for features. */
  loaded(): void;
  refused(code: unknown): void;
  /** Answers whether something above the feature has taken the click. */
  clicked(event: L.LeafletMouseEvent): boolean;
}

const popupOptions: L.PopupOptions = {
  className: 'feature-attributes-popup',
  minWidth: 210,
  maxWidth: 250,
  maxHeight: 280,
  autoPanPadding: [12, 12],
};

/** The features of one ArcGIS layer, each with a popup of its attributes. Loaded with the first such layer. */
export class AttributedFeatureLayer extends FeatureLayer {
  private opacity = 1;

  constructor(entry: StoredFeatureLayer, token: string | undefined, listeners: FeatureLayerListeners) {
    const icon = L.divIcon({ className: 'feature-marker', iconSize: [16, 16] });
    super({
      url: layerUrl(entry),
      token,
      pointToLayer: (_feature, place) => L.marker(place, { icon, title: entry.label }),
      onEachFeature: (feature, drawn: L.Layer) => {
        this.applyOpacity(drawn);
        drawn.bindPopup(() => buildFeaturePopupHtml(entry.label, feature.properties), popupOptions);
        drawn.on('click', (event) => listeners.clicked(event) && drawn.closePopup());
      },
    });
    // Every feature gets a copy of the enumerable options, and would hand the text to the map unescaped.
    Object.defineProperty(this.options, 'attribution', { value: entry.copyrightText, writable: true });
    // The plug-in's own "load" also follows a refusal.
    this.on('requestsuccess', (event) => String(memberOf(event, 'url')).endsWith('/query') && listeners.loaded());
    this.on('requesterror', (event) => listeners.refused(memberOf(event, 'code')));
  }

  /** The text comes from an outside server, and the map would take it for markup. */
  override getAttribution(): string | null {
    const { attribution } = this.options;
    return attribution ? escapeHtml(String(attribution)) : null;
  }

  /** The plug-in's handlers of view changes take for granted that the layer is still on its map. */
  override getEvents(): Record<string, L.LeafletEventHandlerFn> {
    const handlers = Object.entries(super.getEvents?.() ?? {});
    return Object.fromEntries(
      handlers.map(([name, handle]) => [name, (event: L.LeafletEvent) => this._map && handle.call(this, event)]),
    );
  }

  /** Adding waits for a map that is not ready, and the layer may have been removed by then. */
  override onAdd(map: L.Map): this {
    if (map.hasLayer(this)) super.onAdd(map);
    return this;
  }

  setTransparency(percent = 0): this {
    this.opacity = 1 - percent / 100;
    return this.eachFeature((drawn: L.Layer) => this.applyOpacity(drawn));
  }

  /** Of all the service's features, not only the loaded ones. */
  queryBounds(): Promise<L.LatLngBounds | undefined> {
    return new Promise((resolve) => {
      this.query().bounds((error: unknown, bounds: L.LatLngBounds) =>
        resolve(!error && bounds.isValid() ? bounds : undefined),
      );
    });
  }

  private applyOpacity(drawn: L.Layer): void {
    if (drawn instanceof L.Marker) drawn.setOpacity(this.opacity);
    else if (drawn instanceof L.Path) drawn.setStyle({ opacity: this.opacity, fillOpacity: this.opacity });
    else if (drawn instanceof L.LayerGroup) drawn.eachLayer((part) => this.applyOpacity(part));
  }
}
