import { baseConfig } from './base-config';
import type { Config } from './config';

const baseAddress = (address: string) => address.replace(/\/+$/, '');

/** The configuration that the shell loads. The environment may name the two cloud hosts and nothing else. */
export function productionConfig(environment: NodeJS.ProcessEnv = process.env): Config {
  const base = baseConfig();
  return {
    ...base,
    app: { ...base.app, type: 'prod', autoLogin: false },
    log: { ...base.log, sendLog: false },
    win: { ...base.win, devTools: false, tarvola: { ...base.win.tarvola, path: '../web/desktop/index.html' } },
    api: {
      ...base.api,
      homePath: baseAddress(environment['TARVOLA_API_URL'] || 'https://api.tarvola.example'),
      authPath: baseAddress(environment['TARVOLA_AUTH_URL'] || 'https://auth.tarvola.example'),
    },
  };
}
