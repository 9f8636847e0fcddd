import type { ServedFeature, ServedLayer } from './feature-services';

interface Extent {
  xmin: number;
  ymin: number;
  xmax: number;
  ymax: number;
}

const spatialReference = { wkid: 4326 };

const geometries: Record<ServedLayer['geometryType'], (places: number[][]) => object> = {
  esriGeometryPoint: ([[x, y]]) => ({ x, y }),
  esriGeometryPolyline: (places) => ({ paths: [places] }),
  esriGeometryPolygon: (places) => ({ rings: [places] }),
};

function extentOf(features: ServedFeature[]): Extent {
  const [xs, ys] = [0, 1].map((axis) => features.flatMap(({ places }) => places.map((place) => place[axis])));
  return { xmin: Math.min(...xs), ymin: Math.min(...ys), xmax: Math.max(...xs), ymax: Math.max(...ys) };
}

const overlap = (first: Extent, second: Extent) =>
  first.xmin <= second.xmax && first.xmax >= second.xmin && first.ymin <= second.ymax && first.ymax >= second.ymin;

/** Knows an envelope in degrees as `geometry`, `resultRecordCount` and `returnExtentOnly`. */
export function queryLayer({ features, geometryType }: ServedLayer, query: Partial<Record<string, string>>): object {
  const { geometry, resultRecordCount, returnExtentOnly } = query;
  if (returnExtentOnly === 'true') return { extent: { ...extentOf(features), spatialReference } };

  const envelope: Extent = geometry ? JSON.parse(geometry) : extentOf(features);
  const found = features
    .filter((feature) => overlap(envelope, extentOf([feature])))
    .slice(0, Number(resultRecordCount ?? features.length))
    .map((feature) => ({
      attributes: { OBJECTID: features.indexOf(feature) + 1, ...feature.attributes },
      geometry: geometries[geometryType](feature.places),
    }));
  return { objectIdFieldName: 'OBJECTID', geometryType, spatialReference, features: found };
}
