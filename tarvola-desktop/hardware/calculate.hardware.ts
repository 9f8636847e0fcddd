/*
 * Completes a stored position from its raw receiver values by writing the derived fields into the
 * same record. Earth-centred coordinates become latitude, longitude and altitude, and from these
 * follow validity, UTM coordinates and the light condition at the time of the fix. `position` runs
 * the steps in that order because the later ones read what the conversion wrote. A step that lacks
 * its input leaves the fields as they were or stores a negative or undefined result.
 */
import { getTimes } from 'suncalc';
import { FixType, LightCondition } from '#common/records/enumerations/event';
import type { EventDto } from '#common/records/events/event';
import type { PositionDto } from '#common/records/events/position';
import { UtilHardware } from './util.hardware';
import { toUtm } from './utm';

/** A position in its stored form. */
export interface PositionRecord extends Omit<PositionDto, keyof EventDto> {
  /** Milliseconds since 1970. */
  acquisitionTime?: number;
  satChannels?: string;
}

export interface GeographicPoint {
  latitude: number;
  longitude: number;
  altitude: number;
}

// The WGS 84 ellipsoid
const EQUATORIAL_RADIUS = 6378137;
const POLAR_RADIUS = 6356752.314245179;
const ECCENTRICITY_SQUARED = 0.0066943799901414;
const SECOND_ECCENTRICITY_SQUARED = 0.006739496742276434;

/** A receiver without a fix reports a point near the Earth's centre. */
const SMALLEST_RADIUS = 1_000_000;
/**
 * Wider than `VALID_ALTITUDES`, so a height cut off at this limit is still judged invalid.
 */
const ALTITUDE_LIMIT = 20_000;
const VALID_ALTITUDES = { min: -1000, max: 10_000 };
const VALID_FIX_TYPES = new Set<FixType | undefined>([
  FixType.TwoDFix,
  FixType.ThreeDFixNotValidated,
  FixType.ThreeDFixValidated,
]);

/** Derives from a device's Earth-centred fix what the cloud would otherwise supply. */
export class CalculateHardware {
  static position(position: PositionRecord): void {
    CalculateHardware.satCount(position);
    // Must precede the next three calls, which would otherwise work with absent or outdated
    // coordinates.
    CalculateHardware.coordinates(position);
    CalculateHardware.valid(position);
    CalculateHardware.utm(position);
    CalculateHardware.light(position);
  }

  static satCount(position: PositionRecord): void {
    // Entries are separated by semicolons and start with the satellite's id: `5,40;0,0;12,33`
    // gives 5, 0 and 12, of which two count.
    const satellites = (position.satChannels ?? '').split(';').map((entry) => entry.split(',')[0]);
    position.satCount = satellites.filter((id) => id !== '' && id !== '0').length;
  }

  static coordinates(position: PositionRecord): void {
    const { ecefX, ecefY, ecefZ } = position;
    if (ecefX != null && ecefY != null && ecefZ != null) {
      // If the conversion returns undefined, `Object.assign` copies nothing and existing
      // coordinates stay.
      Object.assign(position, CalculateHardware.ecefToWgs84(ecefX, ecefY, ecefZ));
    }
  }

