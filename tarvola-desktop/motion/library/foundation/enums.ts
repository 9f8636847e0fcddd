/*
 * Gathers the library's shared constants: error, bin format and data type enums are passed on
 * under shorter names, and the others are defined here. Each object defined here has a type of the
 * same name, derived from its literal values, so one import serves both for the value and for the
 * annotation.
 */
import type { ValueOf } from '#common/records/enumerations/value-of';

export { MotionErrorEnum as ErrorEnum } from '#common/motion-error.enum';
export { MotionBinFormat as BinFormatEnum, MotionDataType as DataTypeEnum } from '#common/records/enumerations/motion';

export const AttitudeTypeEnum = { ROLL: 'roll', PITCH: 'pitch' } as const;
export type AttitudeTypeEnum = ValueOf<typeof AttitudeTypeEnum>;

/** How the static part is separated from the acceleration. */
export const VedbaModeEnum = { RADIUS: 'RADIUS', NORMAL: 'NORMAL', SPLIT: 'SPLIT' } as const;
export type VedbaModeEnum = ValueOf<typeof VedbaModeEnum>;

/** KML colours: alpha, blue, green, red. */
export const ColorEnum = {
  BLUE: 'ffff0000',
  GREEN: 'ff00ff00',
  RED: 'ff0000ff',
  CYAN: 'ffffff00',
  MAGENTA: 'ffff00ff',
  YELLOW: 'ff00ffff',
} as const;
export type ColorEnum = ValueOf<typeof ColorEnum>;

/**
 * Kinds of job for the threads: MotionEndpoint.data, for instance, puts MOTION beside each request
 * slice that it hands to RunThread.
 */
export const ThreadTypeEnum = {
  LOAD: 'LOAD',
  LOCAL: 'LOCAL',
  ATTITUDE: 'ATTITUDE',
  ATTITUDE_PARENT: 'ATTITUDE_PARENT',
  DR: 'DR',
  SESSION: 'SESSION',
  MOTION: 'MOTION',
  SAMPLE: 'SAMPLE',
  ACC_OFFSET: 'ACC_OFFSET',
  DR_RAW: 'DR_RAW',
} as const;
export type ThreadTypeEnum = ValueOf<typeof ThreadTypeEnum>;
