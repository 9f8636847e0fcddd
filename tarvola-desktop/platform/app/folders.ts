import { resolve } from 'node:path';
import envPaths from 'env-paths';

/** Where the user's data and the logs lie. */
export function folders(): { data: string; log: string } {
  const home = process.env['TARVOLA_HOME'];
  return home ? { data: resolve(home), log: resolve(home, 'logs') } : envPaths('Tarvola Desktop', { suffix: '' });
}
