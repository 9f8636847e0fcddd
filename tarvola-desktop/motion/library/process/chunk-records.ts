import type { Planes } from '../calibration/calibration-result';
import type { XY, XYZ } from '../foundation/types';
import type { StatKey } from '../paths/dr-data';

/** A run of acceleration sectors on the session's grid. */
export interface ChunkPlan {
  key: string;
  index: number;
  endIndex: number;
}

/**
 * The samples of one chunk. All lists are empty when either sensor has nothing there. Reading the next chunk overwrites
 * all but `time`.
 */
export interface ChunkInput {
  time: Float64Array;
  acc: XYZ;
  /** One value for each acceleration sample. */
  mag: XYZ;
  /** The neighbouring sectors, into which the moving averages reach. */
  startAcc?: XYZ;
  endAcc?: XYZ;
}

/** What a chunk's attitudes and steps follow from. Working on the next chunk overwrites all lists but `time`. */
export interface SmoothedChunk {
  time: Float64Array;
  vedba: Float32Array;
  avVedba: Float32Array;
  /** The static acceleration for roll and pitch. */
  staticAcc: XYZ;
  /** The static acceleration for the heading. */
  level: XYZ;
  mag: XYZ;
  magScale?: number;
  planes: Planes;
}

/** The step of every sample in metres, before the calibration's angle. */
export interface ChunkRecord {
  pathVector: XY;
  time: Float64Array;
  distance: Float32Array;
  stats?: Record<StatKey, Float32Array>;
}
