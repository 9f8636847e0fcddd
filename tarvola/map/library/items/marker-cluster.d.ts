// The package's own declarations are written against the next major version of the map library.
declare module 'leaflet.markercluster' {
  import { FeatureGroup, type Layer } from 'leaflet';

  export interface MarkerClusterGroupOptions {
    clusterPane?: string;
    disableClusteringAtZoom?: number;
    spiderfyOnMaxZoom?: boolean;
    showCoverageOnHover?: boolean;
    animate?: boolean;
    animateAddingMarkers?: boolean;
  }

  export class MarkerClusterGroup extends FeatureGroup {
    constructor(options?: MarkerClusterGroupOptions);
    addLayers(layers: Layer[], skipLayerAddEvent?: boolean): this;
  }
}
