/*
 * Checks that merged settings show up in the live configuration objects and that the next merge
 * starts from the defaults again. Both tests work on static state shared by the module.
 */
import { expect, test } from 'vitest';
import { CalibrationState } from '../calibration/calibration-state';
import { useMotionFiles } from '../testing/use-motion-files';
import { CalibrateConfig, type CalibrateSettings } from './calibrate.config';
import { ConfigService } from './config.service';
import { DeadReckoningConfig } from './dead-reckoning.config';
import { SampleConfig } from './sample.config';

const write = useMotionFiles();

test("a calibration's settings reach the readers and do not outlive it", async () => {
  const { session } = await write({ runs: [{ sectors: 5 }] });
  const apply = (config?: CalibrateSettings) => {
    CalibrationState.result = { accSession: session, magSession: session, config };
    ConfigService.set();
    return CalibrationState.result.config;
  };

  const effective = apply({ sample: { minVedba: { acc: 0 } }, ignoreMovement: [{ start: 'a', end: 'b' }] });
  // Only `acc` was given, so the other two thresholds keep their defaults.
  expect(SampleConfig.minVedba).toEqual({ acc: 0, mag: 0.03, plane: 0.03 });
  expect(effective).toMatchObject({ threads: 8, sample: { amount: 14_000, minVedba: { acc: 0 } } });
  // The effective settings are copied from `UserCalibrateConfig`, not from the live
  // `SampleConfig`.
  expect(effective?.sample).not.toHaveProperty('doExport');

  apply();
  expect(SampleConfig.minVedba.acc).toBe(0.03);
  // The list is emptied before the defaults are merged; merging `{}` over the old entry would have
  // kept 'a' and 'b'.
  expect(CalibrateConfig.ignoreMovement).toEqual([{}]);
});

test('dead-reckoning settings merge deeply and return to their defaults', () => {
  ConfigService.setDeadReckoning({ output: { kml: { enabled: true } } });
  expect(DeadReckoningConfig.output.kml).toMatchObject({ enabled: true, width: 3 });
  ConfigService.setDeadReckoning();
  expect(DeadReckoningConfig.output.kml.enabled).toBe(false);
});
