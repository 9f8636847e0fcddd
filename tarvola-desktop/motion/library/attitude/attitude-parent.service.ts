import type { OptimizeRecord } from '../calibration/calibration-result';
import { LoadService } from '../calibration/load.service';
import { AttitudeTypeEnum } from '../foundation/enums';
import { OptimizeService } from '../optimize/optimize.service';
import { GetThread } from '../thread/get.thread';
import { RunThread } from '../thread/run.thread';
import { AttitudeCompactService } from './attitude-compact.service';
import { stepOffsets, type AttitudeIndex, type AttitudeStepMessage, type BorderStatus } from './attitude-records';
import { AttitudeService } from './attitude.service';
import { borderMove, candidateSteps } from './border-moves';

export interface EvaluatedWindow {
  index: AttitudeIndex;
  optimize: OptimizeRecord;
}

const bordersOf = ({ roll, pitch }: AttitudeIndex) => [roll.min, roll.max, pitch.min, pitch.max];
const isValid = (index: AttitudeIndex) =>
  bordersOf(index).every(({ start, current, end }) => start <= current && current <= end);

function keyOf(index: AttitudeIndex): string {
  return bordersOf(index)
    .map(({ current }) => current)
    .join();
}

function moved(index: AttitudeIndex, { attitude, border }: BorderStatus, bins: number): AttitudeIndex {
  const next = structuredClone(index);
  next[attitude][border].current += bins;
  return next;
}

/** The current window, then two candidates for each border: one message for each attitude worker. */
function messagesFor(
  index: AttitudeIndex,
  statuses: BorderStatus[],
  past: Map<string, OptimizeRecord>,
): AttitudeStepMessage[] {
  const candidates = statuses.flatMap((status) =>
    candidateSteps[status.statusType].map((stepType) => ({
      next: moved(index, status, stepOffsets[stepType]),
      step: { ...status, stepType },
    })),
  );
  return [{ next: index }, ...candidates].map((candidate) => ({
    index,
    ...candidate,
    optimize: isValid(candidate.next) ? past.get(keyOf(candidate.next)) : null,
  }));
}

/** Moves all four borders at once and updates their statuses. */
function advance(index: AttitudeIndex, statuses: BorderStatus[], answers: AttitudeStepMessage[]): AttitudeIndex {
  const [cost = NaN, ...costs] = answers.map(({ optimize }) => optimize?.cost);
  return statuses.reduce((next, status, i) => {
    const { statusType, move } = borderMove(status.statusType, cost, costs[2 * i], costs[2 * i + 1]);
    status.statusType = statusType;
    return moved(next, status, move);
  }, index);
}

/** The neighbourhood search over the four borders of the attitude window. */
export class AttitudeParentService {
  /** Answers the best window seen. Every round evaluates a new window, so the search ends. */
  static async do(start: EvaluatedWindow): Promise<EvaluatedWindow> {
    const past = new Map([[keyOf(start.index), start.optimize]]);
    const statuses = Object.values(AttitudeTypeEnum).flatMap((attitude): BorderStatus[] => [
      { attitude, border: 'min', statusType: 'normal' },
      { attitude, border: 'max', statusType: 'normal' },
    ]);
    let best = start;
    let { index } = start;
    let messages = messagesFor(index, statuses, past);
    const hasWork = () => messages.some(({ optimize }) => optimize === undefined);
    if (!hasWork()) return best;

    const grids = { load: LoadService.result, compact: AttitudeService.compactResult };
    try {
      RunThread.attitudeStart(
        GetThread.attitude({ ...grids, optimize: start.optimize, positionPath: OptimizeService.paths.position }),
      );
      while (hasWork()) {
        const answers = await RunThread.attitude(messages);
        for (const { next, optimize } of answers) {
          if (!optimize || past.has(keyOf(next))) continue;
          past.set(keyOf(next), optimize);
          if (optimize.cost < best.optimize.cost) best = { index: next, optimize };
        }
        const next = advance(index, statuses, answers);
        if (keyOf(next) !== keyOf(index)) AttitudeCompactService.do(next);
        index = next;
        messages = messagesFor(index, statuses, past);
      }
      return best;
    } finally {
      RunThread.attitudeStop();
    }
  }
}
