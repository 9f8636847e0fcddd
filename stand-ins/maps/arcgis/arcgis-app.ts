import { type Context, Hono } from 'hono';
import { Refusal, refuse } from '../../cloud/refusal';
import type { CloudStore } from '../../cloud/store/cloud-store';
import { ARCGIS_PATH, isRanger, userOfToken } from './accounts';
import { authorizeApp } from './authorize-app';
import { basemapColors, basemapStyle, land } from './basemap-styles';
import { type FeatureService, featureServices } from './feature-services';
import { queryLayer } from './layer-query';

const SERVICE = '/rest/services/:service/FeatureServer';
const LAYER = `${SERVICE}/:layer{[0-9]+}`;

const ownUrl = ({ req }: Context) => new URL(req.url).origin + ARCGIS_PATH;

/** Like the real services, these send a refusal with status 200 and its code in the body. */
const answering = (handle: (context: Context) => object) => (context: Context) => {
  try {
    return Response.json(handle(context));
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return Response.json({ error: { code: error.status, message: error.message, details: [] } });
  }
};

/** An ArcGIS portal with two feature services and the base maps' styles. */
export function arcGisApp(store: CloudStore): Hono {
  /** A token that does not hold is refused even where none is needed. */
  function userOf({ req }: Context): string | undefined {
    const token = req.query('token');
    return token === undefined ? undefined : (userOfToken(store.state, token) ?? refuse(498, 'Invalid token.'));
  }

  function serviceOf(context: Context): FeatureService {
    const user = userOf(context);
    const service =
      featureServices.find(({ name }) => name === context.req.param('service')) ?? refuse(400, 'Invalid URL');
    if (service.isPrivate && !user) refuse(499, 'Token Required');
    if (service.isPrivate && !isRanger(user)) refuse(403, 'You do not have permissions to access this resource.');
    return service;
  }

  const layerIdOf = ({ req }: Context) => Number(req.param('layer'));
  const layerOf = (context: Context) => serviceOf(context).layers[layerIdOf(context)] ?? refuse(400, 'Invalid layer');

  function search(context: Context): object {
    const user = userOf(context);
    const words = (context.req.query('q') ?? '').split(' AND ')[0].toLowerCase().split(/\s+/);
    const results = featureServices
      .filter(({ isPrivate }) => !isPrivate || isRanger(user))
      .filter(({ title, snippet }) => words.every((word) => `${title} ${snippet}`.toLowerCase().includes(word)))
      .map(({ name, title, snippet }) => ({
        title,
        snippet,
        url: ownUrl(context) + SERVICE.replace(':service', name),
      }));
    return { total: results.length, results };
  }

  function describeService(context: Context): object {
    const { copyrightText, layers } = serviceOf(context);
    return { copyrightText, layers: layers.map(({ name }, id) => ({ id, name, type: 'Feature Layer' })) };
  }

  function describeLayer(context: Context): object {
    const { name, geometryType, drawingInfo } = layerOf(context);
    const { copyrightText } = serviceOf(context);
    return { id: layerIdOf(context), name, geometryType, drawingInfo, copyrightText, objectIdField: 'OBJECTID' };
  }

  /** Only the point layers have a ready picture; the legends of the others follow from their renderers. */
  function legend(context: Context): object {
    const picture =
      '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 20"><circle cx="10" cy="10" r="7" fill="#263c5d"/></svg>';
    const swatch = { imageData: btoa(picture), contentType: 'image/svg+xml', width: 20, height: 20 };
    const layers = serviceOf(context).layers.map(({ name, geometryType }, layerId) => ({
      layerId,
      legend: geometryType === 'esriGeometryPoint' ? [{ label: name, ...swatch }] : [],
    }));
    return { layers };
  }

  function style(context: Context): Response {
    const user = userOfToken(store.state, context.req.query('token')) ?? refuse(401, 'Invalid token.');
    if (!isRanger(user)) refuse(403, 'The account has no access to the basemaps.');
    const colors = basemapColors.get(context.req.param('style') ?? '') ?? refuse(404, 'There is no such style.');
    return Response.json(basemapStyle(colors, `${ownUrl(context)}/land`));
  }

  return new Hono({ strict: false })
    .route('/sharing/rest/oauth2/authorize', authorizeApp(store))
    .get('/sharing/rest/search', answering(search))
    .get(SERVICE, answering(describeService))
    .get(`${SERVICE}/legend`, answering(legend))
    .get(LAYER, answering(describeLayer))
    .get(
      `${LAYER}/query`,
      answering((context) => queryLayer(layerOf(context), context.req.query())),
    )
    .get('/styles/arcgis/:style', style)
    .get('/land', () => Response.json(land()));
}
