import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Config } from '../config/config';
import { productionConfig } from '../config/production-config';
import { FileUtil } from '../file.util';
import { Lib } from '../lib';
import { LogUtil } from '../log.util';
import type { LogKind } from '../logging/log-files';
import { FakeProvider } from './fake-provider';

export interface TestHome {
  folder: string;
  logFolder: string;
  /** The production configuration, resolved into `folder`. `Lib` and `LogUtil` hold its sections, so changes count. */
  config: Config;
  provider: FakeProvider;
  /** The text of a log file. */
  log(kind?: LogKind): string;
  remove(): void;
}

/** Points `Lib` and the logs at a new temporary folder and a fake provider: online, with nobody signed in. */
export function createTestHome(): TestHome {
  const folder = mkdtempSync(join(tmpdir(), 'tarvola-test-'));
  const logFolder = join(folder, 'logs');
  const config = FileUtil.setPathConfig(productionConfig({}), folder, true);
  const provider = new FakeProvider();

  Lib.provider = provider;
  Lib.configure(config);
  Lib.offline = false;
  Lib.synchronizing = false;
  Lib.userEmail = '';
  LogUtil.set(config.log, logFolder);

  return {
    folder,
    logFolder,
    config,
    provider,
    log(kind = 'all') {
      const file = join(logFolder, `${kind}.log.txt`);
      return FileUtil._exists(file) ? FileUtil._readString(file) : '';
    },
    remove: () => rmSync(folder, { recursive: true, force: true }),
  };
}
