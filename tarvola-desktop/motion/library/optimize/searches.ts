/*
 * Provides the three moves by which OptimizeService lowers the mean miss between the modelled path
 * and the GPS displacements: turning, scaling everything, and scaling one bin. Each searches with
 * a cost function that leaves the paths unchanged, then applies the best value to the shared
 * record and paths. They rely on `result.cost` matching the current paths, and on `full` remaining
 * the sum of `singles`.
 */
import { FloatCalc } from '../calc/float.calc';
import { XYDataCalc } from '../calc/xy-data.calc';
import { FULL_TURN } from '../calc/xy.calc';
import type { BigXY } from '../foundation/types';
import { OptimizeService } from './optimize.service';
import { searchAngle, searchFactor } from './secant-search';

/** The mean distance from the GPS displacements of `a * full + b * other`. */
function blendedCost(a: number, b: number, [otherX, otherY]: BigXY): number {
  const { full, position } = OptimizeService.paths;
  const [x, y] = full;
  const [east, north] = position;
  let sum = 0;
  for (let i = 0; i < x.length; i++) {
    const missX = a * x[i] + b * otherX[i] - east[i];
    const missY = a * y[i] + b * otherY[i] - north[i];
    sum += Math.sqrt(missX * missX + missY * missY);
  }
  return sum / x.length;
}

/**
 * Positive angles turn clockwise: with π / 2, a step (0, 1) to the north becomes (1, 0) to the
 * east. The direction has to agree with XYDataCalc.rotate, which applies the turn found here.
 */
function turnedCost(angle: number): number {
  const { full, position } = OptimizeService.paths;
  const [x, y] = full;
  const [east, north] = position;
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  let sum = 0;
  for (let i = 0; i < x.length; i++) {
    const missX = x[i] * cos + y[i] * sin - east[i];
    const missY = y[i] * cos - x[i] * sin - north[i];
    sum += Math.sqrt(missX * missX + missY * missY);
  }
  return sum / x.length;
}

/** Turns the whole path. */
export class OptimizeAngleService {
  static do(): void {
    const { result, paths } = OptimizeService;
    const { x: turn, cost } = searchAngle(result.cost, turnedCost);
    // Zero is the search's starting value, so it comes back when no trial was cheaper.
    if (turn === 0) return;
    result.cost = cost;
    // The remainder can be negative, hence the second one: 1 - 2 = -1 becomes about 5.28.
    result.angle = (((result.angle + turn) % FULL_TURN) + FULL_TURN) % FULL_TURN;
    for (const path of [paths.full, ...paths.singles]) XYDataCalc.rotate(path, turn);
  }
}

/** Scales all speed factors alike. */
export class OptimizeVelocitorService {
  static do(): void {
    const { result, paths } = OptimizeService;
    // With a weight of 0 the second path drops out; `full` merely fills the parameter.
    const { x: factor, cost } = searchFactor(result.cost, (x) => blendedCost(x, 0, paths.full));
    if (factor === 1) return;
    result.cost = cost;
    FloatCalc.scale(result.velocitors, factor);
    for (const path of [paths.full, ...paths.singles]) XYDataCalc.scale(path, factor);
  }
}

/** Scales the speed factor of one bin. */
export class OptimizeSingleVelocitorService {
  static do(bin: number): void {
    const { result, paths } = OptimizeService;
    const single = paths.singles[bin];
    // `full` already holds this bin once, so a factor of 1.5 adds only half of `single`.
    const { x: factor, cost } = searchFactor(result.cost, (x) => blendedCost(1, x - 1, single));
    if (factor === 1) return;
    result.cost = cost;
    result.velocitors[bin] *= factor;
    // This must come before `single` itself is scaled. With a share of 3 and a factor of 2, `full`
    // gains 3; afterwards it would gain 6.
    XYDataCalc.adds(paths.full, XYDataCalc.toScale(single, factor - 1));
    XYDataCalc.scale(single, factor);
  }
}
