import type { CalibrationResult } from '../calibration/calibration-result';
import type { DeadReckoningSettings } from '../config/dead-reckoning.config';
import type { ThreadTypeEnum } from '../foundation/enums';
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
