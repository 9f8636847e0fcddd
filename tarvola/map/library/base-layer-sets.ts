import { inject, Injectable } from '@angular/core';
import * as L from 'leaflet';
import GoogleMutant from 'leaflet.gridlayer.googlemutant/src/Leaflet.GoogleMutant.mjs';
import { MAP_SCRIPT, MAP_TILES_URL } from './map-source';
import { type MapType, mapTypes } from './map-types';

type BaseLayers = ReadonlyMap<MapType, L.Layer>;

const tileOptions: L.GridLayerOptions = { updateWhenZooming: false, updateWhenIdle: true, keepBuffer: 4, maxZoom: 20 };
const withoutLabels = [{ featureType: 'all', elementType: 'labels', stylers: [{ visibility: 'off' }] }];

/** Each open map has its own four layers, so that a page keeps its picture while a dialog's map is the current one. */
@Injectable({ providedIn: 'root' })
export class BaseLayerSets {
  private readonly tilesUrl = inject(MAP_TILES_URL);
  private readonly script = inject(MAP_SCRIPT);
  private readonly inUse = new WeakMap<L.Map, BaseLayers>();
  /** Left by closed maps for the next ones: the provider bills each layer that is made and shown, and never frees it. */
  private readonly spare: BaseLayers[] = [];

  of(map: L.Map): BaseLayers {
    const known = this.inUse.get(map);
    if (known) return known;
    this.script.asked$.next();
    const layers = this.spare.pop() ?? new Map(mapTypes.map((type) => [type, this.createLayer(type)]));
    this.inUse.set(map, layers);
    map.on('unload', () => {
      this.inUse.delete(map);
      this.spare.push(layers);
    });
    return layers;
  }

  private createLayer(type: MapType): L.Layer {
    if (this.tilesUrl) return L.tileLayer(this.tilesUrl.replaceAll('{type}', type), tileOptions);
    // Chosen and switched like any other, it stays empty until the script has come.
    const layer = L.layerGroup();
    const styles = type === 'satellite' ? withoutLabels : undefined;
    void this.script.promise.then(() => {
      const drawn = new GoogleMutant({ ...tileOptions, type, styles });
      // The plug-in loses the provider's logo and terms when they come while the layer is on no map.
      drawn.once('controls_ready', (controls) => drawn.on('add', () => drawn._setupAttribution(controls)));
      layer.addLayer(drawn);
    });
    return layer;
  }
}
