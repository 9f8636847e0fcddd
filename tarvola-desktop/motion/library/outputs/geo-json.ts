/*
 * Turns the segments of a result, and the evaluation data if present, into GeoJSON layers. A layer
 * appears as a key only when its switch in the configuration is on and its data exist. The fixes
 * are taken from the segments once and serve both as a line and as points.
 */
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import type { Vector2 } from '../foundation/types';
import type { DatedCoordinate, SegmentStats } from '../paths/dr-data';
import { PositionHelpService } from '../positions/position-help.service';
import { uncorrectedLines, type OutputContent } from './output-windows';

interface LineFeature {
  type: 'Feature';
  geometry: { type: 'LineString'; coordinates: Vector2[] };
  /** GeoJSON requires the member, so a line without statistics says null. */
  properties: SegmentStats | null;
}

interface PointCollection {
  type: 'FeatureCollection';
  features: { type: 'Feature'; geometry: { type: 'Point'; coordinates: Vector2 }; properties: { date: string } }[];
}

/**
 * The drawn and the uncorrected dead-reckoning paths are lists of lines, while the other paths are
 * one line each.
 */
export type GeoJsonLayers = Partial<
  Record<'evaluateGpsPath' | 'evaluatePath' | 'gpsPath', LineFeature> &
    Record<'evaluateGpsPoints' | 'evaluatePoints' | 'gpsPoints', PointCollection> &
    Record<'drPath' | 'uncorrectedDrPath', LineFeature[]>
>;

const line = (points: DatedCoordinate[], stats?: SegmentStats): LineFeature => ({
  type: 'Feature',
  geometry: { type: 'LineString', coordinates: PositionHelpService.toLonLat(points) },
  properties: stats ?? null,
});

/**
 * GeoJSON puts longitude before latitude. Each point keeps its own date, which a line feature
 * cannot carry for its single vertices here.
 */
const collection = (points: DatedCoordinate[]): PointCollection => ({
  type: 'FeatureCollection',
  features: points.map(({ longitude, latitude, date }) => ({
    type: 'Feature',
    geometry: { type: 'Point', coordinates: [longitude, latitude] },
    properties: { date },
  })),
});

export function geoJsonLayers({ segments, allPositions, evaluatePath }: OutputContent): GeoJsonLayers {
  const isOn = DeadReckoningConfig.output.geoJson;
  const fixes = PositionHelpService.fromResult(segments);
  const layers: GeoJsonLayers = {};
  if (allPositions && isOn.evaluateGpsPath) layers.evaluateGpsPath = line(allPositions);
  // An empty list passes this test too and gives a collection without features; only missing
  // positions leave the key out.
  if (allPositions && isOn.evaluateGpsPoints) layers.evaluateGpsPoints = collection(allPositions);
  if (evaluatePath && isOn.evaluatePath) layers.evaluatePath = line(evaluatePath);
  if (evaluatePath && isOn.evaluatePoints) layers.evaluatePoints = collection(evaluatePath);
  // The start position is put in front of the coordinates, so a segment with 3 coordinates becomes
  // a line of 4 points with that segment's statistics.
  if (isOn.drPath)
    layers.drPath = segments.map(({ startPosition, coordinates, stats }) =>
      line([startPosition, ...coordinates], stats),
    );
  if (isOn.gpsPath) layers.gpsPath = line(fixes);
  if (isOn.gpsPoints) layers.gpsPoints = collection(fixes);
  // The arrow function matters: passing `line` straight to map would hand it the index as `stats`.
  if (isOn.uncorrectedDrPath) layers.uncorrectedDrPath = uncorrectedLines(segments).map((points) => line(points));
  return layers;
}
