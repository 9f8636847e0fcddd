import { CalibrateService } from '../calibration/calibrate.service';
import { ConfigService } from '../config/config.service';
import { ImportConfig } from '../config/import.config';
import type { CalibrationJob, SessionJob } from './job-records';

/** Prepares a worker's copy of the library for a job, and clears it afterwards. */
export class SetThread {
  /** The current job. */
  static data?: { type: string };

  static getData(): { type: string } | undefined {
    return SetThread.data;
  }

  /** Gives the worker the owner's calibration state and exactly the owner's settings. */
  static do({ result, positions, zoom, deadReckoningConfig }: CalibrationJob): void {
    CalibrateService.result = result;
    CalibrateService.setPositions(positions);
    CalibrateService.zoom = zoom;
    ConfigService.set(deadReckoningConfig);
  }

  static session({ sessionGap }: SessionJob): void {
    if (!sessionGap) return;
    ImportConfig.sessionQualifier.smallGap = sessionGap;
    ImportConfig.sessionQualifier.bigGap = sessionGap;
  }

  static clearWorkerMemory(): void {
    SetThread.data = undefined;
    CalibrateService.clearState();
  }
}
