import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { driverModuleFolder } from '#desktop/platform/program-files';
import type { Imports, ModuleExports, ModuleLoader } from '../contract/driver-module';

/** The module keeps the table itself, so it sees a callback that is replaced later. */
export async function loadModule(interop: Imports): Promise<ModuleExports> {
  const folder = process.env['TARVOLA_DRIVER_MODULE'] || driverModuleFolder;
  const loader: ModuleLoader = await import(pathToFileURL(join(folder, 'loader.js')).href);
  return loader.load({ imports: { interop }, diagnosticTracing: false });
}
