import type { MotionBinFormat, MotionDataType } from '#common/records/enumerations/motion';
import type { Vector3 } from '#common/records/geometry';

/** A reading in g or gauss, in stored axis order. `time` is milliseconds since 1970; `sample` counts from the run's start. */
export type Signal = (time: number, sample: number) => Vector3;

/** Sectors recorded without a break. */
export interface Run {
  /** An ISO text or milliseconds since 1970. Absent: where the run before ended, plus `pause`. */
  start?: string | number;
  /** Milliseconds. */
  pause?: number;
  sectors: number;
  /** Default 25; 10 for the magnetic field. */
  sampleRate?: number;
  /** Full scale of the acceleration, default 4. */
  sensorRange?: number;
  /** A collar's header says nothing of the range. The old format never does. */
  isRangeUnstated?: boolean;
  /** Magnetic field only, default true. */
  isFullResolution?: boolean;
  /** A collar's magnetic sectors of type 3 in place of type 5. */
  isMagXShift?: boolean;
  /** Default: a grazing animal. */
  signal?: Signal;
  /** Reuses the samples of this many sectors over and over, which makes gigabytes in seconds. */
  repeatEvery?: number;
  /** Degrees Celsius by sector of the run, default 20. */
  temperature?: (sector: number) => number;
  /** Sectors of the run that are stored one byte early. */
  shifted?: number[];
}

/** Sectors that hold one byte throughout: 0xFF for erased ones. They take no time. */
export interface Filler {
  fill: number;
  sectors: number;
}

export interface Recording {
  /** Default COLLAR. */
  format?: MotionBinFormat;
  /** Default ACC. */
  dataType?: MotionDataType;
  runs: (Run | Filler)[];
  /** Fills the last block of 64 sectors up with erased ones, as a device delivers it. */
  padToBlock?: boolean;
}

export const erased = (sectors: number): Filler => ({ fill: 0xff, sectors });
