import type * as L from 'leaflet';

export const worldView = { center: { lat: 30, lng: 0 }, zoom: 3 };

export const mapOptions: L.MapOptions = {
  ...worldView,
  minZoom: 3,
  maxZoom: 20,
  preferCanvas: true,
  zoomAnimation: true,
  markerZoomAnimation: false,
  fadeAnimation: true,
  maxBounds: [
    [-85.0511, -220],
    [85.0511, 220],
  ],
  maxBoundsViscosity: 0.5,
  zoomControl: false,
  // Admits the drawing plug-in.
  pmIgnore: false,
};

const panes: Record<string, { zIndex: number; pointerEvents?: string }> = {
  virtualFencePane: { zIndex: 450, pointerEvents: 'auto' },
  unifiedCanvasPane: { zIndex: 610, pointerEvents: 'none' },
  clusterPane: { zIndex: 620 },
  clusterLightConditionPane: { zIndex: 620 },
  drawPane: { zIndex: 700, pointerEvents: 'none' },
  // The library's own pane, raised so that a measured line does not cross out its length.
  popupPane: { zIndex: 710 },
};

export function createPanes(map: L.Map): void {
  for (const [name, style] of Object.entries(panes)) {
    Object.assign((map.getPane(name) ?? map.createPane(name)).style, style);
  }
}

/** Marks the top-left control corner, so that the styles can move the controls out from under a sidebar. */
export function placeControls(map: L.Map, isSidebarHidden: boolean): void {
  const corner = map.getContainer().querySelector('.leaflet-top.leaflet-left');
  corner?.classList.toggle('sidebar-hidden', isSidebarHidden);
  corner?.classList.toggle('sidebar-shown', !isSidebarHidden);
}
