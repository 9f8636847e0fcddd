import { getPosition, getTimes } from 'suncalc';
import { ecefToWgs84, type GeodeticPosition } from '#common/kpf/ecef-to-wgs84';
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

const VALID_ALTITUDES = { min: -1000, max: 10_000 };
const VALID_FIX_TYPES = new Set<FixType | undefined>([
  FixType.TwoDFix,
  FixType.ThreeDFixNotValidated,
  FixType.ThreeDFixValidated,
]);

/** Below it the sun rises and sets on every day of the year, however high the observer. */
const DAILY_SUNRISE_LATITUDE = 60;
/** Heights of the sun in degrees, and how far the air lifts it at the horizon. */
const [CIVIL_DAWN, SUNRISE, REFRACTION] = [-6, -0.833, 0.484];

/** Derives from a device's Earth-centred fix what the cloud would otherwise supply. */
export class CalculateHardware {
  static readonly ecefToWgs84 = ecefToWgs84;

  static position(position: PositionRecord): void {
    CalculateHardware.satCount(position);
    CalculateHardware.coordinates(position);
    CalculateHardware.valid(position);
    CalculateHardware.utm(position);
    CalculateHardware.light(position);
  }

  static satCount(position: PositionRecord): void {
    // Each entry begins with a satellite's number, or with nothing.
    position.satCount = position.satChannels?.match(/(?<=^|;)[1-9]/g)?.length ?? 0;
  }

  static coordinates(position: PositionRecord): void {
    const { ecefX, ecefY, ecefZ } = position;
    if (ecefX != null && ecefY != null && ecefZ != null) {
      Object.assign(position, CalculateHardware.ecefToWgs84(ecefX, ecefY, ecefZ));
    }
  }

  static valid(position: PositionRecord, maxTime?: number): void {
    const { fixType, latitude, longitude, altitude, acquisitionTime } = position;
    const hasPlace = latitude != null && longitude != null && (latitude !== 0 || longitude !== 0);
    const hasAltitude = altitude != null && altitude >= VALID_ALTITUDES.min && altitude <= VALID_ALTITUDES.max;
    position.isValid =
      VALID_FIX_TYPES.has(fixType) &&
      hasPlace &&
      hasAltitude &&
      UtilHardware.isValidAcquisitionTime(acquisitionTime, maxTime);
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
    const time = position.acquisitionTime ?? NaN;
    // There its height tells as much as its times, which take far longer to work out.
    if (Math.abs(position.latitude) < DAILY_SUNRISE_LATITUDE) {
      const { altitude } = getPosition(new Date(time), position.latitude, position.longitude);
      const height = altitude - REFRACTION + (2.076 * Math.sqrt(Math.max(position.altitude, 0))) / 60;
      if (height < CIVIL_DAWN) return LightCondition.Dark;
      if (height < SUNRISE) return LightCondition.Twilight;
      if (height > SUNRISE) return LightCondition.Bright;
    }
    const sun = getTimes(new Date(time), position.latitude, position.longitude, Math.max(position.altitude, 0));
    // In polar days and nights some of the sun's times do not occur.
    const isBefore = (moment: Date | null) => moment !== null && time < moment.getTime();
    const isAfter = (moment: Date | null) => moment !== null && time > moment.getTime();
    if (isBefore(sun.nauticalDawn) || isAfter(sun.nauticalDusk) || isBefore(sun.dawn) || isAfter(sun.dusk)) {
      return LightCondition.Dark;
    }
    if (isBefore(sun.sunrise) || isAfter(sun.sunset)) {
      return LightCondition.Twilight;
    }
    return isAfter(sun.sunrise) && isBefore(sun.sunset) ? LightCondition.Bright : LightCondition.Unknown;
  }

  static validCoordinates(position: PositionRecord): position is PositionRecord & GeodeticPosition {
    const { latitude, longitude, altitude } = position;
    return Math.abs(latitude ?? NaN) <= 90 && Math.abs(longitude ?? NaN) <= 180 && altitude != null;
  }

  static validXYZ({ ecefX, ecefY, ecefZ }: PositionRecord): boolean {
    return ecefX !== 0 || ecefY !== 0 || ecefZ !== 0;
  }

  static degree(radians: number): number {
    return (radians * 180) / Math.PI;
  }

  static radian(degrees: number): number {
    return (degrees * Math.PI) / 180;
  }
}
