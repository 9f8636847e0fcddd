/*
 * Turns the calibration that is under way into records that can be posted to workers. `do` takes
 * the common part from `CalibrationState`, and the other builders add the fields of their job
 * type. Work is divided in two ways: by positions, where neighbours overlap in one fix, or by time
 * windows, where they do not overlap. State is read at the moment of the call, so jobs have to be
 * built after it is set.
 */
import { CalibrationState } from '../calibration/calibration-state';
import type { AccOffsetSettings } from '../config/acc-offset.config';
import { CalibrateConfig } from '../config/calibrate.config';
import { DeadReckoningConfig, type DeadReckoningSettings } from '../config/dead-reckoning.config';
import { SampleConfig } from '../config/sample.config';
import { ArrayUtil } from '../foundation/array.util';
import { ThreadTypeEnum } from '../foundation/enums';
import type { BigXY, TimeWindow } from '../foundation/types';
import type { AttitudeSetUp, CalibrationJob } from './job-records';

function group(splits: TimeWindow[], threads = 1): TimeWindow[][] {
  // Five windows for four threads give a size of 2 and so three groups, fewer than the threads. A
  // thread count of 0 counts as 1. The outer minimum keeps the size from being 0 for an empty
  // list, which then gives no groups.
  const size = Math.max(1, Math.ceil(splits.length / Math.max(1, threads)));
  return ArrayUtil.index(Math.ceil(splits.length / size)).map((i) => splits.slice(i * size, (i + 1) * size));
}

/** Builds job records from the running calibration. */
export class GetThread {
  static do<Type extends ThreadTypeEnum>(
    type: Type,
    deadReckoningConfig?: DeadReckoningSettings,
  ): CalibrationJob<Type> {
    const { current: result, positions, zoom } = CalibrationState;
    // Holds references to the live state, not copies; later changes show in the job until it is
    // posted.
    return { result, positions, zoom, type, deadReckoningConfig };
  }

  /** One job for each run of positions; neighbouring runs share their boundary fix. */
  static split<Type extends ThreadTypeEnum>(
    type: Type,
    deadReckoningConfig?: DeadReckoningSettings,
  ): CalibrationJob<Type>[] {
    const isDeadReckoning = type === ThreadTypeEnum.DR || type === ThreadTypeEnum.DR_RAW;
    // The count comes from the library's own config. The settings passed in only travel with the
    // job.
    const { threads } = isDeadReckoning ? DeadReckoningConfig : CalibrateConfig;
    const job = GetThread.do(type, deadReckoningConfig);
    return ArrayUtil.splitAmount(job.positions, threads).map((positions) => ({ ...job, positions }));
  }

  /** Each job adds into its own slice of the shared grid, from `positionIndex` on. */
  static load(load: BigXY) {
    let next = 0;
    return GetThread.split(ThreadTypeEnum.LOAD).map((job) => {
      const positionIndex = next;
      // A run of n fixes has n - 1 segments. Runs of 3 and 2 fixes thus start at 0 and 2, and no
      // two jobs write to the same segment.
      next += job.positions.length - 1;
      return { ...job, load, positionIndex };
    });
  }

  static local() {
    return GetThread.split(ThreadTypeEnum.LOCAL);
  }

  static deadReckoning(deadReckoningConfig: DeadReckoningSettings) {
    return GetThread.split(ThreadTypeEnum.DR, deadReckoningConfig);
  }

  static attitudeParent(load: BigXY) {
    // Carries all fixes in one job, so it has no `positionIndex`.
    return { ...GetThread.do(ThreadTypeEnum.ATTITUDE_PARENT), load };
  }

  static attitude(setUp: AttitudeSetUp) {
    return { ...GetThread.do(ThreadTypeEnum.ATTITUDE), ...setUp };
  }

  static sampleDo() {
    return GetThread.do(ThreadTypeEnum.SAMPLE);
  }

  static sample(windows: TimeWindow[]) {
    return group(windows, SampleConfig.threads).map((splits) => ({ ...GetThread.sampleDo(), splits }));
  }

  static accOffset(windows: TimeWindow[], accOffsetConfig: AccOffsetSettings, threads?: number) {
    // Without a thread count all windows go into one job.
    return group(windows, threads).map((splits) => ({
      ...GetThread.do(ThreadTypeEnum.ACC_OFFSET),
      splits,
      accOffsetConfig,
    }));
  }
}
