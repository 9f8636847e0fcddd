import type { Vector3 } from '#common/records/geometry';
import { ArrayUtil } from '../foundation/array.util';
import type { XY, XYZ } from '../foundation/types';
import { FloatCalc } from './float.calc';
import { XYZCalc } from './xyz.calc';

const { perAxis, copyXYZ } = ArrayUtil;

function eachAxis(samples: XYZ, change: (values: Float32Array, axis: number) => unknown): XYZ {
  samples.forEach(change);
  return samples;
}

/** The dot product of every sample with `vector`, divided by `divisor`. */
function dots([x, y, z]: XYZ, [vx, vy, vz]: Vector3, divisor = 1): Float32Array {
  const result = new Float32Array(x.length);
  for (let i = 0; i < x.length; i++) result[i] = (x[i] * vx + y[i] * vy + z[i] * vz) / divisor;
  return result;
}

/** Writes the mean of every full window at its centre. */
function slideWindow([x, y, z]: XYZ, half: number, [meanX, meanY, meanZ]: XYZ): void {
  const width = 2 * half + 1;
  const share = 1 / width;
  let sumX = FloatCalc.sumPart(x, 0, width);
  let sumY = FloatCalc.sumPart(y, 0, width);
  let sumZ = FloatCalc.sumPart(z, 0, width);
  for (let leaving = 0, centre = half, entering = width; ; leaving++, centre++, entering++) {
    meanX[centre] = sumX * share;
    meanY[centre] = sumY * share;
    meanZ[centre] = sumZ * share;
    if (entering >= x.length) return;
    sumX += x[entering] - x[leaving];
    sumY += y[entering] - y[leaving];
    sumZ += z[entering] - z[leaving];
  }
}

/** Arrays of three-axis samples. The arithmetic works in place; the `to` forms work on a copy. */
export class XYZDataCalc {
  static at([x, y, z]: XYZ, index: number): Vector3 {
    return [x[index], y[index], z[index]];
  }

  static setAt(samples: XYZ, index: number, vector: Vector3): void {
    for (let axis = 0; axis < 3; axis++) samples[axis][index] = vector[axis];
  }

  /** The samples at the given indices. */
  static pick(samples: XYZ, indices: number[]): XYZ {
    return perAxis((axis) => Float32Array.from(indices, (index) => samples[axis][index]));
  }

  static sum(samples: XYZ): Vector3 {
    return perAxis((axis) => FloatCalc.sum(samples[axis]));
  }

  static average(samples: XYZ): Vector3 {
    return perAxis((axis) => FloatCalc.average(samples[axis]));
  }

  /** The means of consecutive full blocks. */
  static averageCompact(samples: XYZ, size: number): XYZ {
    const length = Math.floor(samples[0].length / size);
    return perAxis((axis) =>
      Float32Array.from({ length }, (_, i) => FloatCalc.sumPart(samples[axis], i * size, (i + 1) * size) / size),
    );
  }

  static sample(samples: XYZ, factor: number): XYZ {
    return factor <= 1 ? samples : perAxis((axis) => FloatCalc.sample(samples[axis], factor));
  }

  static scale(samples: XYZ, factor: number): XYZ {
    return eachAxis(samples, (values) => FloatCalc.scale(values, factor));
  }

  static divide(samples: XYZ, divisor: number): XYZ {
    return eachAxis(samples, (values) => FloatCalc.divide(values, divisor));
  }

  static toDivide(samples: XYZ, divisor: number): XYZ {
    return XYZDataCalc.divide(copyXYZ(samples), divisor);
  }

  static divides(samples: XYZ, divisors: ArrayLike<number>): XYZ {
    return eachAxis(samples, (values) => FloatCalc.divides(values, divisors));
  }

  static toDivides(samples: XYZ, divisors: ArrayLike<number>): XYZ {
    return XYZDataCalc.divides(copyXYZ(samples), divisors);
  }

  static add(samples: XYZ, [addX, addY, addZ]: Vector3): XYZ {
    const [x, y, z] = samples;
    for (let i = 0; i < x.length; i++) {
      x[i] += addX;
      y[i] += addY;
      z[i] += addZ;
    }
    return samples;
  }

  static toAdd(samples: XYZ, vector: Vector3): XYZ {
    return XYZDataCalc.add(copyXYZ(samples), vector);
  }

  static subtract(samples: XYZ, vector: Vector3): XYZ {
    return XYZDataCalc.add(samples, XYZCalc.invert(vector));
  }

  static subtracts(samples: XYZ, others: XYZ): XYZ {
    return eachAxis(samples, (values, axis) => FloatCalc.subtracts(values, others[axis]));
  }

  static toSubtracts(samples: XYZ, others: XYZ): XYZ {
    return XYZDataCalc.subtracts(copyXYZ(samples), others);
  }

  static toAbs(samples: XYZ): XYZ {
    return perAxis((axis) => FloatCalc.abs(samples[axis]));
  }

