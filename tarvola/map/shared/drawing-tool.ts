import * as L from 'leaflet';

export interface DrawingTool {
  /** Those that have been clicked so far. */
  corners(): L.LatLng[];
  /** Ends the drawing without calling back. */
  disable(): void;
}

interface DrawingRequest {
  shape: 'Line' | 'Polygon';
  style: L.PathOptions;
  /** The hint at the pointer before the first click. */
  startTooltip: string;
  created(points: L.LatLng[]): void;
  /** The drawing ended without a shape, as by the Escape key. */
  stopped(): void;
}

/** Lets the user click one shape together. The tool leaves nothing on the map: showing the result is up to the caller. */
export function startDrawing(map: L.Map, request: DrawingRequest): DrawingTool {
  const renderer = L.canvas({ pane: 'drawPane' }).addTo(map);
  // The view follows a moment later, and a first click that came before would go to whatever lies beneath.
  map.getContainer().classList.add('drawing');
  const style = { ...request.style, renderer };

  const onCreate: L.PM.CreateEventHandler = ({ layer }) => {
    layer.remove();
    disable();
    if (layer instanceof L.Polyline) request.created(pointsOf(layer));
  };
  const onEnd = () => {
    disable();
    request.stopped();
  };
  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // An open list or a dialog above the map has its own use for the key.
    const owners = '[role=combobox][aria-expanded=true], .cdk-overlay-pane';
    const owner = event.target instanceof Element && event.target.closest(owners);
    if (owner && !owner.contains(map.getContainer())) return;
    // A dialog around the map would close on the same key.
    event.stopPropagation();
    onEnd();
  };
  const disable = () => {
    document.removeEventListener('keydown', onKey, true);
    map.off('pm:create', onCreate).off('pm:drawend', onEnd);
    map.pm.disableDraw();
    renderer.remove();
  };

  let drawn: L.Layer | undefined;
  map.once('pm:drawstart', ({ workingLayer }) => (drawn = workingLayer));
  map.pm.setLang('en', { tooltips: { firstVertex: request.startTooltip } }, 'en');
  map.pm.enableDraw(request.shape, {
    allowSelfIntersection: request.shape === 'Line',
    snappable: false,
    pathOptions: style,
    templineStyle: style,
    hintlineStyle: { ...style, dashArray: [5, 5] },
  });
  map.on('pm:create', onCreate).on('pm:drawend', onEnd);
  document.addEventListener('keydown', onKey, true);
  return { corners: () => (drawn instanceof L.Polyline ? pointsOf(drawn) : []), disable };
}

/** The vertices of a line, or the open ring of a polygon without holes. */
export function pointsOf(shape: L.Polyline | L.Polygon): L.LatLng[] {
  return shape.getLatLngs().flat(2);
}
