import type { Vector3 } from '#common/records/geometry';
import type { OptimizeDto } from '#common/records/motion/calibration';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import type { AttitudeRange } from '../config/attitude.config';
import type { CalibrateSettings } from '../config/calibrate.config';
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

export interface SampleRecord {
  rollPlane: Vector3;
  pitchPlane: Vector3;
  downVector: Vector3;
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
