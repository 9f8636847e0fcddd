import type { CalibrationResult, OptimizeRecord } from '../calibration/calibration-result';
import type { AccOffsetSettings } from '../config/acc-offset.config';
import type { DeadReckoningSettings } from '../config/dead-reckoning.config';
import type { ThreadTypeEnum } from '../foundation/enums';
import type { BigXY, TimeWindow } from '../foundation/types';
import type { TimedPosition } from '../positions/position-help.service';
import type { DataRequest } from '../requests/data-request';
import type { BinDescriptor } from '../sectors/sector-records';

/** Tells a worker to drop what it kept from earlier jobs. It is not answered. */
export const CLEAR = 'clear';

export interface SessionJob {
  type: typeof ThreadTypeEnum.SESSION;
  bin: BinDescriptor;
  startSector: number;
  /** Included. */
  endSector: number;
  /** Replaces the configured gaps unless it is 0. */
  sessionGap?: number;
}

export interface MotionJob {
  type: typeof ThreadTypeEnum.MOTION;
  request: DataRequest;
}

/** What every calibration and dead-reckoning job carries. The calibration's settings ride in `result`. */
export interface CalibrationJob<Type extends ThreadTypeEnum = ThreadTypeEnum> {
  type: Type;
  result: CalibrationResult;
  positions: TimedPosition[];
  zoom: number;
  deadReckoningConfig?: DeadReckoningSettings;
}

/** What the attitude workers need of a search. The three grids lie in shared memory. */
export interface AttitudeSetUp {
  load: BigXY;
  optimize: OptimizeRecord;
  positionPath: BigXY;
  compact: BigXY;
}

export interface LoadJob extends CalibrationJob {
  load: BigXY;
  /** The first of the job's segments among all; absent for a job with all fixes. */
  positionIndex?: number;
}

export interface SampleJob extends CalibrationJob {
  /** Absent to build the whole sample record. */
  splits?: TimeWindow[];
}

export interface AccOffsetJob extends CalibrationJob {
  splits: TimeWindow[];
  accOffsetConfig: AccOffsetSettings;
}

export interface ChunkJob extends CalibrationJob {
  chunkIndex: number;
  chunkEndIndex: number;
}
