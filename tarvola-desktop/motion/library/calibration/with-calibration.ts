import { ConfigService } from '../config/config.service';
import { UserDeadReckoningConfig, type DeadReckoningSettings } from '../config/dead-reckoning.config';
import type { TimedPosition } from '../positions/position-help.service';
import type { CalibrationResult } from './calibration-result';
import { CalibrationState } from './calibration-state';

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
  const before = { result: CalibrationState.result, positions: CalibrationState.positions };
  const configBefore = ConfigService.copy(UserDeadReckoningConfig);
  try {
    // Applying the settings writes into the record, which is the caller's.
    CalibrationState.result = { ...calibration };
    CalibrationState.setPositions(positions);
    ConfigService.set(config);
    return work();
  } finally {
    CalibrationState.result = before.result;
    CalibrationState.setPositions(before.positions);
    if (before.result) ConfigService.set(configBefore);
    else ConfigService.reset();
  }
}
