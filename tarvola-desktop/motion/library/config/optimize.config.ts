import { DegUtil } from '../foundation/deg.util';

export const UserOptimizeConfig = {
  /** The speed bands, in g of VeDBA. */
  velocitor: { step: { start: 0.03, size: 0.08, count: 10 }, enabled: true, init: 1 },
};

export const OptimizeConfig = {
  velocitor: {
    ...structuredClone(UserOptimizeConfig.velocitor),
    /** Marks a VeDBA below the lowest band. */
    maxSteps: 255,
    factor: { min: 0.0001, max: 100 },
    firstStep: 0.1,
    derivativeDelta: 0.0001,
    maxLoops: 20,
    cutoff: 0.1,
  },
  angle: { firstStep: DegUtil.toRadian(0.1), derivativeDelta: DegUtil.toRadian(0.0001), maxLoops: 20 },
  loops: { normal: 500, fast: 20 },
  /** A search stops when the cost changes by no more than this. */
  accuracy: 0.0001,
};
