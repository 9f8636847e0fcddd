import { baseConfig } from './config/base-config';
import type { Config } from './config/config';
import type { Provider } from './provider';

const defaults = baseConfig();

/** The process-wide state that every layer of the shell reads. */
export class Lib {
  /** Set by the shell before anything else runs. */
  static provider: Provider;

  static isAdmin = false;
  static isMobile = false;
  static isShareService = false;

  /** Counts as production until configured, so that nothing meant for development can run by accident. */
  static appType = 'prod';
  static appVersion = defaults.app.version;
  static config = defaults.db;
  static motionConfig = defaults.motion;

  static offline = false;
  static synchronizing = false;
  /** The signed-in user; empty while there is none. */
  static userEmail = '';

  /** Takes the modes from the provider and the settings from the resolved configuration. */
  static configure({ app, db, motion }: Pick<Config, 'app' | 'db' | 'motion'>): void {
    Lib.isAdmin = Lib.provider.isAdmin;
    Lib.isMobile = Lib.provider.isMobile;
    Lib.isShareService = Lib.provider.isShareService;
    Lib.appType = app.type;
    Lib.appVersion = app.version;
    Lib.config = db;
    Lib.motionConfig = motion;
  }

  /** How this build names itself in issue reports and cloud logs. */
  static get applicationDescription(): string {
    const type = Lib.appType === 'prod' ? '' : `${Lib.appType} `;
    return `Tarvola Desktop ${type}${Lib.appVersion}`;
  }
}
