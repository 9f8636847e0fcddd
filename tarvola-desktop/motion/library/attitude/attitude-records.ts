import type { OptimizeRecord } from '../calibration/calibration-result';
import type { AttitudeTypeEnum } from '../foundation/enums';

export type Border = 'min' | 'max';

/** The bin in which a border stands, and the bins that it may move between. The border's own bin is included. */
export interface BorderIndex {
  start: number;
  current: number;
  end: number;
}

export type AxisIndex = Record<Border, BorderIndex>;
export type AttitudeIndex = Record<AttitudeTypeEnum, AxisIndex>;

export type StatusType = 'normal' | 'dec' | 'inc' | 'search';

/** By how many bins each kind of step moves a border. */
export const stepOffsets = { dec: -1, inc: 1, decdec: -2, incinc: 2 } as const;
export type StepType = keyof typeof stepOffsets;

export interface BorderStatus {
  attitude: AttitudeTypeEnum;
  border: Border;
  statusType: StatusType;
}

export interface BorderStep extends BorderStatus {
  stepType: StepType;
}

export interface AttitudeStepMessage {
  /** The current window. */
  index: AttitudeIndex;
  /** The candidate. */
  next: AttitudeIndex;
  /** Absent when the candidate is the current window. */
  step?: BorderStep;
  /** Absent until it is evaluated; null for a candidate out of range. */
  optimize?: OptimizeRecord | null;
}
