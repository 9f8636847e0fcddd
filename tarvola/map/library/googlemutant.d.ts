// The package brings no types.
declare module 'leaflet.gridlayer.googlemutant/src/Leaflet.GoogleMutant.mjs' {
  import { GridLayer, type GridLayerOptions, type LeafletEvent } from 'leaflet';

  interface MapTypeStyle {
    featureType?: string;
    elementType?: string;
    stylers: object[];
  }

  export default class GoogleMutant extends GridLayer {
    constructor(
      options: GridLayerOptions & { type: 'satellite' | 'terrain' | 'roadmap' | 'hybrid'; styles?: MapTypeStyle[] },
    );
    /** Puts the logo and the terms, which the event "controls_ready" brings, on the layer's map. */
    _setupAttribution(controls: LeafletEvent): void;
  }
}
