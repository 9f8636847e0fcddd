// The package brings no types.
declare module 'leaflet.gridlayer.googlemutant/src/Leaflet.GoogleMutant.mjs' {
  import { GridLayer, type GridLayerOptions } from 'leaflet';

  interface MapTypeStyle {
    featureType?: string;
    elementType?: string;
    stylers: object[];
  }

  export default class GoogleMutant extends GridLayer {
    constructor(
      options: GridLayerOptions & { type: 'satellite' | 'terrain' | 'roadmap' | 'hybrid'; styles?: MapTypeStyle[] },
    );
  }
}
