/*
 * Builds the files of the simulation, and prepares the environment that switches it on in a shell.
 * That environment has Node.js import the built preload module, names the driver's folder and
 * carries the settings as JSON. The files must be built before such a shell starts, as both paths
 * point into the output folder. Steering goes over HTTP to the port named in the same settings.
 */
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { postAction } from '../control/steer';
import type { ProjectName } from '../demo/project/project-sizes';
import { buildDriverModule } from '../driver/build';
import type { DeviceControl } from './device-control';
import type { DeviceName } from './roster';

export const simulationFolder = join(import.meta.dirname, '..', '..', 'dist', 'devices');

const driverFolder = join(simulationFolder, 'driver');

export interface SimulationSettings {
  /** Of the control routes, on the loopback interface. */
  port: number;
  project?: ProjectName;
  plugged?: DeviceName[];
}

export async function buildSimulationFiles(): Promise<void> {
  const common = {
    absWorkingDir: import.meta.dirname,
    outdir: simulationFolder,
    bundle: true,
    logLevel: 'warning',
  } as const;
  // With `splitting`, what the preload module imports dynamically stays in chunks of its own, so a
  // process without settings does not load the simulation.
  await Promise.all([
    buildDriverModule(driverFolder),
    build({
      ...common,
      entryPoints: ['preload.ts'],
      platform: 'node',
      format: 'esm',
      packages: 'external',
      splitting: true,
    }),
    build({ ...common, entryPoints: ['bluetooth/injected.ts'], format: 'iife' }),
  ]);
}

/** The simulated devices of a shell that is started with `environment`. They live in that shell's process. */
export class SimulatedDevices {
  readonly url: string;
  readonly environment: Record<string, string>;

  constructor(settings: SimulationSettings) {
    const preload = `--import=${pathToFileURL(join(simulationFolder, 'preload.js'))}`;
    this.url = `http://127.0.0.1:${settings.port}`;
    this.environment = {
      NODE_OPTIONS: `${process.env['NODE_OPTIONS'] ?? ''} ${preload}`.trim(),
      TARVOLA_DRIVER_MODULE: driverFolder,
      TARVOLA_SIMULATED_DEVICES: JSON.stringify(settings),
    };
  }

  /**
   * The rest tuple lets an action without parameters be called with its name alone; `argument` is
   * then undefined.
   */
  steer<Action extends keyof DeviceControl>(action: Action, ...[argument]: Parameters<DeviceControl[Action]>) {
    return postAction<Awaited<ReturnType<DeviceControl[Action]>>>(this.url, action, argument);
  }
}
