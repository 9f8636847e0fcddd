import { FOREST } from '../../demo/project/herd';

/** Degrees east and north of the demo's forest. */
type Offset = [east: number, north: number];

export interface ServedFeature {
  places: number[][];
  attributes: Record<string, unknown>;
}

export interface ServedLayer {
  name: string;
  geometryType: 'esriGeometryPoint' | 'esriGeometryPolyline' | 'esriGeometryPolygon';
  drawingInfo: object;
  features: ServedFeature[];
}

export interface FeatureService {
  /** As it stands in the address. */
  name: string;
  title: string;
  snippet: string;
  copyrightText: string;
  isPrivate: boolean;
  layers: ServedLayer[];
}

const feature = (attributes: ServedFeature['attributes'], ...offsets: Offset[]): ServedFeature => ({
  attributes,
  places: offsets.map(([east, north]) => [FOREST.longitude + east, FOREST.latitude + north]),
});

/** A closed ring, clockwise. */
const patch = ([east, north]: Offset, radius: number): Offset[] =>
  [0, 1, 2, 3, 4, 5, 6, 0].map((corner) => {
    const [angle, reach] = [(corner * 2 * Math.PI) / 7, radius * (corner % 2 ? 0.8 : 1)];
    return [east + 1.5 * reach * Math.sin(angle), north + reach * Math.cos(angle)];
  });

const blue = [51, 136, 255, 255];
const navy = [38, 60, 93, 255];
const simple = (label: string, symbol: object) => ({ type: 'simple', label, symbol });

export const featureServices: FeatureService[] = [
  {
    name: 'Protected_Areas',
    title: 'Wildlife protection areas',
    snippet: 'Core zones and patrol trails of the forest',
    copyrightText: 'Forest & Park Authority',
    isPrivate: false,
    layers: [
      {
        name: 'Core zones',
        geometryType: 'esriGeometryPolygon',
        drawingInfo: {
          transparency: 60,
          renderer: simple('Core zone', { type: 'esriSFS', color: blue, outline: { width: 1, color: navy } }),
        },
        features: [
          feature({ Name: 'High moor', Hectares: 1240, DesignationDate: Date.UTC(1997, 5, 1) }, ...patch([0, 0], 0.02)),
          feature({ Name: 'Old spruces', Hectares: 690, Closed: true }, ...patch([0.08, -0.03], 0.015)),
        ],
      },
      {
        name: 'Patrol trails',
        geometryType: 'esriGeometryPolyline',
        drawingInfo: { renderer: simple('Trail', { type: 'esriSLS', color: blue, width: 3 }) },
        features: [feature({ Name: 'Ridge trail' }, [-0.08, 0.04], [-0.02, 0.03], [0.05, 0.015], [0.11, 0])],
      },
    ],
  },
  {
    name: 'Den_Sites',
    title: 'Wildlife den sites',
    snippet: 'Known dens, for rangers only',
    copyrightText: 'Ranger Service',
    isPrivate: true,
    layers: [
      {
        name: 'Den sites',
        geometryType: 'esriGeometryPoint',
        drawingInfo: { renderer: simple('Den', { type: 'esriSMS', color: navy, size: 10 }) },
        features: [
          feature({ Name: 'Rock den', Cubs: 2, SurveyDate: '202405140630' }, [-0.05, 0.015]),
          feature({ Name: 'Root den', Cubs: 3, SurveyDate: '20240521' }, [0.04, -0.02]),
          feature({ Name: 'Scree den', Cubs: 0, SurveyDate: null }, [0.06, 0.03]),
        ],
      },
    ],
  },
];
