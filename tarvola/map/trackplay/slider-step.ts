/**
 * Turns the length of a range into the slider's step by a table of step counts, with extra rules
 * for ranges below four days.
 */
const second = 1000;
const day = 86_400_000;

const minimumSteps = [
  { belowDays: 4, steps: 200 },
  { belowDays: 28, steps: 800 },
  { belowDays: 120, steps: 1600 },
  { belowDays: 365, steps: 2000 },
  { belowDays: 3 * 365, steps: 2400 },
];

export function getMinStepsForDuration(days: number): number {
  return minimumSteps.find(({ belowDays }) => days < belowDays)?.steps ?? 2800;
}

/** The time slider's step in milliseconds. */
export function calculateStepSize(ceil: number, floor: number): number {
  const span = ceil - floor;
  if (!(span > 0)) return second;
  const step = span / getMinStepsForDuration(span / day);
  if (span >= 4 * day || span < 60 * second) return step;
  if (span < 100 * second) return span / 500;
  // Rounding may shorten the step but not lengthen it: 1250 ms become 1000, while 750 stay 750.
  return Math.min(step, Math.round(step / second) * second);
}
