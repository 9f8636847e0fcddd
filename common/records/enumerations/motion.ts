/*
 * Names the motion data types and the binary formats for them.
 */
import type { ValueOf } from './value-of';

/** Acceleration or magnetic field. */
export const MotionDataType = {
  ACC: 'ACC',
  MAG: 'MAG',
} as const;
/**
 * DeviceDataType spells these 'ACCELERATION' and 'MAGNETIC_FIELD', so `isMotionData('ACC')` is
 * false.
 */
export type MotionDataType = ValueOf<typeof MotionDataType>;

export const MotionBinFormat = {
  COLLAR: 'COLLAR',
  MOTION: 'MOTION',
  OLD_FORMAT: 'OLD_FORMAT',
} as const;
export type MotionBinFormat = ValueOf<typeof MotionBinFormat>;
