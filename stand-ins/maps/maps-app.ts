import { Hono } from 'hono';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { refuse } from '../cloud/refusal';
import { MAP_KEY } from '../cloud/services/support-routes';
import { drawTile, tileStyles } from './tile';

const MOST_ZOOM = 24;
const mapScript = readFileSync(join(import.meta.dirname, 'map-script.js'), 'utf8');

/** The map services, served below "/maps". */
export function mapsApp(): Hono {
  const app = new Hono().get('/api/js', (context) => {
    if (context.req.query('key') !== MAP_KEY) refuse(403, 'The map key is not valid.');
    return context.body(mapScript, 200, { 'Content-Type': 'text/javascript' });
  });
  return app.get('/tiles/:type/:zoom{[0-9]+}/:x{[0-9]+}/:y{[0-9]+}', (context) => {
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
