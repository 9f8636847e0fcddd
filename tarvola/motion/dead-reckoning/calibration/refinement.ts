import type { DrRefineStepDto, RefineResult } from '#common/records/motion/calibration';

export interface CostChange {
  baseline: number;
  final: number;
  /** Percent of the baseline. */
  improvement: number;
}

export function costBefore({ cost, deltaCost }: RefineResult): number {
  return cost - deltaCost;
}

/** What the trials did to one of the two costs. A rejected trial is undone, so only those that improved count. */
export function costChange(steps: readonly DrRefineStepDto[], which: 'result' | 'result2'): CostChange | undefined {
  const first = steps.at(0)?.[which];
  if (!first) return undefined;
  const baseline = costBefore(first);
  const final = steps.findLast((step) => step.didImprove && step[which])?.[which]?.cost ?? baseline;
  return { baseline, final, improvement: baseline === 0 ? 0 : ((baseline - final) / baseline) * 100 };
}
