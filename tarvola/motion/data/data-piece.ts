import type { MotionDataResponse, XyzSeries } from '#common/records/motion/motion-data';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { firstIndex } from '../time/first-index';

/** Recorded where the sensor gave no temperature. */
export const noTemperature = -128;

/** Samples have the same decimals wherever they are shown. */
export const valueText = (value: number): string => value.toFixed(4);

export interface Samples {
  xyz: XyzSeries;
  time: Float64Array;
  /** Often fewer than the samples, hence with times of their own. */
  temperature?: { values: Int8Array; time: Float64Array };
}

/** The answer to one request for a part of a session. */
export interface DataPiece {
  session: MotionSessionDto;
  data: Samples;
}

/** The pieces of each group, by its id. */
export type ChartData = ReadonlyMap<string, readonly DataPiece[]>;

export function toSamples({ xyz, time, temperature }: MotionDataResponse = {}): Samples | undefined {
  if (!xyz || !time) return undefined;
  if (!temperature) return { xyz, time };
  const timeOf = (entry: number) =>
    time[Math.min(Math.round((entry * time.length) / temperature.length), time.length - 1)];
  return {
    xyz,
    time,
    temperature: { values: temperature, time: Float64Array.from(temperature, (_, entry) => timeOf(entry)) },
  };
}

/** Puts the finer samples in place of the coarse ones over the same time. */
export function mergeSamples(base: Samples, zoom: Samples): Samples {
  if (zoom.time.length === 0 || base.time.length === 0) return zoom.time.length === 0 ? base : zoom;
  const positionOf = (time: number) =>
    time >= base.time[base.time.length - 1] ? base.time.length : firstIndex(base.time, (entry) => entry >= time);
  const from = positionOf(zoom.time[0]);
  const to = positionOf(zoom.time[zoom.time.length - 1]);
  const axis = (index: number) => spliced<Float32Array>(Float32Array, base.xyz[index], from, to, zoom.xyz[index]);

  const merged: Samples = {
    xyz: [axis(0), axis(1), axis(2)],
    time: spliced<Float64Array>(Float64Array, base.time, from, to, zoom.time),
    temperature: base.temperature,
  };
  if (base.temperature && zoom.temperature) {
    const share = base.temperature.values.length / base.time.length;
    const first = Math.floor(from * share);
    const last = Math.min(Math.ceil(to * share), base.temperature.values.length);
    merged.temperature = {
      values: spliced<Int8Array>(Int8Array, base.temperature.values, first, last, zoom.temperature.values),
      time: spliced<Float64Array>(Float64Array, base.temperature.time, first, last, zoom.temperature.time),
    };
  }
  return merged;
}

function spliced<Series extends Float32Array | Float64Array | Int8Array>(
  SeriesType: new (length: number) => Series,
  base: Series,
  from: number,
  to: number,
  inserted: Series,
): Series {
  const result = new SeriesType(base.length - (to - from) + inserted.length);
  result.set(base.subarray(0, from));
  result.set(inserted, from);
  result.set(base.subarray(to), from + inserted.length);
  return result;
}
