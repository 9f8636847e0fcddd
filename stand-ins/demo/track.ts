/*
 * Generates a collar's positions as a random walk, together with the battery, temperature and
 * satellite readings of each. track steps through time, moves the animal according to the sun's
 * height, adds a measuring error and has fix fill in the details of the place. One Random, seeded
 * with the collar's id, feeds all draws, so the same plan gives the same track. Adding, dropping
 * or reordering a draw therefore changes the positions that follow it.
 */
import type { OriginCode } from '#common/records/enumerations/event';
import type { PositionDto } from '#common/records/events/position';
import { SATELLITE_CHANNELS } from '#common/records/events/position';
import type { CoordinateDto } from '#common/records/geometry';
import { toUtm } from '#desktop/device-facts/utm';
import { Random } from './random';
import { DAY, HOUR, iso, MINUTE, SECOND } from './time';

export interface TrackPlan {
  collarId: number;
  home: CoordinateDto;
  /** Metres that the animal strays from the middle of its range. */
  range: number;
  /**
   * In milliseconds since 1970, like to and diedAt. A position falls on to itself if the interval
   * divides the span evenly.
   */
  from: number;
  to: number;
  interval: number;
  originCode: OriginCode;
  /** The main battery runs down to this. */
  lastVoltage: number;
  /** The collar lies still from then on. */
  diedAt?: number;
  /** Where the animal is, when its way is given and not left to chance. */
  placeAt?: (time: number) => CoordinateDto;
}

const RADIANS = Math.PI / 180;
const METRES_PER_DEGREE = 111_320;
const round = (value: number, digits: number) => Math.round(value * 10 ** digits) / 10 ** digits;

/**
 * Treats the ground as flat, which does for distances within an animal's range. At latitude 60,
 * 1113.2 metres north add 0.01 degrees, while the same way east adds 0.02, since the cosine there
 * is 0.5. Seven digits keep about a centimetre.
 */
export function displaced({ latitude, longitude }: CoordinateDto, east: number, north: number): CoordinateDto {
  return {
    latitude: round(latitude + north / METRES_PER_DEGREE, 7),
    longitude: round(longitude + east / METRES_PER_DEGREE / Math.cos(latitude * RADIANS), 7),
  };
}

/** 1 at midsummer, -1 at midwinter. */
const season = (time: number) => Math.cos((2 * Math.PI * (time - Date.UTC(2000, 5, 21))) / (365.2422 * DAY));

/** Degrees above the horizon, good to a degree or two. */
export function sunElevation(time: number, { latitude, longitude }: CoordinateDto): number {
  const declination = 23.44 * RADIANS * season(time);
  // The sun's angle from its highest point, taken from UTC and the longitude. At 12:00 UTC and
  // longitude 0 it is 0; each degree further east brings noon four minutes forward.
  const hourAngle = (((time % DAY) / DAY) * 360 + longitude - 180) * RADIANS;
  const north = latitude * RADIANS;
  const sine = Math.sin(north) * Math.sin(declination) + Math.cos(north) * Math.cos(declination) * Math.cos(hourAngle);
  return Math.asin(sine) / RADIANS;
}

/**
 * The warmest time lags midsummer by 25 days. With the sun at 60 degrees it then gives 11 + 8 + 5
 * = 24, and in the coldest time with the sun at -60 it gives 11 - 8 - 5 = -2.
 */
export const airTemperature = (time: number, sun: number) => Math.round(11 + 8 * season(time - 25 * DAY) + sun / 12);

/** From 0 to 1: most at dusk and dawn, least by day. */
export const liveliness = (sun: number) => (Math.abs(sun) < 14 ? 1 : sun < 0 ? 0.6 : 0.2);

/**
 * Metres from the earth's centre on the WGS 84 ellipsoid. Latitude, longitude and altitude 0 give
 * 6378137, 0, 0. The flattening enters ecefZ once more, because radius is measured along the
 * vertical to the axis and not to the centre.
 */
function earthCentred({ latitude, longitude }: CoordinateDto, altitude: number) {
  const eccentricitySquared = 0.00669438;
  const sine = Math.sin(latitude * RADIANS);
  const radius = 6_378_137 / Math.sqrt(1 - eccentricitySquared * sine ** 2);
  const fromAxis = (radius + altitude) * Math.cos(latitude * RADIANS);
  return {
    ecefX: Math.round(fromAxis * Math.cos(longitude * RADIANS)),
    ecefY: Math.round(fromAxis * Math.sin(longitude * RADIANS)),
    ecefZ: Math.round((radius * (1 - eccentricitySquared) + altitude) * sine),
  };
}

