import { Hono } from 'hono';
import { refuse } from '../cloud/refusal';
import { drawTile, tileStyles } from './tile';

const MOST_ZOOM = 24;

/** The map services, served below "/maps". */
export function mapsApp(): Hono {
  return new Hono().get('/tiles/:type/:zoom{[0-9]+}/:x{[0-9]+}/:y{[0-9]+}', (context) => {
    const { type, ...place } = context.req.param();
    const style = tileStyles.get(type) ?? refuse(404, `There is no map type '${type}'.`);
    const [zoom, x, y] = [place.zoom, place.x, place.y].map(Number);
    if (zoom > MOST_ZOOM || Math.max(x, y) >= 2 ** zoom) refuse(404, 'There is no such tile.');
    return context.body(drawTile(style, zoom, x, y), 200, {
      'Content-Type': 'image/svg+xml',
      'Cache-Control': 'max-age=86400',
    });
  });
}
