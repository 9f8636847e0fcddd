import { XYZDataCalc } from '../calc/xyz-data.calc';
import { ArrayUtil } from '../foundation/array.util';
import type { XYZ } from '../foundation/types';

/** The samples taken while the animal was active. Zeros stand for a missing reading. */
export function filter(samples: XYZ, vedba: Float32Array, minVedba: number): XYZ {
  const isKept = (i: number) => vedba[i] >= minVedba && samples.some((values) => values[i] !== 0);
  return XYZDataCalc.pick(samples, ArrayUtil.index(vedba.length).filter(isKept));
}

export function withoutDuplicates(
  samples: XYZ,
  { enabled, resolution }: { enabled: boolean; resolution: number },
): XYZ {
  return enabled ? XYZDataCalc.reduceDuplicates(samples, resolution) : samples;
}
