/*
 * Moves the state carried by a job into the static fields that the services read. The set-ups
 * build on each other: `attitude` and `attitudeParent` start with `load`, which starts with `do`.
 * Because the state is shared by the whole thread, one job has to be finished and cleared before
 * the next is set up, and `ThreadEntry` keeps that order.
 */
import { AttitudeChildService } from '../attitude/attitude-child.service';
import { AttitudeService } from '../attitude/attitude.service';
import { CalibrateService } from '../calibration/calibrate.service';
import { CalibrationState } from '../calibration/calibration-state';
import { LoadService } from '../calibration/load.service';
import { ConfigService } from '../config/config.service';
import { ImportConfig } from '../config/import.config';
import { ArrayUtil } from '../foundation/array.util';
import { OptimizeService } from '../optimize/optimize.service';
import { ProcessDrService } from '../process/process-dr.service';
import type { AttitudeSetUp, CalibrationJob, LoadJob, SessionJob } from './job-records';

/** Prepares a worker's copy of the library for a job, and clears it afterwards. */
export class SetThread {
  /** The current job. */
  static data?: { type: string };

  static getData(): { type: string } | undefined {
    return SetThread.data;
  }

  /** Gives the worker the owner's calibration state and exactly the owner's settings. */
  static do({ result, positions, zoom, deadReckoningConfig }: CalibrationJob): void {
    CalibrationState.result = result;
    CalibrationState.setPositions(positions);
    CalibrationState.zoom = zoom;
    ConfigService.set(deadReckoningConfig);
  }

  static load(job: LoadJob): void {
    SetThread.do(job);
    // Skipped when the result already carries an attitude.
    if (!job.result.attitude) AttitudeService.set();
    LoadService.setBound(job.positionIndex);
    // Additions go straight into the owner's shared grid, so no result has to be sent back.
    LoadService.result = job.load;
  }

  static attitudeParent(job: LoadJob): void {
    SetThread.load(job);
    // Has to follow `load`, which may just have set an attitude; the search starts without one.
    AttitudeService.unset();
    OptimizeService.set();
  }

  static attitude(job: CalibrationJob & AttitudeSetUp): void {
    SetThread.load(job);
    OptimizeService.resume(job.optimize, job.positionPath);
    AttitudeChildService.sharedCompact = job.compact;
  }

  static session({ sessionGap }: SessionJob): void {
    // Both an absent gap and 0 leave the configured gaps as they are.
    if (!sessionGap) return;
    ImportConfig.sessionQualifier.smallGap = sessionGap;
    ImportConfig.sessionQualifier.bigGap = sessionGap;
  }

  static clearWorkerMemory(): void {
    // Without a current job, a step that arrives later is refused.
    SetThread.data = undefined;
    CalibrateService.clearState();
    ProcessDrService.reset();
    // Drops this worker's hold on the shared grid.
    AttitudeChildService.sharedCompact = ArrayUtil.BigXY(0);
  }
}
