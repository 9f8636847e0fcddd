import { CalibrationState } from '../calibration/calibration-state';
import { CalibrateConfig, UserCalibrateConfig, type CalibrateSettings } from './calibrate.config';
import { DeadReckoningConfig, UserDeadReckoningConfig, type DeadReckoningSettings } from './dead-reckoning.config';

/** Layers the settings of one run over the defaults, in this thread's live configuration objects. */
export class ConfigService {
  private static defaultCalibrate?: CalibrateSettings;
  private static defaultDeadReckoning?: DeadReckoningSettings;

  static set(deadReckoningConfig?: DeadReckoningSettings): void {
    ConfigService.setCalibrate();
    ConfigService.setDeadReckoning(deadReckoningConfig);
  }

  static reset(): void {
    ConfigService.resetCalibrate();
    ConfigService.setDeadReckoning();
  }

  /** Applies the current result's settings and leaves the complete effective ones in it. */
  static setCalibrate(): void {
    const result = CalibrationState.current;
    ConfigService.resetCalibrate();
    ConfigService.writeCalibrate(result.config);
    result.config = ConfigService.copy(UserCalibrateConfig);
  }

  static setDeadReckoning(config?: DeadReckoningSettings): void {
    ConfigService.defaultDeadReckoning ??= ConfigService.copy(UserDeadReckoningConfig);
    ConfigService.writeDeadReckoning(ConfigService.defaultDeadReckoning);
    ConfigService.writeDeadReckoning(config);
  }

  static writeCalibrate(config?: CalibrateSettings): void {
    ConfigService.overwrite(config, UserCalibrateConfig);
    ConfigService.overwrite(config, CalibrateConfig);
  }

  static writeDeadReckoning(config?: DeadReckoningSettings): void {
    ConfigService.overwrite(config, UserDeadReckoningConfig);
    ConfigService.overwrite(config, DeadReckoningConfig);
  }

  /** A deep merge; lists merge element by element, and a key without a value changes nothing. */
  static overwrite(source: unknown, target: unknown): void {
    if (!ConfigService.isObject(source) || !ConfigService.isObject(target)) return;
    for (const [key, value] of Object.entries(source)) {
      // Settings come from stored JSON, where this is an ordinary key.
      if (key === '__proto__') continue;
      if (value === undefined) continue;
      if (!ConfigService.isObject(value)) target[key] = value;
      else if (ConfigService.isObject(target[key])) ConfigService.overwrite(value, target[key]);
      else target[key] = ConfigService.copy(value);
    }
  }

  static isObject(value: unknown): value is Record<string, unknown> {
    return typeof value === 'object' && value !== null;
  }

  static copy<T extends object>(value: T): T {
    return JSON.parse(JSON.stringify(value));
  }

  private static resetCalibrate(): void {
    ConfigService.defaultCalibrate ??= ConfigService.copy(UserCalibrateConfig);
    // A merge never shortens a list or empties an entry, so one calibration's spans would reach the next.
    UserCalibrateConfig.ignoreMovement = [];
    CalibrateConfig.ignoreMovement = [];
    ConfigService.writeCalibrate(ConfigService.defaultCalibrate);
  }
}
