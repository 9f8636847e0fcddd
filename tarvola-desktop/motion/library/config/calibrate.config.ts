import type { BinFormatEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import { AttitudeConfig, UserAttitudeConfig } from './attitude.config';
import type { DeepPartial } from './deep-partial';
import { ImportConfig, UserImportConfig } from './import.config';
import { LocalConfig, UserLocalConfig } from './local.config';
import { OptimizeConfig, UserOptimizeConfig } from './optimize.config';
import { ProcessConfig, UserProcessConfig } from './process.config';
import { SampleConfig, UserSampleConfig } from './sample.config';

export const DEFAULT_TIME_WINDOW = TimeUtil.days(30);

interface RunSettings {
  name: string;
  /** The positions are calibrated in parts of about this duration. */
  timeWindow: number;
  /** 0 runs every step on the calling thread. */
  threads: number;
  skipPositionPercent: number;
  doLog: boolean;
  /** Accept only acceleration sessions of this format. */
  typeFilter?: BinFormatEnum;
  /** Spans in which the animal counts as standing still. */
  ignoreMovement: { start?: string; end?: string }[];
}

const runSettings = (): RunSettings => ({
  name: 'default',
  timeWindow: DEFAULT_TIME_WINDOW,
  threads: 8,
  skipPositionPercent: 0,
  doLog: true,
  typeFilter: undefined,
  ignoreMovement: [{}],
});

/** The settings that a stored calibration may carry. */
export const UserCalibrateConfig = {
  ...runSettings(),
  attitude: UserAttitudeConfig,
  import: UserImportConfig,
  local: UserLocalConfig,
  optimize: UserOptimizeConfig,
  process: UserProcessConfig,
  sample: UserSampleConfig,
};

/** Holds the very objects that the library reads, so a merge into it reaches every reader of this thread. */
export const CalibrateConfig = {
  ...runSettings(),
  attitude: AttitudeConfig,
  import: ImportConfig,
  local: LocalConfig,
  optimize: OptimizeConfig,
  process: ProcessConfig,
  sample: SampleConfig,
};

export type CalibrateSettings = DeepPartial<typeof CalibrateConfig>;