  /** Each sample minus the next; the last, which has none, becomes 0. */
  static delta(samples: XYZ): XYZ {
    return eachAxis(samples, (values) => {
      for (let i = 0; i < values.length - 1; i++) values[i] -= values[i + 1];
      values.fill(0, -1);
    });
  }

  static toDelta(samples: XYZ): XYZ {
    return XYZDataCalc.delta(copyXYZ(samples));
  }

  static square([x, y, z]: XYZ): Float32Array {
    const result = new Float32Array(x.length);
    for (let i = 0; i < x.length; i++) result[i] = x[i] * x[i] + y[i] * y[i] + z[i] * z[i];
    return result;
  }

  static magnitude([x, y, z]: XYZ): Float32Array {
    const result = new Float32Array(x.length);
    for (let i = 0; i < x.length; i++) result[i] = Math.sqrt(x[i] * x[i] + y[i] * y[i] + z[i] * z[i]);
    return result;
  }

  static norm(samples: XYZ): XYZ {
    const [x, y, z] = samples;
    for (let i = 0; i < x.length; i++) {
      const factor = 1 / Math.sqrt(x[i] * x[i] + y[i] * y[i] + z[i] * z[i]);
      x[i] *= factor;
      y[i] *= factor;
      z[i] *= factor;
    }
    return samples;
  }

  static toNorm(samples: XYZ): XYZ {
    return XYZDataCalc.norm(copyXYZ(samples));
  }

  /** Leaves the dynamic part in `samples` and answers its lengths. */
  static vedba(samples: XYZ, staticAcc: Vector3): Float32Array {
    return XYZDataCalc.magnitude(XYZDataCalc.subtract(samples, staticAcc));
  }

  static vedbas(samples: XYZ, staticAcc: XYZ): Float32Array {
    return XYZDataCalc.magnitude(XYZDataCalc.toSubtracts(samples, staticAcc));
  }

  static distanceToSphere(samples: XYZ, radius: number): Float32Array {
    return FloatCalc.subtract(XYZDataCalc.magnitude(samples), radius);
  }

  static distanceToPlane(samples: XYZ, plane: Vector3): Float32Array {
    return dots(samples, plane, XYZCalc.magnitude(plane));
  }

  /** Centred. Given both neighbouring blocks it reaches into them, so that blocks join without edge effects. */
  static movingAverage(samples: XYZ, window: number, before?: XYZ, after?: XYZ, result?: XYZ): XYZ {
    const means = XYZDataCalc._movingAverage(samples, window, result);
    const half = FloatCalc.halfWindow(window);
    if (!before || !after || !half) return means;
    const reach = 2 * half;
    const joined = (...parts: Float32Array[]) => FloatCalc.movingAverage(FloatCalc.fuse(...parts), window);
    return eachAxis(means, (mean, axis) => {
      const values = samples[axis];
      const lead = before[axis].subarray(-half);
      const tail = after[axis].subarray(0, half);
      if (values.length <= reach) {
        mean.set(joined(lead, values, tail).subarray(lead.length, lead.length + values.length));
      } else {
        // Only the ends see the neighbours, so only they are copied together.
        mean.set(joined(lead, values.subarray(0, reach + 1)).subarray(lead.length, lead.length + half));
        mean.set(joined(values.subarray(-reach - 1), tail).subarray(half + 1, reach + 1), values.length - half);
      }
    });
  }

  /** `FloatCalc.movingAverage` of each axis, in one loop, where the three running sums need not wait for each other. */
  static _movingAverage(samples: XYZ, window: number, means = ArrayUtil.XYZ(samples[0].length)): XYZ {
    const { length } = samples[0];
    const half = FloatCalc.halfWindow(window);
    if (!(length > 2 * half)) return eachAxis(means, (mean, axis) => mean.fill(FloatCalc.average(samples[axis])));
    slideWindow(samples, half, means);
    return eachAxis(means, (mean) => mean.fill(mean[half], 0, half).fill(mean[length - half - 1], length - half));
  }

  static fuse(...parts: XYZ[]): XYZ {
    return perAxis((axis) => FloatCalc.fuse(...parts.map((part) => part[axis])));
  }

  static slice(samples: XYZ, start: number, end?: number): XYZ {
    return perAxis((axis) => samples[axis].slice(start, end));
  }

