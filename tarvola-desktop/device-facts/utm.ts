import { clamp } from '#common/clamp';

export interface UtmCoordinates {
  utmEasting: number;
  utmNorthing: number;
  utmZone: number;
  utmLetter: string;
}

/** The polar radius of curvature times the UTM scale factor, in metres. */
const SCALED_RADIUS = 6397033.7875500005;
const SECOND_ECCENTRICITY = 0.0820944379;
const SECOND_ECCENTRICITY_SQUARED = 0.006739496742;
const FALSE_EASTING = 500_000;
const FALSE_NORTHING = 10_000_000;
const LAST_ZONE = 60;
/** Bands of 8° from 80° south; the outermost two reach to the poles. */
const BANDS = 'CDEFGHJKLMNPQRSTUVWX';
const RADIANS = Math.PI / 180;

/** Projects degrees to UTM with the closed formulas of Coticchia and Surace, on the regular 6° zones. */
export function toUtm(latitude: number, longitude: number): UtmCoordinates {
  const utmZone = Math.min(Math.floor(longitude / 6 + 31), LAST_ZONE);
  const phi = latitude * RADIANS;
  const fromMeridian = (longitude - (6 * utmZone - 183)) * RADIANS;
  const cosineSquared = Math.cos(phi) ** 2;
  const xi = Math.atanh(Math.cos(phi) * Math.sin(fromMeridian));
  const eta = Math.atan(Math.tan(phi) / Math.cos(fromMeridian)) - phi;

  const eastingTerm = SECOND_ECCENTRICITY ** 2 * cosineSquared;
  const easting = ((xi * SCALED_RADIUS) / Math.sqrt(1 + eastingTerm)) * (1 + (eastingTerm * xi ** 2) / 6);
  const northingTerm = SECOND_ECCENTRICITY_SQUARED * cosineSquared;
  const northing =
    ((eta * SCALED_RADIUS) / Math.sqrt(1 + northingTerm)) * (1 + (northingTerm * xi ** 2) / 2) + meridianArc(phi);

  const band = clamp(Math.floor(latitude / 8) + 10, 0, BANDS.length - 1);
  return {
    utmEasting: Math.round(easting + FALSE_EASTING),
    utmNorthing: Math.round(northing + (latitude < 0 ? FALSE_NORTHING : 0)),
    utmZone,
    utmLetter: BANDS[band],
  };
}

/** The scaled distance from the equator along a meridian. */
function meridianArc(phi: number): number {
  const cosineSquared = Math.cos(phi) ** 2;
  const doubleSine = Math.sin(2 * phi);
  const first = phi + doubleSine / 2;
  const second = (3 * first + doubleSine * cosineSquared) / 4;
  const third = (5 * second + doubleSine * cosineSquared ** 2) / 3;
  return SCALED_RADIUS * (phi - 0.005054622556 * first + 4.258201531e-5 * second - 1.674057895e-7 * third);
}
