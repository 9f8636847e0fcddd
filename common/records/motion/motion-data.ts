import type { Vector3 } from '../geometry';
import type { MotionSessionDto } from './motion-file';

export type XyzSeries = [x: Float32Array, y: Float32Array, z: Float32Array];

/** The series that were asked for and that the recording has. */
export interface MotionDataResponse {
  xyz?: XyzSeries;
  deltas?: XyzSeries;
  magnitude?: Float32Array;
  vedba?: Float32Array;
  /** Milliseconds since 1970. */
  time?: Float64Array;
  /** Degrees Celsius, -128 for no value. One for each sector, or for each sample in single-sample mode. */
  temperature?: Int8Array;
}

export interface MotionDataRequest {
  session: MotionSessionDto;
  startDate: string;
  endDate: string;
  sampleSize?: number;
  sampleRateInHz?: number;
  /** "single" asks for single-sample mode where the rate allows it. */
  sampleType?: string;
  responseIncludes: Partial<Record<keyof MotionDataResponse, boolean>>;
}

/** Asks for the sphere that fits the given points, or the samples of a session. */
export interface MotionOffsetRequest {
  data?: Vector3[];
  session?: MotionSessionDto;
  startDate?: string;
  endDate?: string;
  initialOffset?: Vector3;
  initialRadius?: number;
}

export interface MotionOffsetResult {
  /** What to add to the points to centre them. */
  offset: Vector3;
  radius: number;
  cost: number;
  steps: number;
}

export interface RawSectorDto {
  buffer: Uint8Array;
  /** The decoded header; its fields depend on the file format. */
  header?: object;
  data?: XyzSeries;
}