  /** Bowring's closed form. Gives degrees to five places and whole metres. */
  static ecefToWgs84(x: number, y: number, z: number): GeographicPoint | undefined {
    // Written as a negated comparison so that NaN input is refused too.
    if (!(x * x + y * y + z * z >= SMALLEST_RADIUS ** 2)) {
      return undefined;
    }
    const axisDistance = Math.sqrt(x * x + y * y);
    const theta = Math.atan2(EQUATORIAL_RADIUS * z, POLAR_RADIUS * axisDistance);
    const latitude = Math.atan2(
      z + SECOND_ECCENTRICITY_SQUARED * POLAR_RADIUS * Math.sin(theta) ** 3,
      axisDistance - EQUATORIAL_RADIUS * ECCENTRICITY_SQUARED * Math.cos(theta) ** 3,
    );
    const curvatureRadius = EQUATORIAL_RADIUS / Math.sqrt(1 - ECCENTRICITY_SQUARED * Math.sin(latitude) ** 2);
    // For x = 6378237 and y = z = 0, the latitude is 0 and the curvature radius 6378137, which
    // leaves a height of 100 m.
    const height = axisDistance / Math.cos(latitude) - curvatureRadius;
    const rounded = (radians: number) => Math.round(CalculateHardware.degree(radians) * 1e5) / 1e5;
    return {
      latitude: rounded(latitude),
      longitude: rounded(Math.atan2(y, x)),
      altitude: Math.floor(Math.min(Math.max(height, -ALTITUDE_LIMIT), ALTITUDE_LIMIT)),
    };
  }

  static valid(position: PositionRecord): void {
    const { fixType, latitude, longitude, altitude, acquisitionTime } = position;
    // Only 0/0 together counts as no place; a point on the equator or the prime meridian may be
    // valid.
    const hasPlace = latitude != null && longitude != null && (latitude !== 0 || longitude !== 0);
    const hasAltitude = altitude != null && altitude >= VALID_ALTITUDES.min && altitude <= VALID_ALTITUDES.max;
    position.isValid =
      VALID_FIX_TYPES.has(fixType) && hasPlace && hasAltitude && UtilHardware.isValidAcquisitionTime(acquisitionTime);
  }

  static utm(position: PositionRecord): void {
    if (position.latitude != null && position.longitude != null) {
      Object.assign(position, toUtm(position.latitude, position.longitude));
    }
  }

  static light(position: PositionRecord): void {
    position.lightCondition = CalculateHardware.lightCondition(position);
  }

  static lightCondition(position: PositionRecord): LightCondition {
    if (!CalculateHardware.validCoordinates(position) || !CalculateHardware.validXYZ(position)) {
      return LightCondition.Undefined;
    }
    // No comparison with NaN holds, so a position without a time cannot be classed as dark,
    // twilight or bright.
    const time = position.acquisitionTime ?? NaN;
    // The library takes the square root of the observer's height, so heights below sea level are
    // raised to 0.
    const sun = getTimes(new Date(time), position.latitude, position.longitude, Math.max(position.altitude, 0));
    // In polar days and nights some of the sun's times do not occur.
    const isBefore = (moment: Date | null) => moment !== null && time < moment.getTime();
    const isAfter = (moment: Date | null) => moment !== null && time > moment.getTime();
    // Dark must be tested first, because a moment before dawn is also before sunrise. The nautical
    // times still decide when the sun stays too low for a civil dawn.
    if (isBefore(sun.nauticalDawn) || isAfter(sun.nauticalDusk) || isBefore(sun.dawn) || isAfter(sun.dusk)) {
      return LightCondition.Dark;
    }
    if (isBefore(sun.sunrise) || isAfter(sun.sunset)) {
      return LightCondition.Twilight;
    }
    // Both times must exist, so a day without sunrise or sunset ends as Unknown here.
    return isAfter(sun.sunrise) && isBefore(sun.sunset) ? LightCondition.Bright : LightCondition.Unknown;
  }

  static validCoordinates(position: PositionRecord): position is PositionRecord & GeographicPoint {
    const { latitude, longitude, altitude } = position;
    // A missing coordinate becomes NaN and fails its range test.
    return Math.abs(latitude ?? NaN) <= 90 && Math.abs(longitude ?? NaN) <= 180 && altitude != null;
  }

  static validXYZ({ ecefX, ecefY, ecefZ }: PositionRecord): boolean {
    // Only three exact zeros fail; absent values differ from 0 and pass.
    return ecefX !== 0 || ecefY !== 0 || ecefZ !== 0;
  }

  static degree(radians: number): number {
    return (radians * 180) / Math.PI;
  }

  static radian(degrees: number): number {
    return (degrees * Math.PI) / 180;
  }
}
