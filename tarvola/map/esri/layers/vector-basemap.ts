import { InjectionToken } from '@angular/core';
import type * as L from 'leaflet';
import { environment } from '#web/core/environment/environment';
import { memberOf } from '#web/shared/objects/member-of';

/** Makes the layer of an ArcGIS base map. `onError` gets the failures of its renderer. */
export type VectorBasemapFactory = (key: string, token: string, onError: (error: unknown) => void) => Promise<L.Layer>;

/** The plug-in gives no public way to its renderer. */
interface VectorBasemap extends L.Layer {
  _maplibreGL: {
    _map: L.Map;
    on(type: 'styleLoaded', listener: () => void): void;
    getMaplibreMap(): { on(type: 'error', listener: (event: { error: unknown }) => void): void };
  };
}

/** The plug-in adds it for the contributors. */
const emptyCredit = '<span class="esri-dynamic-attribution"></span>';

/** Without it the plug-in fails halfway through adding its layer, which then cannot be removed. */
function requireWebGl(): void {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('webgl2') ?? canvas.getContext('webgl');
  if (!context) throw new Error('WebGL is not available');
  context.getExtension('WEBGL_lose_context')?.loseContext();
}

const createVectorBasemap: VectorBasemapFactory = async (key, token, onError) => {
  requireWebGl();
  const loaded = await import('esri-leaflet-vector');
  // The plug-in is a CommonJS module, of which a bundle offers only the default export.
  const create = memberOf(memberOf(loaded, 'default') ?? loaded, 'vectorBasemapLayer');
  if (typeof create !== 'function') throw new Error('The vector basemap plug-in is not available');

  const { esriBasemapStylesUrl: baseUrl } = environment;
  // ArcGIS Online's lists of contributors do not hold for the styles of another server.
  const layer: VectorBasemap = create(key, { token, ...(baseUrl && { baseUrl, attributionUrls: [] }) });
  return layer.on('add', () => {
    const renderer = layer._maplibreGL;
    renderer.getMaplibreMap().on('error', ({ error }) => onError(error));
    // Left empty, it would still be set off from the other credits by a comma.
    if (baseUrl) renderer.on('styleLoaded', () => renderer._map.attributionControl.removeAttribution(emptyCredit));
  });
};

export const VECTOR_BASEMAP_FACTORY = new InjectionToken<VectorBasemapFactory>('VECTOR_BASEMAP_FACTORY', {
  factory: () => createVectorBasemap,
});

export function basemapErrorText(error: unknown): string {
  const [status, message, statusText] = ['status', 'message', 'statusText'].map((name) => memberOf(error, name));
  if (status && !(error instanceof Error && message)) {
    return `ArcGIS basemap error (${[status, message || statusText].filter(Boolean).join(' ')})`;
  }
  // The renderer quotes the address that it asked for, token and all.
  return message
    ? `ArcGIS basemap error: ${String(message).replace(/\?\S*token=\S*/g, '')}`
    : 'ArcGIS basemap request failed';
}
