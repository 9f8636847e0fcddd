/*
 * Keeps a canvas in step with a Leaflet map and turns mouse events on the map into hits on points
 * and tracks. New data waits for its icons before it becomes the shown state; painting and hit
 * testing both build their scene from that state, so a click is matched with what the user sees.
 * Changes of data, selection or view all end in a request for one animation frame, which does the
 * painting.
 */
import * as L from 'leaflet';
import type { RenderedMapItem, UnifiedCanvasData } from '../items/rendered-map-item';
import { findPoint, findTrack, type PointHit } from './hit-test';
import { IconCache } from './icon-cache';
import { iconsOf, paintScene } from './paint-scene';
import { type CanvasLook, type Scene, screenPointOf, viewOf } from './scene';

export interface CanvasListeners {
  onPointClick(hit: PointHit, latlng: L.LatLng): void;
  onTrackClick(item: RenderedMapItem): void;
  /** False while a drawing tool needs the clicks. */
  interceptsClicks(): boolean;
}

/** Paints all items on one canvas, and answers the map's mouse events for them. Fires `paint` after each painting. */
export class UnifiedCanvasLayer extends L.Layer {
  private readonly canvas = L.DomUtil.create('canvas', 'leaflet-zoom-hide');
  private readonly icons = new IconCache();
  private map?: L.Map;
  private items: UnifiedCanvasData = [];
  /** What is on screen. New data takes its place only once its icons are there. */
  private shown?: CanvasLook & { items: UnifiedCanvasData };
  /**
   * Number of the newest redraw; a load that finishes under an older number is dropped.
   */
  private lastUpdate = 0;
  private selectedTrackId?: number;
  private frame?: number;

  constructor(private readonly listeners: CanvasListeners) {
    super();
  }

  override onAdd(map: L.Map): this {
    this.map = map;
    map.getPane('unifiedCanvasPane')?.append(this.canvas);
    this.requestPaint();
    return this;
  }

  override onRemove(map: L.Map): this {
    if (this.frame !== undefined) cancelAnimationFrame(this.frame);
    // Without this reset, requestPaint would take the cancelled frame for a pending one and never
    // paint after the layer is added again.
    this.frame = undefined;
    this.map = undefined;
    this.canvas.remove();
    map.getContainer().style.cursor = '';
    return this;
  }

  override getEvents(): Record<string, L.LeafletEventHandlerFn> {
    return {
      // The canvas stays hidden until the next completed paint makes it visible again.
      zoomstart: () => (this.canvas.style.visibility = 'hidden'),
      viewreset: () => this.requestPaint(),
      moveend: () => this.requestPaint(),
      click: (event) => isMouseEvent(event) && this.resolveClick(event.latlng, event),
      mousemove: (event) => this.setPointer(isMouseEvent(event) && this.isOverPoint(event)),
      mouseout: () => this.setPointer(false),
    };
  }

  setData(items: UnifiedCanvasData, look: CanvasLook): void {
    this.items = items;
    this.redraw(look);
  }

  redraw(look: CanvasLook): void {
    // Held here because setData may replace the field while the icons load; the look and the items
    // shown must belong together.
    const { items } = this;
    const update = ++this.lastUpdate;
    void this.icons.load(iconsOf(items, look.sizes)).then(() => {
      // If redraws 1 and 2 overlap and 1 finishes last, 1 no longer equals 2, so the older data
      // can't replace the newer.
      if (update !== this.lastUpdate) return;
      this.shown = { ...look, items };
      this.requestPaint();
    });
  }

  setSelectedTrack(id: number | undefined): void {
    if (id === this.selectedTrackId) return;
    this.selectedTrackId = id;
    this.requestPaint();
  }

  /**
   * Also false while the listeners don't intercept clicks, even with a point at that place.
   */
  hasHitAt(latlng: L.LatLng): boolean {
    const { point, track } = this.hitAt(latlng);
    return (point ?? track) !== undefined;
  }

  /** True when the click was on a point or a track; it then goes no further. */
  resolveClick(latlng: L.LatLng, event: L.LeafletMouseEvent): boolean {
    const { point, track } = this.hitAt(latlng);
    if (point) this.listeners.onPointClick(point, latlng);
    else if (track) this.listeners.onTrackClick(track);
    else return false;
    L.DomEvent.stopPropagation(event);
    return true;
  }

  /**
   * Built anew for each use, so the view is current. Undefined while the layer is off the map or
   * before the first icons have loaded.
   */
  private scene(): Scene | undefined {
    const { map, shown, selectedTrackId } = this;
    return map && shown && { ...shown, view: viewOf(map), selectedTrackId };
  }

  private clickableScene(): Scene | undefined {
    return this.listeners.interceptsClicks() ? this.scene() : undefined;
  }

  private hitAt(latlng: L.LatLng): { point?: PointHit; track?: RenderedMapItem } {
    const scene = this.clickableScene();
    if (!scene) return {};
    const screenPoint = screenPointOf(latlng, scene.view);
    const point = findPoint(scene, screenPoint);
    // Points win over tracks; a track is searched for only where no point was hit.
    return point ? { point } : { track: findTrack(scene, screenPoint) };
  }

  private isOverPoint({ containerPoint, originalEvent }: L.LeafletMouseEvent): boolean {
    // A bit mask of the held buttons, so any button that is down skips the hit test on each move.
    const isDragging = originalEvent.buttons !== 0;
    const scene = isDragging ? undefined : this.clickableScene();
    return scene !== undefined && findPoint(scene, containerPoint) !== undefined;
  }

  private setPointer(isPointer: boolean): void {
    if (this.map) this.map.getContainer().style.cursor = isPointer ? 'pointer' : '';
  }

  private requestPaint(): void {
    // Requests made before the frame runs share it, however many there are.
    this.frame ??= requestAnimationFrame(() => {
      // Cleared before painting, so that a request made by a listener to the paint event gets a
      // new frame.
      this.frame = undefined;
      this.paint();
    });
  }

  /** Moves and paints the canvas in one step, so that the old picture never shows in the new place. */
  private paint(): void {
    const { canvas, map } = this;
    const scene = this.scene();
    const context = canvas.getContext('2d');
    if (!map || !scene || !context || scene.view.width === 0 || scene.view.height === 0) return;
    // Assigning a canvas's width or height resets its bitmap and context state even when the value
    // is the same.
    if (canvas.width !== scene.view.width) canvas.width = scene.view.width;
    if (canvas.height !== scene.view.height) canvas.height = scene.view.height;
    // Dragging shifts the map's panes, so the canvas is put back at the container's corner, from
    // which the view's coordinates are also counted.
    L.DomUtil.setPosition(canvas, map.containerPointToLayerPoint([0, 0]));
    canvas.style.visibility = '';
    paintScene(context, scene, this.icons);
    this.fire('paint');
  }
}

/**
 * Leaflet's handlers are typed with the general event; the check narrows it before latlng is read.
 */
function isMouseEvent(event: L.LeafletEvent): event is L.LeafletMouseEvent {
  return 'latlng' in event;
}
