import type { XY, XYZ } from '../foundation/types';
import type { StatKey } from '../paths/dr-data';

/** A run of acceleration sectors on the session's grid. */
export interface ChunkPlan {
  key: string;
  index: number;
  endIndex: number;
}

/** The samples of one chunk. All lists are empty when either sensor has nothing there. */
export interface ChunkInput {
  time: Float64Array;
  acc: XYZ;
  /** One value for each acceleration sample. */
  mag: XYZ;
  /** The neighbouring sectors, into which the moving averages reach. */
  startAcc?: XYZ;
  endAcc?: XYZ;
}

export interface ProcessedChunk {
  time: Float64Array;
  vedba: Float32Array;
  avVedba: Float32Array;
  /** The steps in g·s, before the speed factors. */
  distanceVector: XY;
  roll: Float32Array;
  pitch: Float32Array;
  /** Unit vectors only while statistics are on; otherwise the very lists of `distanceVector`. */
  heading: XY;
}

/** The step of every sample in metres, before the calibration's angle. */
export interface ChunkRecord {
  pathVector: XY;
  time: Float64Array;
  distance: Float32Array;
  stats?: Record<StatKey, Float32Array>;
}
