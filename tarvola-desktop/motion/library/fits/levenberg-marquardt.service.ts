/*
 * Minimises a sum of squared residuals by damped Gauss-Newton steps. The solver loops over one
 * mutable state: it derives a candidate, lets the model bound it, and accepts or rejects it by its
 * cost. Acceptance lowers the damping and drops the old Jacobian; rejection raises the damping,
 * shortens the step and tries again from the same point. The loop ends on a small accepted change,
 * on the step limit or when the model gives up.
 */
import { VectorCalc, type Matrix } from '../calc/vector.calc';
import { SampleConfig } from '../config/sample.config';

/** One column for each parameter: minus the derivative of every residual. */
export type Jacobian = Float32Array[];

/**
 * `residuals`, `cost` and, when present, `jacobian` belong to `parameter`; replacing one without
 * the others misdirects the next step.
 */
export interface FitState {
  parameter: number[];
  /** Absent after an accepted step, until the model computes it again. */
  jacobian?: Jacobian;
  residuals: Float32Array;
  cost: number;
  step: { count: number; length: number };
  lambda: number;
  done: boolean;
}

export interface FitModel {
  residuals(parameter: number[]): Float32Array;
  jacobian(parameter: number[], residuals: Float32Array): Jacobian;
  /** The Jacobian holds the derivatives themselves. */
  negate?: boolean;
  /**
   * Selects the looser stopping rules: a change below 0.01 in place of 0.0001, and a step limit of
   * 20 in place of 100.
   */
  fast?: boolean;
  /** Brings a candidate within bounds, in place. */
  limit?(candidate: number[]): void;
  isHopeless?(parameter: number[]): boolean;
}

export class LevenbergMarquardtService {
  static init(model: FitModel, parameter: number[]): FitState {
    const residuals = model.residuals(parameter);
    return LevenbergMarquardtService.initResult(residuals, model.jacobian(parameter, residuals), parameter);
  }

  /** Steps until the fit is done. */
  static solve(model: FitModel, state: FitState): FitState {
    while (!state.done) {
      const candidate = LevenbergMarquardtService.step(state, model.negate);
      // Bounds come before the residuals, so that the cost judged is that of the parameters kept.
      model.limit?.(candidate);
      LevenbergMarquardtService.nextResult(state, candidate, model.residuals(candidate), model.fast);
      // Computed only after an accepted step; a rejected one reuses the Jacobian with its new
      // damping and length.
      state.jacobian ??= model.jacobian(state.parameter, state.residuals);
      if (model.isHopeless?.(state.parameter)) state.done = true;
    }
    return state;
  }

  static initResult(residuals: Float32Array, jacobian: Jacobian, parameter: number[]): FitState {
    const { step, lambda } = SampleConfig.levenbergMarquardt;
    return {
      parameter,
      jacobian,
      residuals,
      cost: LevenbergMarquardtService.cost(residuals),
      step: { count: 0, length: step.length.initial },
      lambda: lambda.initial,
      done: false,
    };
  }

  /** The candidate of one damped Gauss-Newton step. */
  static step({ jacobian = [], residuals, parameter, lambda, step }: FitState, negate = false): number[] {
    const normal = VectorCalc.symmetric(jacobian);
    LevenbergMarquardtService.addLambda(normal, lambda);
    // With columns of minus the derivative this sum already points downhill. Columns of plain
    // derivatives need the sign turned; the normal matrix is the same either way.
    const gradient = VectorCalc.scale(VectorCalc.multiply(jacobian, residuals), negate ? -1 : 1);
    return VectorCalc.add(parameter, VectorCalc.scale(VectorCalc.luSolve(normal, gradient), step.length));
  }

  static nextResult(state: FitState, candidate: number[], residuals: Float32Array, fast = false): void {
    const { step, lambda } = SampleConfig.levenbergMarquardt;
    const mode = fast ? 'fast' : 'normal';
    const cost = LevenbergMarquardtService.cost(residuals);
    // An equal cost counts as accepted, so a fit that already stands at its minimum can still
    // finish.
    if (cost > state.cost) {
      state.lambda *= lambda.factor;
      state.step.length *= step.length.factor;
    } else {
      // The largest move of a single parameter, taken before `state.parameter` is overwritten
      // below.
      const change = Math.max(...candidate.map((value, i) => Math.abs(value - state.parameter[i])));
      // The count is raised only further down, so with a minimum of 4 the sixth step is the first
      // that can end the fit here.
      if (change < step.delta[mode] && state.step.count > step.min) state.done = true;
      state.lambda /= lambda.factor;
      state.cost = cost;
      state.parameter = candidate;
      state.residuals = residuals;
      state.jacobian = undefined;
    }
    state.step.count++;
    if (state.step.count > step.max[mode]) state.done = true;
  }

  static cost(residuals: Float32Array): number {
    return residuals.reduce((sum, residual) => sum + residual * residual, 0);
  }

  /** Signed square roots: fitting these minimises the absolute residuals, which outliers pull on less. */
  static root(residuals: Float32Array): Float32Array {
    return residuals.map((residual) => Math.sign(residual) * Math.sqrt(Math.abs(residual)));
  }

  static addLambda(matrix: Matrix, lambda: number): void {
    // Adds to the diagonal in place, which keeps the system solvable when columns are zero or
    // depend on each other.
    matrix.forEach((row, i) => (row[i] += lambda));
  }
}
