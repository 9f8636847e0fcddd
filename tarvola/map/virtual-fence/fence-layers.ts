/*
 * Keeps one shape per fence key, while the layer group also holds scenery and short-lived outlines
 * that have no key. Drawing, erasing and clearing change the group whether or not it is on a map;
 * show adds it to one and hide takes it off with its contents kept. Fitting the view uses the
 * keyed shapes alone, so scenery and flashes never widen it.
 */
import * as L from 'leaflet';
import type { MapCoversService } from '../library/covers/map-covers.service';
import { boundsAround } from '../library/items/date-line';
import { afterDelay, whenSized } from '../shared/when-sized';
import { fenceKey, type FencePolygon } from './fence-polygon';
import { fencePane, FenceShape } from './fence-shape';

const rejectionTime = 2000;
const focusTime = 300;
const fitDelay = 200;

/** The picture of the fences, by their keys. It can be filled before there is a map. */
export class FenceLayers {
  private readonly shapes = new Map<string, FenceShape>();

  constructor(
    private readonly group: L.FeatureGroup,
    private readonly covers: MapCoversService,
  ) {}

  get(key: string): FenceShape | undefined {
    return this.shapes.get(key);
  }

  /** Replaces the shape of the same key. */
  draw(fence: FencePolygon): FenceShape {
    const key = fenceKey(fence.insidePoint);
    // Without this, the older shape would stay in the group with no key left to erase it by.
    this.erase(key);
    const shape = new FenceShape(fence);
    this.shapes.set(key, shape);
    this.group.addLayer(shape);
    return shape;
  }

  erase(key: string): void {
    const shape = this.shapes.get(key);
    if (shape) this.group.removeLayer(shape);
    this.shapes.delete(key);
  }

  /**
   * Empties the whole group, so scenery and outlines still flashing go too.
   */
  clear(): void {
    this.group.clearLayers();
    this.shapes.clear();
  }

  /** What came with the fences and goes with them. */
  drawScenery(scenery: L.Layer): void {
    this.group.addLayer(scenery);
  }

  drawRejected(ring: L.LatLngLiteral[]): void {
    this.flash(ring, { color: 'red', weight: 2, opacity: 1, fill: false }, rejectionTime);
  }

  show(map: L.Map, shouldFit: boolean): void {
    this.group.addTo(map);
    whenSized(map, () => {
      map.invalidateSize({ animate: false });
      if (shouldFit) this.setBounds(map);
    });
  }

  hide(): void {
    this.group.remove();
  }

  focus(map: L.Map, ring: L.LatLngLiteral[]): void {
    this.flash(ring, {}, focusTime);
    this.covers.fit(map, L.latLngBounds(ring), L.point(80, 80), { maxZoom: 20 });
  }

  private flash(ring: L.LatLngLiteral[], style: L.PathOptions, milliseconds: number): void {
    const outline = L.polygon(ring, { ...style, pane: fencePane, interactive: false });
    this.group.addLayer(outline);
    // The group may have been cleared by then; Leaflet ignores the removal of a layer it does not
    // hold.
    setTimeout(() => this.group.removeLayer(outline), milliseconds);
  }

  private setBounds(map: L.Map): void {
    if (this.shapes.size === 0) return;
    // Measured before the delay, so shapes drawn during the wait do not count.
    const bounds = boundsAround(Array.from(this.shapes.values(), (shape) => shape.getBounds()));
    afterDelay(map, fitDelay, () => {
      // A tenth of each side, but at least 20 pixels: a map of 800 by 150 gets 80 and 20.
      const { x, y } = map.getSize().multiplyBy(0.1);
      this.covers.fit(map, bounds, L.point(Math.max(x, 20), Math.max(y, 20)), { maxZoom: 12 });
    });
  }
}
