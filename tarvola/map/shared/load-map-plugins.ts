import 'leaflet';
import './canvas-redraw';

/**
 * Loads the drawing plug-in, which is large and so comes with the first map. It finds the map library through the
 * global that the library sets, and serves only maps that are created afterwards.
 */
export async function loadMapPlugins(): Promise<void> {
  await import('@geoman-io/leaflet-geoman-free');
  // Otherwise every marker and cluster would get editing handlers of its own.
  globalThis.L.PM.setOptIn(true);
}
