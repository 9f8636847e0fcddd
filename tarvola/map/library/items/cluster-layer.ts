// oxlint-disable-next-line typescript/triple-slash-reference -- an ambient declaration cannot be imported
/// <reference path="./marker-cluster.d.ts" />
import * as L from 'leaflet';
import { MarkerClusterGroup } from 'leaflet.markercluster';
import type { RenderedMapItem } from './rendered-map-item';

interface ClusterLayerOptions {
  pane: string;
  /** The marker that stands for one position in the clusters, if the position takes part. */
  markerAt(item: RenderedMapItem, index: number): L.Layer | undefined;
  onClusterClick(item: RenderedMapItem): void;
}

interface ItemClusters {
  group: MarkerClusterGroup;
  /** How many of the item's positions the group has been given. */
  fed: number;
}

export const lastClusteredZoom = 17;

const sliceSize = 1000;
const workTime = 30;
const pauseTime = 10;

/**
 * One cluster group for each item. Markers are made only while the layer is on a map, and in slices that all items
 * share, so that the map answers while large tracks are being clustered.
 */
export class ClusterLayer extends L.LayerGroup {
  private readonly clusters = new Map<RenderedMapItem, ItemClusters>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly settings: ClusterLayerOptions) {
    super();
  }

  override onAdd(map: L.Map): this {
    super.onAdd(map);
    this.scheduleFeeding();
    return this;
  }

  override onRemove(map: L.Map): this {
    clearTimeout(this.timer);
    super.onRemove(map);
    return this;
  }

  setItems(items: readonly RenderedMapItem[]): void {
    const kept = new Set(items);
    for (const [item, { group }] of this.clusters) {
      if (kept.has(item)) continue;
      this.removeLayer(group);
      this.clusters.delete(item);
    }
    for (const item of items) {
      if (!this.clusters.has(item)) this.clusters.set(item, { group: this.addGroup(item), fed: 0 });
    }
    this.scheduleFeeding();
  }

  private addGroup(item: RenderedMapItem): MarkerClusterGroup {
    const group = new MarkerClusterGroup({
      clusterPane: this.settings.pane,
      disableClusteringAtZoom: lastClusteredZoom + 1,
      spiderfyOnMaxZoom: false,
      showCoverageOnHover: false,
      animate: false,
      animateAddingMarkers: false,
    });
    group.on('clusterclick', () => this.settings.onClusterClick(item));
    this.addLayer(group);
    return group;
  }

  private scheduleFeeding(): void {
    clearTimeout(this.timer);
    if (this._map) this.timer = setTimeout(() => this.feed(), pauseTime);
  }

  private feed(): void {
    const deadline = performance.now() + workTime;
    for (const [item, clusters] of this.clusters) {
      while (clusters.fed < item.positions.length) {
        if (performance.now() > deadline) {
          this.scheduleFeeding();
          return;
        }
        this.feedSlice(item, clusters);
      }
    }
  }

  private feedSlice(item: RenderedMapItem, clusters: ItemClusters): void {
    const markers: L.Layer[] = [];
    const end = Math.min(clusters.fed + sliceSize, item.positions.length);
    for (; clusters.fed < end; clusters.fed++) {
      const marker = this.settings.markerAt(item, clusters.fed);
      if (marker) markers.push(marker);
    }
    clusters.group.addLayers(markers, true);
  }
}
