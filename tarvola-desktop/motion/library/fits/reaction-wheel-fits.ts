/*
 * Fits a rotation of known rate plus an oscillation along one direction to one or two measured
 * components. A single evaluation yields values and derivatives together, from which residuals and
 * Jacobian are drawn in the same row order. Without a given start, the first parameters are
 * estimated from the data.
 */
import { ArrayUtil } from '../foundation/array.util';
import type { NumberList } from '../foundation/types';
import { fitService, type FitProblem } from './fit-service';

const { sin, cos } = Math;

/**
 * A rotation of amplitude A at the known rate wA, plus an oscillation of amplitude B at the rate wB along the
 * direction alpha. Answers the x and the y component at time t, each with its derivatives by the six parameters.
 */
function evaluate([A, phiA, B, alpha, wB, phiB]: number[], wA: number, t: number) {
  const a = wA * t + phiA;
  const b = wB * t + phiB;
  // The derivatives stand in the order of the destructured parameters, because the Jacobian picks
  // its columns by index.
  const component = (turn: number, turnSlope: number, along: number, alongSlope: number) => ({
    value: A * turn + B * along * cos(b),
    derivatives: [
      turn,
      A * turnSlope,
      along * cos(b),
      B * alongSlope * cos(b),
      -B * along * sin(b) * t,
      -B * along * sin(b),
    ],
  });
  return [component(cos(a), -sin(a), cos(alpha), -sin(alpha)), component(sin(a), cos(a), sin(alpha), cos(alpha))];
}

function estimateInitial(times: NumberList, measured: NumberList[], wA: number): number[] {
  let squares = 0;
  let inPhase = 0;
  let quadrature = 0;
  times.forEach((t, i) => {
    // With x alone, y counts as 0, and the sums below still give the phase over whole turns, at
    // half their size.
    const [x, y = 0] = measured.map((values) => values[i]);
    squares += x * x + y * y;
    // Turns each sample back by wA·t. For a pure rotation the two sums are proportional to
    // cos(phiA) and sin(phiA), so `atan2` returns the phase.
    inPhase += x * cos(wA * t) + y * sin(wA * t);
    quadrature += -x * sin(wA * t) + y * cos(wA * t);
  });
  // A pure rotation of amplitude 2 has a root mean square of about 1.41 per component, which gives
  // about 0.99 here. Dividing by the number of components keeps one and two axes comparable.
  const amplitude = 0.7 * Math.sqrt(squares / (measured.length * times.length));
  // Zero amplitudes would make the derivatives by the phases, alpha and wB vanish, so a zero
  // signal, or none at all, starts from 1 and 0.5.
  return [amplitude || 1, Math.atan2(quadrature, inPhase), amplitude || 0.5, 0, wA, 0];
}

/** `measured` holds x, or x and y; their residuals are interleaved. */
function reactionWheel(times: NumberList, measured: NumberList[], wA: number, start?: number[]): FitProblem {
  const axes = measured.length;
  const rows = (parameter: number[]) => [...times].flatMap((t) => evaluate(parameter, wA, t).slice(0, axes));
  return {
    start: start ?? estimateInitial(times, measured, wA),
    negate: true,
    // With two axes, row 5 is the y component (5 % 2 = 1) at time index 2.
    residuals: (parameter) =>
      Float32Array.from(rows(parameter), ({ value }, row) => value - measured[row % axes][Math.floor(row / axes)]),
    jacobian(parameter) {
      const all = rows(parameter);
      return ArrayUtil.index(parameter.length).map((column) =>
        Float32Array.from(all, (row) => row.derivatives[column]),
      );
    },
  };
}

export class ReactionWheelService extends fitService(
  (times: NumberList, fx: NumberList, fy: NumberList, wA: number, start?: number[]) =>
    reactionWheel(times, [fx, fy], wA, start),
) {
  static estimateInitial(times: NumberList, fx: NumberList, fy: NumberList, wA: number): number[] {
    return estimateInitial(times, [fx, fy], wA);
  }
}

export class ReactionWheelXService extends fitService(
  (times: NumberList, fx: NumberList, wA: number, start?: number[]) => reactionWheel(times, [fx], wA, start),
) {
  static estimateInitial(times: NumberList, fx: NumberList, wA: number): number[] {
    return estimateInitial(times, [fx], wA);
  }
}
