import type { CoordinateDto } from '#common/records/geometry';
import { ArrayUtil } from '../foundation/array.util';
import { DegUtil } from '../foundation/deg.util';
import type { BigXY, Vector2 } from '../foundation/types';
import { XYDataCalc } from './xy-data.calc';
import { FULL_TURN, XYCalc } from './xy.calc';

/** Radians. */
export interface LatLon {
  lat: number;
  lon: number;
}

const { sin, cos } = Math;

/** Positions on a spherical earth; distances are metres. */
export class CoordinateCalc {
  static readonly EARTH_RADIUS = 6_371_000;

  static fromDeg({ latitude, longitude }: CoordinateDto): LatLon {
    return { lat: DegUtil.toRadian(latitude), lon: DegUtil.toRadian(longitude) };
  }

  static toDeg({ lat, lon }: LatLon): CoordinateDto {
    return { latitude: DegUtil.fromRadian(lat), longitude: DegUtil.fromRadian(lon) };
  }

  static fromPositions(positions: CoordinateDto[]): LatLon[] {
    return positions.map(CoordinateCalc.fromDeg);
  }

  static distance(from: LatLon, to: LatLon): number {
    const haversine =
      sin((to.lat - from.lat) / 2) ** 2 + cos(from.lat) * cos(to.lat) * sin((to.lon - from.lon) / 2) ** 2;
    return 2 * Math.atan2(Math.sqrt(haversine), Math.sqrt(1 - haversine)) * CoordinateCalc.EARTH_RADIUS;
  }

  static degDistance(from: CoordinateDto, to: CoordinateDto): number {
    return CoordinateCalc.distance(CoordinateCalc.fromDeg(from), CoordinateCalc.fromDeg(to));
  }

  static _heading(from: LatLon, to: LatLon): Vector2 {
    const lon = to.lon - from.lon;
    return [sin(lon) * cos(to.lat), cos(from.lat) * sin(to.lat) - sin(from.lat) * cos(to.lat) * cos(lon)];
  }

  /** The unit vector (east, north) towards `to`; zeros when the points coincide. */
  static heading(from: LatLon, to: LatLon): Vector2 {
    const heading = CoordinateCalc._heading(from, to);
    return XYCalc.divide(heading, XYCalc.magnitude(heading) || 1);
  }

  static headingAngle(from: LatLon, to: LatLon): number {
    return XYCalc.headingAngle(CoordinateCalc._heading(from, to));
  }

  /** The displacements (east, north) between consecutive coordinates. */
  static toVector(coordinates: LatLon[]): BigXY {
    const [east, north] = ArrayUtil.BigXY(coordinates.length - 1);
    for (let i = 0; i < east.length; i++) {
      const [from, to] = [coordinates[i], coordinates[i + 1]];
      [east[i], north[i]] = XYCalc.scale(CoordinateCalc.heading(from, to), CoordinateCalc.distance(from, to));
    }
    return [east, north];
  }

  static nextWithDistanceAndHeading(from: LatLon, distance: number, bearing: number): LatLon {
    const arc = distance / CoordinateCalc.EARTH_RADIUS;
    const lat = Math.asin(sin(from.lat) * cos(arc) + cos(from.lat) * sin(arc) * cos(bearing));
    const turn = Math.atan2(sin(bearing) * sin(arc) * cos(from.lat), cos(arc) - sin(from.lat) * sin(lat));
    return { lat, lon: CoordinateCalc.normLon(from.lon + turn) };
  }

  static nextWithVector(from: LatLon, vector: Vector2): LatLon {
    return CoordinateCalc.nextWithDistanceAndHeading(from, XYCalc.magnitude(vector), XYCalc.headingAngle(vector));
  }

  /** Walks the path from `start` and overwrites each vector with the latitude and longitude reached, in radians. */
  static fromVectors(
    start: LatLon,
    path: BigXY,
    distances: ArrayLike<number> = XYDataCalc.magnitude(path),
    bearings: ArrayLike<number> = XYDataCalc.headingAngle(path),
    startIndex = 0,
    endIndex = path[0].length,
  ): void {
    let point = start;
    for (let i = startIndex; i < endIndex; i++) {
      point = CoordinateCalc.nextWithDistanceAndHeading(point, distances[i], bearings[i]);
      path[0][i] = point.lat;
      path[1][i] = point.lon;
    }
  }

  static normLon(lon: number): number {
    return ((lon + 3 * Math.PI) % FULL_TURN) - Math.PI;
  }

  /** Radians to degrees, in place. */
  static degs(coordinates: BigXY): void {
    XYDataCalc.scale(coordinates, 180 / Math.PI);
  }
}
