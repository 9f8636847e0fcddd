import { setImmediate } from 'node:timers/promises';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import type { DrSegmentDto } from '#common/records/motion/segment';
import { LogUtil } from '#desktop/support/log.util';
import { BasicCalc } from '../../library/calc/basic.calc';
import type { DeadReckoningSettings } from '../../library/config/dead-reckoning.config';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { DegUtil } from '../../library/foundation/deg.util';
import type { Track } from '../paths';

const searches = {
  angle: { limitName: 'maxAngle', maxLimit: 45 },
  velocitor: { limitName: 'maxPercentChange', maxLimit: 50 },
};

/** The limits in whole degrees and percent; 0 is a correction that is off. */
type Limits = Record<keyof typeof searches, number>;

function toCorrection({ angle, velocitor }: Limits): DeadReckoningSettings {
  return {
    correct: {
      angle: { enabled: angle > 0, max: DegUtil.toRadian(angle || 1) },
      velocitor: { enabled: velocitor > 0, maxPercentChange: velocitor || 1 },
    },
  };
}

/** The mean distance of every inner fix from a path that was closed onto every second fix, but not onto this one. */
async function twoFoldCost({ calibration, fixes }: Track, segments: DrSegmentDto[], config?: DeadReckoningSettings) {
  const distances: number[][] = [];
  for (const parity of [1, 0]) {
    const isHeldOut = (_: DrPositionDto, index: number) =>
      index % 2 === parity && index > 0 && index < fixes.length - 1;
    const heldOut = fixes.filter(isHeldOut);
    if (heldOut.length === 0) continue;
    const anchors = fixes.filter((fix, index) => !isHeldOut(fix, index));
    distances.push((await DeadReckoningEndpoint.cost2(anchors, heldOut, segments, calibration, config)).costs);
    // This computes on the shell's own thread, up to a hundred times in a row.
    await setImmediate();
  }
  return distances.length > 0 ? BasicCalc.average(distances.flat()) : NaN;
}

/** Raises the limit of the angle correction and then that of the speed factor, each for as long as the cost falls. */
export async function findCorrection(track: Track, segments: DrSegmentDto[]) {
  const startCost = await twoFoldCost(track, segments);
  const limits: Limits = { angle: 0, velocitor: 0 };
  let best = startCost;
  for (const kind of ['angle', 'velocitor'] as const) {
    const { limitName, maxLimit } = searches[kind];
    for (let limit = 1; limit <= maxLimit; limit++) {
      const cost = await twoFoldCost(track, segments, toCorrection({ ...limits, [kind]: limit }));
      LogUtil.dr(`${kind}Correction trial: ${best} -> ${cost}, ${limitName}: ${limit}`);
      if (!(cost < best)) break;
      best = cost;
      limits[kind] = limit;
    }
  }
  const correctionConfig = toCorrection(limits);
  const improvement = `Correction improved cost2: ${startCost} -> ${best}, config: ${JSON.stringify(correctionConfig)}`;
  LogUtil.dr(best < startCost ? improvement : 'Default correction used.');
  // Two fixes leave none to measure.
  return { correctionConfig, cost2: Number.isNaN(best) ? undefined : best };
}
