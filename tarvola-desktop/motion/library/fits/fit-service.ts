/*
 * Turns a function that poses a least-squares problem into a class of static operations, so that
 * each model supplies only its start, residuals and derivatives. A full fit poses the problem
 * once, evaluates it at the start and hands that state to the solver.
 */
import { FloatCalc } from '../calc/float.calc';
import { SampleConfig } from '../config/sample.config';
import { LevenbergMarquardtService, type FitModel, type FitState, type Jacobian } from './levenberg-marquardt.service';

export interface FitProblem extends FitModel {
  start: number[];
}

/** Gives a model its operations. `pose` turns the caller's arguments into the problem to solve. */
export function fitService<Arguments extends unknown[]>(pose: (...args: Arguments) => FitProblem) {
  return class {
    static do(...args: Arguments): FitState {
      const problem = pose(...args);
      return LevenbergMarquardtService.solve(problem, LevenbergMarquardtService.init(problem, problem.start));
    }

    static init(...args: Arguments): FitState {
      const problem = pose(...args);
      return LevenbergMarquardtService.init(problem, problem.start);
    }

    static residuals(parameter: number[], ...args: Arguments): Float32Array {
      return pose(...args).residuals(parameter);
    }

    static jacobian(parameter: number[], ...args: Arguments): Jacobian {
      const problem = pose(...args);
      return problem.jacobian(parameter, problem.residuals(parameter));
    }
  };
}

/** The problem on rooted residuals, where the settings ask that of its family. */
export function withRootMode(family: 'circle' | 'sphere' | 'plane', problem: FitProblem): FitProblem {
  // Read whenever a problem is posed, so a changed setting applies from the next fit on.
  if (!SampleConfig.levenbergMarquardt.doRoot[family]) return problem;
  return {
    ...problem,
    residuals: (parameter) => LevenbergMarquardtService.root(problem.residuals(parameter)),
    jacobian(parameter, rooted) {
      // The root of r has the slope r' / (2·√|r|), and √|r| is the size of the rooted residual:
      // 0.25 roots to 0.5 and divides by 1. The small constant replaces a divisor of zero.
      const divisors = rooted.map((residual) => 2 * Math.abs(residual) || 1e-4);
      return problem.jacobian(parameter, rooted).map((column) => FloatCalc.divides(column, divisors));
    },
  };
}
