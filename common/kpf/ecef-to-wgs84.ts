/*
 * Converts earth-centred coordinates in metres into latitude, longitude and altitude on the WGS84
 * ellipsoid. The constants derive from the equatorial radius and the eccentricity once, when the
 * module loads, and the conversion then needs one pass without iteration. Degrees are rounded and
 * the altitude is limited at the end, so the full precision is kept until then. Callers have to
 * handle `undefined` for points too near the centre.
 */
import { clamp } from '../clamp';

export interface GeodeticPosition {
  /**
   * Degrees, positive to the north.
   */
  latitude: number;
  /**
   * Degrees between -180 and 180, positive to the east.
   */
  longitude: number;
  /**
   * Metres above the ellipsoid, which is not the same as above sea level.
   */
  altitude: number;
}

/**
 * The equatorial radius in metres, so the coordinates have to be in metres too.
 */
const semiMajorAxis = 6_378_137;
const eccentricitySquared = 0.081819190842622 ** 2;
/**
 * The polar radius, about 6,356,752 m.
 */
const semiMinorAxis = semiMajorAxis * Math.sqrt(1 - eccentricitySquared);
const secondEccentricitySquared = (semiMajorAxis ** 2 - semiMinorAxis ** 2) / semiMinorAxis ** 2;
/**
 * Metres. Coordinates far from the surface end at this bound instead of giving a huge altitude.
 */
const altitudeLimit = 20_000;

/**
 * Bowring's closed form; gives degrees to five places and whole metres. Nothing within 1,000 km of the earth's centre,
 * which is where a missing fix lies.
 */
export function ecefToWgs84(x: number, y: number, z: number): GeodeticPosition | undefined {
  // Compares squares, 1e12 being 1,000,000 m squared. The condition is negated instead of written
  // with `<` so that NaN, for which every comparison is false, also ends here.
  if (!(x * x + y * y + z * z >= 1e12)) return undefined;
  const axisDistance = Math.sqrt(x * x + y * y);
  // A helper angle, close to the latitude, from which the next step gets the latitude directly.
  // `atan2` also copes with a distance of zero from the axis, where a division would not.
  const angle = Math.atan2(semiMajorAxis * z, semiMinorAxis * axisDistance);
  const latitude = Math.atan2(
    z + secondEccentricitySquared * semiMinorAxis * Math.sin(angle) ** 3,
    axisDistance - eccentricitySquared * semiMajorAxis * Math.cos(angle) ** 3,
  );
  // The distance from the surface to the earth's axis, measured along the vertical at this
  // latitude.
  const curvatureRadius = semiMajorAxis / Math.sqrt(1 - eccentricitySquared * Math.sin(latitude) ** 2);
  // For x = 6,378,237 and y = z = 0, the latitude is 0 and the radius 6,378,137, which leaves a
  // height of 100 m.
  const height = axisDistance / Math.cos(latitude) - curvatureRadius;
  return {
    latitude: roundedDegrees(latitude),
    longitude: roundedDegrees(Math.atan2(y, x)),
    altitude: Math.floor(clamp(height, -altitudeLimit, altitudeLimit)),
  };
}

function roundedDegrees(radians: number): number {
  // `toFixed` gives text, hence `Number`. 0.5 radians are 28.647889… degrees and become 28.64789.
  return Number(((radians * 180) / Math.PI).toFixed(5));
}
