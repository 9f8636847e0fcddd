import type { DrRefineStepDto } from '#common/records/motion/calibration';

/** A configuration value that the refinement searches, with its positive step. */
export type RefineKey = Pick<DrRefineStepDto, 'key' | 'step' | 'index' | 'secondKey'>;

const eachAxis = (key: string, step: number): RefineKey[] => [0, 1, 2].map((index) => ({ key, index, step }));
const eachMember = (path: string, members: string[], step: number): RefineKey[] =>
  members.map((member) => ({ key: `${path}.${member}`, step }));

export const refineKeys1: readonly RefineKey[] = [
  { key: 'optimize.velocitor.step.size', step: 0.008 },
  ...eachAxis('sample.manual.addMag.offset', 0.006),
  ...eachMember('sample.manual.addPlaneAngle', ['pitch', 'roll', 'yaw'], 5),
  ...eachMember(
    'process.movingTimeWindow',
    ['attitude', 'heading', 'velocitor', 'vedba.direction', 'vedba.magnitude'],
    60,
  ),
];

/** The switches that are tried a second time between the two rounds. */
export const intermediateKeys: readonly string[] = ['sample.powerCycle.enable', 'local.enabled'];

export const refineKeys2: readonly RefineKey[] = [
  { key: 'optimize.velocitor.step.size', step: 0.002 },
  ...eachAxis('sample.manual.addAcc.offset', 0.003),
  ...eachAxis('sample.manual.addMag.offset', 0.002),
];

export const totalKeys = refineKeys1.length + intermediateKeys.length + refineKeys2.length;

/** A refinement that ended before this time has to be calibrated once more. */
export const recalibrateCutoff = Date.parse('2026-11-09T17:00:00Z');

/** The steps that belong to the search of one key. */
export function keyHistory(steps: readonly DrRefineStepDto[], { key, index, step, secondKey }: RefineKey) {
  return steps.filter(
    (tried) =>
      tried.key === key && tried.index === index && Math.abs(tried.step) === step && tried.secondKey === secondKey,
  );
}

export function isKeyDone(steps: readonly DrRefineStepDto[], key: RefineKey): boolean {
  const history = keyHistory(steps, key);
  return history.length > 1 && !history[history.length - 1].didImprove;
}

export function needsRecalibrate(steps: readonly DrRefineStepDto[]): boolean {
  return (steps.at(-1)?.result.timestamp || Infinity) < recalibrateCutoff;
}

/** The percentage of keys, in their order, whose search is over. The steps come oldest first. */
export function refineProgress(steps: readonly DrRefineStepDto[] = []): number {
  const finished = [
    ...refineKeys1.map((key) => isKeyDone(steps, key)),
    ...intermediateKeys.map((key) => steps.filter((step) => step.key === key).length > 1),
    ...refineKeys2.map((key) => isKeyDone(steps, key)),
  ];
  const firstOpen = finished.indexOf(false);
  const count = firstOpen >= 0 ? firstOpen : totalKeys - Number(needsRecalibrate(steps));
  return Math.round((count / totalKeys) * 100);
}