function fix(place: CoordinateDto, sun: number, withChannels: boolean, random: Random): Omit<PositionDto, 'idDevice'> {
  // A smooth landscape between 680 and 1120 metres, so neighbouring places have similar heights;
  // the last term is the measuring error.
  const altitude = round(
    900 + 220 * Math.sin(place.latitude * 95) * Math.cos(place.longitude * 70) + 4 * random.normal(),
    1,
  );
  // About three fixes in a hundred have three satellites and count as two-dimensional; the others
  // have 4 to 11.
  const satCount = random.next() < 0.03 ? 3 : random.whole(4, 11);
  // Three ids are set aside for each channel, 1 to 3 for the first and 4 to 6 for the second, so
  // no satellite appears twice in a fix.
  const channels = SATELLITE_CHANNELS.slice(0, withChannels ? satCount : 0).flatMap((channel, index) => [
    [`ch${channel}SatId`, 3 * index + random.whole(1, 3)],
    [`ch${channel}SatCnr`, random.whole(28, 48)],
  ]);
  // The dop falls as satellites are added: with 8 of them it lies between 0.6 + 4 / 8 = 1.1 and
  // 0.6 + 12 / 8 = 2.1.
  return {
    ...place,
    ...earthCentred(place, altitude),
    ...toUtm(place.latitude, place.longitude),
    ...Object.fromEntries(channels),
    altitude,
    satCount,
    dop: round(0.6 + random.between(4, 12) / satCount, 1),
    fixType: satCount === 3 ? 'TWO_D_FIX' : satCount === 4 ? 'THREE_D_FIX_NOT_VALIDATED' : 'THREE_D_FIX_VALIDATED',
    lightCondition: sun > 0 ? 'BRIGHT' : sun > -12 ? 'TWILIGHT' : 'DARK',
    isValid: true,
  };
}

/** An animal that keeps its heading for a while, rests by day, and is drawn to a spot that wanders through its range. */
export function* track(plan: TrackPlan): Generator<PositionDto> {
  const { collarId, home, range, from, to, interval, diedAt = Infinity } = plan;
  const random = new Random(collarId);
  const phase = random.between(0, 2 * Math.PI);
  // A random walk spreads with the square root of time, so four times the interval only doubles
  // the stride. With a range of 1000 metres and hourly fixes it is 120 metres.
  const stride = 0.12 * range * Math.sqrt(interval / HOUR);
  // The share of the way to the wandering spot that one step makes good. The cap is reached at
  // intervals of 12 hours and keeps longer ones from jumping onto the spot.
  const pull = Math.min(0.3, (0.025 * interval) / HOUR);
  let [east, north, heading] = [0, 0, phase];

  for (let time = from; time <= to; time += interval) {
    const sun = sunElevation(time, home);
    if (time < diedAt) {
      // The logarithm makes many short steps and a few long ones, with a mean of 1. It takes 1
      // minus the draw because a draw can be 0 but not 1.
      const step = stride * liveliness(sun) * -Math.log(1 - random.next());
      const drift = phase + (time - from) / (9 * DAY);
      heading += 0.8 * random.normal();
      east += step * Math.sin(heading) + pull * (0.7 * range * Math.sin(drift) - east);
      north += step * Math.cos(heading) + pull * (0.7 * range * Math.cos(0.6 * drift) - north);
    }
    // The last day has no failed fixes and carries the satellite channels.
    const isRecent = to - time < DAY;
    const hasFix = isRecent || random.next() > 0.015;
    const [errorEast, errorNorth] = [4 * random.normal(), 4 * random.normal()];
    const place = plan.placeAt
      ? displaced(plan.placeAt(time), errorEast, errorNorth)
      : displaced(home, east + errorEast, north + errorNorth);
    // When from equals to, the divisor 1 avoids 0 / 0, and spent is 0.
    const spent = (time - from) / (to - from || 1);
    const received = iso(time + 3 * MINUTE + random.whole(0, 240) * SECOND);
    // The main voltage falls with the square of the time spent: with a lastVoltage of 3.26 it is
    // still about 3.56 halfway. Mortality is reported only after the collar has lain still for
    // more than a day.
    yield {
      idDevice: collarId,
      acquisitionTime: iso(time),
      scts: received,
      insertTs: received,
      originCode: plan.originCode,
      mortalityStatus: time > diedAt + DAY ? 'MORTALITY_NO_RADIUS' : 'NOTHING_DETECTED',
      mainVoltage: round(3.66 - (3.66 - plan.lastVoltage) * spent ** 2 + 0.006 * random.normal(), 2),
      backupVoltage: round(3.62 - 0.08 * spent, 2),
      temperature: airTemperature(time, sun) + random.whole(-1, 2),
      ...(hasFix ? fix(place, sun, isRecent, random) : { fixType: 'NO_FIX', satCount: 0, isValid: false }),
    };
  }
}
