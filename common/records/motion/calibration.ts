import type { MotionSessionDto } from './motion-file';

export interface OptimizeSummary {
  /** Radians. */
  angle: number;
  cost: number;
  gpsDistance: number;
  pathDistance: number;
}

/** The summary form of a calibration leaves the series out. */
export interface OptimizeDto extends OptimizeSummary {
  costs?: Float64Array;
  velocitors?: Float64Array;
  gpsDistances?: Float32Array;
  pathDistances?: Float32Array;
}

export interface RefineResult {
  cost: number;
  deltaCost: number;
  /** Milliseconds since 1970. */
  timestamp: number;
  /** Milliseconds. */
  duration: number;
}

/** One trial of the refinement: a configuration value was changed and the calibration run again. */
export interface DrRefineStepDto {
  calibrationId: number;
  /** The dotted path of the value inside the calibration's `config`. */
  key: string;
  index?: number;
  step: number;
  /** A value set in place of adding `step`. */
  set?: number | boolean;
  value: number | boolean;
  secondKey?: string;
  secondValue?: number | boolean;
  useCost2?: boolean;
  result: RefineResult;
  result2?: RefineResult;
  didImprove: boolean;
}

export interface DrCalibrationDto {
  id: number;
  creationDate?: string;
  collarId: number;
  /** The times of the first and the last fix. */
  startDate: string;
  endDate: string;
  accSession: MotionSessionDto;
  magSession: MotionSessionDto;
  numberOfPositions: number;
  /** Absent until calibrated. */
  cost?: number;
  /** The cost after the path correction. */
  cost2?: number;
  optimize?: OptimizeDto;
  /** Stored path segments; a complete calibration has one fewer than it has fixes. */
  dataCount: number;
  refineSteps: DrRefineStepDto[];
  /** Percent. */
  refineProgress: number;

  /** The times of the fixes that it was made with, absent in the summary form and in calibrations of old versions. */
  fixTimes?: string[];

  // The motion library's own records, absent in the summary form
  config?: object;
  sample?: object;
  attitude?: object;
  locals?: object[];
  correctionConfig?: object;
}
