import { OptimizeConfig } from '../config/optimize.config';

export interface Trial {
  x: number;
  cost: number;
}

interface TrialPoint extends Trial {
  derivative: number;
}

interface Search {
  /** The neutral value with the cost as it stands. */
  start: Trial;
  settings: { firstStep: number; derivativeDelta: number; maxLoops: number };
  cost(x: number): number;
  next(older: TrialPoint, newer: TrialPoint): number;
  /** One more value to try when the search has ended at `x`. */
  lastTry?(x: number): number;
}

const isSameSlope = (a: TrialPoint, b: TrialPoint) => Math.sign(a.derivative) === Math.sign(b.derivative);

function secantStep(older: TrialPoint, newer: TrialPoint, isAlwaysDownhill: boolean): number {
  if (older.derivative === newer.derivative) return (older.x + newer.x) / 2;
  const step = (newer.derivative * (newer.x - older.x)) / (newer.derivative - older.derivative);
  const leadsUphill = isSameSlope(older, newer) && Math.sign(step) !== Math.sign(newer.derivative);
  return isAlwaysDownhill && leadsUphill ? newer.x + step : newer.x - step;
}

/** Looks for the zero of the cost's derivative, and answers the best of all values tried on the way. */
function search({ start, settings, cost, next, lastTry }: Search): Trial {
  const { firstStep, derivativeDelta, maxLoops } = settings;
  let best = start;
  const evaluate = (x: number) => {
    const trial = { x, cost: cost(x) };
    if (trial.cost < best.cost) best = trial;
    return trial.cost;
  };
  const pointAt = (x: number, costAtX = evaluate(x)): TrialPoint => ({
    x,
    cost: costAtX,
    derivative: (evaluate(x + derivativeDelta) - costAtX) / derivativeDelta,
  });

  let older = pointAt(start.x, start.cost);
  let newer = pointAt(start.x + firstStep);
  for (let loop = 0; loop <= maxLoops && Math.abs(older.cost - newer.cost) > OptimizeConfig.accuracy; loop++) {
    const point = pointAt(next(older, newer));
    // The point on the far side of the minimum is kept, and weighs less each time so that the bracket closes.
    const opposite = [newer, older].find((earlier) => !isSameSlope(earlier, point));
    if (opposite) opposite.derivative /= 2;
    older = opposite ?? newer;
    newer = point;
  }
  if (lastTry) evaluate(lastTry(newer.x));
  return best;
}

/** The best angle to turn by. The search may have ended on the maximum, so the opposite heading is tried too. */
export function searchAngle(currentCost: number, cost: Search['cost']): Trial {
  return search({
    start: { x: 0, cost: currentCost },
    settings: OptimizeConfig.angle,
    cost,
    next: (older, newer) => secantStep(older, newer, false),
    lastTry: (x) => x + Math.PI,
  });
}

/** The best factor to scale by. */
export function searchFactor(currentCost: number, cost: Search['cost']): Trial {
  const { min, max } = OptimizeConfig.velocitor.factor;
  return search({
    start: { x: 1, cost: currentCost },
    settings: OptimizeConfig.velocitor,
    cost,
    next: (older, newer) => Math.min(max, Math.max(min, secantStep(older, newer, true))),
  });
}
