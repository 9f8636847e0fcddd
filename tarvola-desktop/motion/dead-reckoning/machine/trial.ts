import type { DrRefineStepDto } from '#common/records/motion/calibration';
import { LogUtil } from '#desktop/support/log.util';
import { DrQueryService } from '../dr-query.service';
import { getObjectAndTarget, readSetting } from './config-path';
import { DrStateService, type TrialRecord } from './dr-state.service';
import { isUsableCost, runCalibration } from './run-calibration';

/** A change to try: `set` a value, or else add `step` to the present one. */
export type StepRequest = Pick<DrRefineStepDto, 'key' | 'step' | 'set' | 'index' | 'secondKey'>;
type TriedStep = StepRequest & Pick<DrRefineStepDto, 'value' | 'secondValue'>;

/** The request that turns a switch of the current calibration the other way. */
export function flipped(key: string): StepRequest {
  return { key, step: 0, set: !readSetting(DrStateService.calibration().config, key) };
}

/** Tries one change. Keeping the attitude narrows its search to the window that was found before. */
export function doStep(request: StepRequest, reuseAttitude = true): Promise<void> {
  const record = DrStateService.copyCalibration();
  const change = (key: string) => {
    const { container, member } = getObjectAndTarget(record.config, key, request.index);
    const value = request.set ?? Number(container[member]) + request.step;
    container[member] = value;
    return value;
  };
  const { key, secondKey } = request;
  const tried = { ...request, value: change(key), secondValue: secondKey ? change(secondKey) : undefined };
  if (!reuseAttitude) delete record.attitude;
  // The manual additions are applied on top of a sample; every other sampling setting needs a new one.
  if (key.startsWith('sample.') && !key.startsWith('sample.manual.add')) delete record.sample;
  return trial(record, tried);
}

/** Calibrates with the record, keeps the result when it costs less, and records the step either way. */
export async function trial(record: TrialRecord, tried: TriedStep): Promise<void> {
  const { id: calibrationId, cost: oldCost = Infinity } = DrStateService.calibration();
  const keys = tried.secondKey ? `${tried.key} + ${tried.secondKey}` : tried.key;
  const values = tried.secondKey ? `${tried.value} (${tried.secondValue})` : tried.value;
  LogUtil.dr(`Trial start: ${keys} (value: ${values}, step: ${tried.step})`);
  const start = Date.now();
  const update = await runCalibration(record);
  const timestamp = Date.now();

  if (!isUsableCost(update.cost)) LogUtil.dr(`[DrRefineService] Warning: cost returned ${update.cost}.`);
  const cost = isUsableCost(update.cost) ? update.cost : oldCost;
  const didImprove = cost < oldCost;
  const result = { cost, deltaCost: cost - oldCost, duration: timestamp - start, timestamp };
  const seconds = (result.duration / 1000).toFixed(1);
  LogUtil.dr(`Trial end: ${keys} done in ${seconds}s. Cost: ${oldCost.toFixed(2)} -> ${cost.toFixed(2)}`);

  // The next trial is chosen by the steps, so one must never be stored without the result that it speaks of.
  await DrQueryService.transaction(async () => {
    await DrQueryService.addRefineStep({ ...tried, calibrationId, didImprove, result });
    await (didImprove ? DrStateService.discardData(update) : DrStateService.updateCalibration());
  });
  DrStateService.send();
}

/** A trial that searches the kept attitude window again, with the grid of each axis changed. */
export function attitudeTrial(record: TrialRecord, changeGrid: (step: { size?: number; count?: number }) => void) {
  const { roll, pitch } = record.config.attitude ?? {};
  for (const step of [roll?.step, pitch?.step]) {
    if (step) changeGrid(step);
  }
  return trial(record, { key: 'attitude.enabled', step: 0, set: true, value: true });
}
