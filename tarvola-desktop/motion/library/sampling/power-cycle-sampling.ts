/*
 * Gives each power cycle the accelerometer fit of its group. The cycles are first fitted one by
 * one, merely to sort them by offset; then the samples of each group are joined and fitted again.
 * Both groups share one magnetometer fit, but each has its own field angle, because that angle
 * depends on the accelerometer offset.
 */
import { FloatCalc } from '../calc/float.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import type { OffsetRecord } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { SampleConfig } from '../config/sample.config';
import { LogUtil } from '../foundation/log.util';
import type { TimeWindow } from '../foundation/types';
import { PowerCycleService } from '../surveys/power-cycle.service';
import { SampleImportService, type AccSamples } from '../surveys/sample-import.service';
import { offsetRecord } from './offset-record';
import { fitAcc, fitMag, magAngle, withOffsets, type AccFit } from './sensor-fits';

function fitTogether(cycles: AccSamples[]): AccFit {
  // Both lists are joined in the same cycle order, since `vedba[i]` decides whether sample `i` is
  // kept.
  const staticAcc = XYZDataCalc.fuse(...cycles.map((cycle) => cycle.staticAcc));
  return fitAcc(staticAcc, FloatCalc.fuse(...cycles.map((cycle) => cycle.vedba)));
}

/**
 * A group of 0 members shows the fit that it borrowed from the other.
 */
function describe(members: AccSamples[], { accRadius, accOffset }: AccFit): string {
  return `(${members.length}):r: ${accRadius.toFixed(3)}[${accOffset.map((value) => value.toFixed(3)).join(',')}]`;
}

/**
 * One record for each power cycle. Some accelerometers come up with one of two offsets after a restart, so the
 * cycles are sorted into two groups and each group is fitted as a whole. The field is fitted once, in `magWindow`.
 */
export function doPowerCycleSplits(magWindow: TimeWindow): OffsetRecord[] {
  const { current, startTime, endTime } = CalibrationState;
  const cycles = PowerCycleService.detect(current.accSession, startTime, endTime);
  const samples = cycles.map((cycle) => SampleImportService.acc(...cycle, SampleConfig.powerCycle.amount));
  // With the radius fixed, a difference between cycles has to show in the offset, by which they
  // are grouped.
  const isInA = PowerCycleService.group(
    samples.map(({ staticAcc, vedba }) => fitAcc(staticAcc, vedba, true).accOffset),
  );
  const groupA = samples.filter((_, i) => isInA[i]);
  const groupB = samples.filter((_, i) => !isInA[i]);
  // Either group may be empty and then takes the other's fit, so that no fit runs without samples
  // as long as there is one cycle.
  const accA = fitTogether(groupA.length > 0 ? groupA : groupB);
  const accB = groupB.length > 0 ? fitTogether(groupB) : accA;
  LogUtil.do(`PowerCycle acc A${describe(groupA, accA)} B${describe(groupB, accB)}`);

  const magSample = SampleImportService.do(...magWindow);
  const mag = fitMag(magSample);
  const [angleA, angleB] = [accA, accB].map(({ accOffset }) =>
    magAngle(withOffsets(magSample, accOffset, mag.magOffset)),
  );
  return cycles.map((cycle, i) =>
    isInA[i] ? offsetRecord(accA, mag, angleA, cycle) : offsetRecord(accB, mag, angleB, cycle),
  );
}
