import { join } from 'node:path';
import { build } from 'esbuild';

/** Makes the folder that `TARVOLA_DRIVER_MODULE` can name. */
export async function buildDriverModule(folder: string): Promise<void> {
  const entryPoints = [join(import.meta.dirname, 'loader.ts')];
  await build({ entryPoints, outdir: folder, bundle: true, platform: 'node', format: 'esm', logLevel: 'warning' });
}
