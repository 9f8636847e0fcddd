import * as L from 'leaflet';

declare module 'leaflet' {
  interface Canvas {
    _redrawRequest?: number | null;
    _redraw(): void;
  }
}

const redraw = L.Canvas.prototype._redraw;

/**
 * A canvas that is removed cancels the redraw that it has asked for. But redrawing at once, as after a move of the map,
 * makes the library forget that request, which then fails on the removed canvas.
 */
L.Canvas.include({
  _redraw(this: L.Canvas) {
    if (this._redrawRequest) L.Util.cancelAnimFrame(this._redrawRequest);
    redraw.call(this);
  },
});
