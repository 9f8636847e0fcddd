import type { XyzSeries } from '#common/records/motion/motion-data';

export type Vector2 = [x: number, y: number];

export type FloatArray = Float32Array | Float64Array;
export type NumberList = FloatArray | number[];

/** Three-axis samples, one array for each axis. */
export type XYZ = XyzSeries;
export type XY = [x: Float32Array, y: Float32Array];
/** Paths and coordinates, which need the wider floats. */
export type BigXY = [x: Float64Array, y: Float64Array];
export type AnyXY<Axis extends FloatArray = FloatArray> = [x: Axis, y: Axis];

/** In motion time. */
export type TimeWindow = [start: number, end: number];
