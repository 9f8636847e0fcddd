/*
 * Rebuilds the simulation folder when its inputs have changed.
 */
import { rm } from 'node:fs/promises';
import { buildSimulationFiles, simulationFolder } from '#stand-ins/devices/launch';
import { buildIfStale } from './staleness';

/** The stand-in driver module and the simulated devices. */
export function buildSimulatedDevices(): Promise<void> {
  return buildIfStale(simulationFolder, ['stand-ins/**', 'tarvola-desktop/hardwareInterop/**'], async () => {
    // Emptied first, so that output of sources since removed does not linger.
    await rm(simulationFolder, { recursive: true, force: true });
    await buildSimulationFiles();
  });
}
