import type { DrPositionDto } from './dead-reckoning';

export const SEGMENT_STATISTICS = ['roll', 'pitch', 'vedba', 'headingX', 'headingY'] as const;

export type SegmentStatistic = (typeof SEGMENT_STATISTICS)[number];

/** The computed path between two consecutive fixes. Every series has one element for each step. */
export interface DrSegmentDto {
  /** Milliseconds since 2000. */
  time: Float64Array;
  pathVector: [x: Float64Array, y: Float64Array];
  distance: Float32Array;
  /** The number of motion samples in each step. */
  dataCount: Int32Array;
  stats: Partial<Record<SegmentStatistic, { average: Float32Array; delta: Float32Array }>>;
  cost?: number;
  startPosition: DrPositionDto;
  endPosition: DrPositionDto;
}
