import { DegUtil } from '../foundation/deg.util';
import { ColorEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import type { DeepPartial } from './deep-partial';

type KmlLine = 'drPath' | 'gpsPath' | 'evaluatePath' | 'evaluateGpsPath' | 'uncorrectedDrPath';

const kmlColors: Record<KmlLine, string> = {
  drPath: ColorEnum.YELLOW,
  gpsPath: ColorEnum.RED,
  evaluatePath: ColorEnum.BLUE,
  evaluateGpsPath: ColorEnum.GREEN,
  uncorrectedDrPath: ColorEnum.CYAN,
};

export const UserDeadReckoningConfig = {
  skipPositionPercent: 0,
  /** 0 runs on the calling thread. */
  threads: 8,
  doLog: true,
  /** A path point is emitted after this time or this many metres, whichever comes first. */
  resolution: { time: TimeUtil.minutes(4), distance: 6 },
  stats: {
    enabled: false,
    onlyAtGps: false,
    movementQualifierInMeterPerSecond: 0.5,
    flags: { vedba: true, roll: true, pitch: true, heading: true },
  },
  correct: {
    angle: { enabled: false, max: DegUtil.toRadian(1) },
    velocitor: { enabled: false, maxPercentChange: 1 },
    vector: { enabled: true },
    uncorrected: { enabled: false },
  },
  output: {
    result: false,
    bin: true,
    gpx: false,
    geoJson: {
      enabled: false,
      timeWindow: TimeUtil.hours(16),
      drPath: true,
      gpsPath: true,
      gpsPoints: true,
      evaluatePath: true,
      evaluatePoints: true,
      evaluateGpsPath: true,
      evaluateGpsPoints: true,
      uncorrectedDrPath: true,
    },
    kml: { enabled: false, timeWindow: TimeUtil.hours(16), width: 3, ...kmlColors },
  },
};

export const DeadReckoningConfig = {
  ...structuredClone(UserDeadReckoningConfig),
  /** Full result buffers grow by this factor. */
  resizefactor: 2,
  /** Metres per second, for the first size of the result buffers. */
  speedForSizeEstimate: 1,
};

export type DeadReckoningSettings = DeepPartial<typeof DeadReckoningConfig>;
