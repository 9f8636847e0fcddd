import { stepOffsets, type StatusType, type StepType } from './attitude-records';

/** The first and the second candidate that a border tries in each status. */
export const candidateSteps: Record<StatusType, [StepType, StepType]> = {
  normal: ['dec', 'inc'],
  dec: ['dec', 'decdec'],
  inc: ['inc', 'incinc'],
  search: ['decdec', 'incinc'],
};

/** The next status when the border moves to its first or its second candidate, and when it stays. */
interface Transition {
  first?: StatusType;
  second?: StatusType;
  stay: StatusType;
}

/** By the candidates that have a cost. */
const transitions: Record<'both' | 'first' | 'second' | 'neither', Record<StatusType, Transition>> = {
  both: {
    normal: { first: 'dec', second: 'inc', stay: 'search' },
    dec: { first: 'normal', second: 'dec', stay: 'normal' },
    inc: { first: 'normal', second: 'inc', stay: 'normal' },
    search: { first: 'normal', second: 'normal', stay: 'normal' },
  },
  first: {
    normal: { first: 'normal', stay: 'dec' },
    dec: { first: 'inc', stay: 'normal' },
    inc: { first: 'dec', stay: 'normal' },
    search: { first: 'normal', stay: 'normal' },
  },
  second: {
    normal: { second: 'inc', stay: 'inc' },
    dec: { stay: 'dec' },
    inc: { stay: 'inc' },
    search: { second: 'normal', stay: 'normal' },
  },
  neither: { normal: { stay: 'normal' }, dec: { stay: 'inc' }, inc: { stay: 'dec' }, search: { stay: 'normal' } },
};

/** Where a border goes, given the costs of the window and of its candidates. A cost of 0 or NaN counts as none. */
export function borderMove(statusType: StatusType, cost: number, first?: number, second?: number) {
  const present = first ? (second ? 'both' : 'first') : second ? 'second' : 'neither';
  const transition = transitions[present][statusType];
  const [firstCost, secondCost] = [first || Infinity, second || Infinity];
  // Between its two neighbours a border moves only down a slope; on a ridge it looks farther first.
  const needsSlope = statusType === 'normal';
  const [firstStep, secondStep] = candidateSteps[statusType];
  if (transition.second && secondCost < cost && (needsSlope ? cost < firstCost : secondCost <= firstCost)) {
    return { statusType: transition.second, move: stepOffsets[secondStep] };
  }
  if (transition.first && firstCost < cost && (needsSlope ? cost : firstCost) < secondCost) {
    return { statusType: transition.first, move: stepOffsets[firstStep] };
  }
  return { statusType: transition.stay, move: 0 };
}
