import { ConfigService } from '../config/config.service';
import { UserDeadReckoningConfig, type DeadReckoningSettings } from '../config/dead-reckoning.config';
import type { TimedPosition } from '../positions/position-help.service';
import { CalibrateService } from './calibrate.service';
import type { CalibrationResult } from './calibration-result';

/**
 * Makes a calibration, its fixes and its settings the current ones until `work` returns or first waits, and then puts
 * back what was there. A request can thus be answered while a calibration run waits for its workers.
 */
export function withCalibration<T>(
  calibration: CalibrationResult,
  positions: TimedPosition[],
  config: DeadReckoningSettings | undefined,
  work: () => T,
): T {
  const before = { result: CalibrateService.result, positions: CalibrateService.positions };
  const configBefore = ConfigService.copy(UserDeadReckoningConfig);
  try {
    // Applying the settings writes into the record, which is the caller's.
    CalibrateService.result = { ...calibration };
    CalibrateService.setPositions(positions);
    ConfigService.set(config);
    return work();
  } finally {
    CalibrateService.result = before.result;
    CalibrateService.setPositions(before.positions);
    if (before.result) ConfigService.set(configBefore);
    else ConfigService.reset();
  }
}
