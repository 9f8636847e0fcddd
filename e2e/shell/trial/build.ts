/*
 * Bundles main.ts under the name trial, which the tests launch as trial.js.
 */
import { join } from 'node:path';
import { buildNodeScripts } from '../../../scripts/build/shell';

export function buildTrialShell(): Promise<void> {
  return buildNodeScripts({ trial: join(import.meta.dirname, 'main.ts') });
}
