// Node.js runs this before the shell's main script, and before each of its workers.
import { isMainThread } from 'node:worker_threads';

const settings = process.env['TARVOLA_SIMULATED_DEVICES'];
delete process.env['TARVOLA_SIMULATED_DEVICES'];

if (isMainThread && settings) {
  const { startSimulation } = await import('./simulation');
  startSimulation(JSON.parse(settings));
}
