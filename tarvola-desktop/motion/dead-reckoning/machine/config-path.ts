/*
 * Finds a setting inside a calibration's settings by its dotted path, and fails with the full path
 * when it does not exist.
 */
import { MotionErrorEnum } from '#common/motion-error.enum';
import { Check } from '#desktop/database/checks/check';
import { ConfigService } from '../../library/config/config.service';

/** The record and the member that a dotted path names inside a calibration's settings. */
export function getObjectAndTarget(config: unknown, key: string, index?: number) {
  // For sample.minVedba.acc the container is the minVedba record and the member is acc; an index
  // is added as the last step. The container is the live object, so writing to it changes the
  // settings.
  const path = [...key.split('.'), ...(index === undefined ? [] : [String(index)])];
  const member = path[path.length - 1];
  const container = path.slice(0, -1).reduce((outer, name) => ConfigService.isObject(outer) && outer[name], config);
  const exists = ConfigService.isObject(container) && member in container;
  Check.do(exists, `${MotionErrorEnum.INVALID_CALIBRATION}: no setting ${path.join('.')}`);
  return { container, member };
}

export function readSetting(config: unknown, key: string): unknown {
  const { container, member } = getObjectAndTarget(config, key);
  return container[member];
}
