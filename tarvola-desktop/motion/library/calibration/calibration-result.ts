import type { Vector3 } from '#common/records/geometry';
import type { OptimizeDto } from '#common/records/motion/calibration';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import type { AttitudeRange } from '../config/attitude.config';
import type { CalibrateSettings } from '../config/calibrate.config';
import type { DeadReckoningSettings } from '../config/dead-reckoning.config';
import type { AttitudeTypeEnum } from '../foundation/enums';

/** What to add to the raw readings, and the spheres that they then lie on. */
export interface SensorOffsets {
  accOffset: Vector3;
  accRadius: number;
  magOffset: Vector3;
  magRadius: number;
  /** The angle between the field and the down direction. */
  magAngle: number;
  /** x is multiplied by 1 - `magScale` and y by 1 + `magScale`. */
  magScale: number;
}

/** The offsets of one time window or power cycle; `time` is its middle. */
export interface OffsetRecord extends SensorOffsets {
  time: number;
  startTime: number;
  endTime: number;
}

/** How the collar is mounted: the unit normals of two planes, and the mean static acceleration of a moving animal. */
export interface Planes {
  rollPlane: Vector3;
  pitchPlane: Vector3;
  downVector: Vector3;
}

export interface SampleRecord extends Planes {
  planeToDownAngle: number;
  /** Ascending by time. */
  offsets: OffsetRecord[];
}

export interface LocalOffset {
  time: number;
  offset: Vector3;
}

/** The roll and pitch within which movement counts. */
export type AttitudeWindow = Record<AttitudeTypeEnum, AttitudeRange>;

export type OptimizeRecord = Required<OptimizeDto>;

/** What a run reads of a stored calibration. Other fields are carried into the result unchanged. */
export interface CalibrationRecord {
  accSession: MotionSessionDto;
  magSession: MotionSessionDto;
  config?: CalibrateSettings;
  /** Results of an earlier run, to be reused. */
  sample?: SampleRecord;
  locals?: LocalOffset[];
  attitude?: AttitudeWindow;
}

/** The calibration of one window of fixes; the steps of a run fill it in. */
export interface CalibrationResult extends CalibrationRecord {
  startDate?: string;
  endDate?: string;
  numberOfPositions?: number;
  optimize?: OptimizeRecord;
  /** Metres; always the cost of `optimize`. */
  cost?: number;
}

/** The record that a run was given, with all that the run has found. `locals` is absent while they are switched off. */
export type Calibrated<Stored extends CalibrationRecord = CalibrationRecord> = Omit<Stored, 'locals'> &
  Pick<CalibrationResult, 'locals'> &
  Required<Omit<CalibrationResult, 'locals' | 'accSession' | 'magSession'>>;

/** What dead reckoning works with. It fails with "invalid calibration" while the results of a run are missing. */
export interface StoredCalibration extends CalibrationResult {
  id: number;
  collarId: number;
  correctionConfig?: DeadReckoningSettings;
}
