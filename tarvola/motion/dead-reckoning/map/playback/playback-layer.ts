/*
 * Keeps the latest scene and repaints it on a single canvas when show() is called and when the map
 * moves, zooms, resets its view or changes size. Painting needs both a map and a scene. A scene
 * handed over before the layer is on the map therefore waits for the next show() or map event.
 */
import * as L from 'leaflet';
import { pathPane, toLatLng } from '../map-look';
import { paintPlayback, type PlaybackScene } from './paint-playback';

/** One canvas over the paths, painted whole for every frame of a playback. */
export class PlaybackLayer extends L.Layer {
  private readonly canvas = L.DomUtil.create('canvas', 'playback-canvas leaflet-zoom-hide');
  private map?: L.Map;
  private scene?: PlaybackScene;

  override onAdd(map: L.Map): this {
    this.map = map;
    map.getPane(pathPane)?.append(this.canvas);
    return this;
  }

  override onRemove(): this {
    this.map = undefined;
    this.canvas.remove();
    return this;
  }

  override getEvents(): Record<string, L.LeafletEventHandlerFn> {
    const paint = () => this.paint();
    return { move: paint, zoom: paint, viewreset: paint, resize: paint };
  }

  show(scene: PlaybackScene): void {
    this.scene = scene;
    this.paint();
  }

  private paint(): void {
    const { canvas, map, scene } = this;
    const context = canvas.getContext('2d');
    if (!map || !scene || !context) return;

    const size = map.getSize();
    const ratio = devicePixelRatio || 1;
    const [width, height] = [Math.round(size.x * ratio), Math.round(size.y * ratio)];
    // Setting the size clears a canvas and resets its context state, so it is done on a real
    // change. At a ratio of 1.5 a map 801 wide gets 1202 device pixels and keeps its 801 CSS
    // pixels.
    if (canvas.width !== width || canvas.height !== height) {
      Object.assign(canvas, { width, height });
      Object.assign(canvas.style, { width: `${size.x}px`, height: `${size.y}px` });
    }
    const corner = map.containerPointToLayerPoint([0, 0]);
    // Panning shifts the pane that holds the canvas, so the canvas is moved back to the visible
    // corner.
    L.DomUtil.setPosition(canvas, corner);
    context.setTransform(ratio, 0, 0, ratio, 0, 0);
    context.clearRect(0, 0, size.x, size.y);
    context.lineCap = 'round';
    context.lineJoin = 'round';

    // The map's own container points are whole pixels, on which a slow head would jump and lose its direction.
    const origin = map.getPixelOrigin().add(corner);
    paintPlayback(context, (point) => map.project(toLatLng(point)).subtract(origin), scene);
  }
}