  /** Tilt-compensated headings (east, north), as unit vectors or with the given lengths. */
  static headings(
    [accX, accY, accZ]: XYZ,
    [magX, magY, magZ]: XYZ,
    [px, py, pz]: Vector3,
    magScale = 0,
    lengths: Float32Array = new Float32Array(accX.length).fill(1),
  ): XY {
    const headings = ArrayUtil.XY(accX.length);
    const [east, north] = headings;
    const scaleX = 1 - magScale;
    const scaleY = 1 + magScale;
    // Written out in scalars, because this runs for every sample of a recording. Only directions count, so lengths are
    // multiplied up to match in place of being divided out.
    for (let i = 0; i < accX.length; i++) {
      const ax = accX[i];
      const ay = accY[i];
      const az = accZ[i];
      const mx = magX[i];
      const my = magY[i];
      const mz = magZ[i];
      if (lengths[i] === 0) continue;
      const square = ax * ax + ay * ay + az * az;
      const vertical = ax * mx + ay * my + az * mz;
      const vx = (mx * square - vertical * ax) * scaleX;
      const vy = (my * square - vertical * ay) * scaleY;
      const vz = mz * square - vertical * az;
      const yx = az * py - ay * pz;
      const yy = ax * pz - az * px;
      const yz = ay * px - ax * py;
      const towardsEast = (yx * vx + yy * vy + yz * vz) * Math.sqrt(square);
      const towardsNorth = (yz * ay - yy * az) * vx + (yx * az - yz * ax) * vy + (yy * ax - yx * ay) * vz;
      const factor = lengths[i] / Math.sqrt(towardsEast * towardsEast + towardsNorth * towardsNorth);
      east[i] = towardsEast * factor;
      north[i] = towardsNorth * factor;
    }
    return headings;
  }

  static cross(samples: XYZ, [x, y, z]: Vector3): XYZ {
    return [dots(samples, [0, z, -y]), dots(samples, [-z, 0, x]), dots(samples, [y, -x, 0])];
  }

  /** The angle from `reference` to each sample about the unit normal `plane`, by the right-hand rule. */
  static attitude([x, y, z]: XYZ, reference: Vector3, plane: Vector3): Float32Array {
    // Projecting the reference onto the plane once comes to the same as projecting every sample.
    const [alongX, alongY, alongZ] = XYZCalc.closestPointOnPlane(reference, plane);
    const [acrossX, acrossY, acrossZ] = XYZCalc.cross(plane, reference);
    const angles = new Float32Array(x.length);
    for (let i = 0; i < x.length; i++) {
      const along = x[i] * alongX + y[i] * alongY + z[i] * alongZ;
      const across = x[i] * acrossX + y[i] * acrossY + z[i] * acrossZ;
      const angle = Math.atan(across / (along === 0 ? 1e-6 : along));
      angles[i] = along < 0 ? angle + (across < 0 ? -Math.PI : Math.PI) : angle;
    }
    return angles;
  }

  static closestPointOnPlane(samples: XYZ, plane: Vector3): XYZ {
    const heights = dots(samples, plane, XYZCalc.squared(plane));
    return eachAxis(copyXYZ(samples), (values, axis) => {
      for (let i = 0; i < values.length; i++) values[i] -= heights[i] * plane[axis];
    });
  }

  /** The angles between the down direction and the field; not a number where the cosine is out of range. */
  static magAngle(acc: XYZ, [magX, magY, magZ]: XYZ, magLengths: ArrayLike<number>): Float32Array {
    const [x, y, z] = acc;
    return XYZDataCalc.magnitude(acc).map((length, i) =>
      Math.acos(-(x[i] * magX[i] + y[i] * magY[i] + z[i] * magZ[i]) / (length * magLengths[i] || 1e-5)),
    );
  }

  static cutPercent(samples: XYZ, bottom: number, top: number): XYZ {
    const { length } = samples[0];
    const end = Math.max(0, length - Math.round((length * top) / 100));
    return XYZDataCalc.slice(samples, Math.round((length * bottom) / 100), end);
  }

  /** Ascending by length, with x scaled by 1 - `scale` and y by 1 + `scale`. */
  static sort(samples: XYZ, scale = 0): XYZ {
    const [x, y, z] = samples;
    const keys = Float64Array.from(x, (_, i) => (x[i] * (1 - scale)) ** 2 + (y[i] * (1 + scale)) ** 2 + z[i] ** 2);
    const order = ArrayUtil.index(x.length).sort((a, b) => keys[a] - keys[b]);
    return XYZDataCalc.pick(samples, order);
  }

  /** Replaces the samples of each grid cell by their mean, so that a resting animal does not outweigh the rest. */
  static reduceDuplicates(samples: XYZ, resolution: number): XYZ {
    if (!(resolution > 0)) return samples;
    const rounded = XYZDataCalc.toRound(samples, resolution);
    const indices = ArrayUtil.index(samples[0].length);
    const cells = Map.groupBy(indices, (i) => XYZDataCalc.at(rounded, i).join());
    if (cells.size === indices.length) return samples;
    return perAxis((axis) =>
      Float32Array.from(cells.values(), (members) => FloatCalc.average(members.map((i) => samples[axis][i]))),
    );
  }

  static toRound(samples: XYZ, resolution = 1): XYZ {
    return perAxis((axis) => samples[axis].map((value) => Math.round(Math.fround(value / resolution)) * resolution));
  }
}
