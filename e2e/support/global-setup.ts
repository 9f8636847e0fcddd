import { buildSimulatedDevices } from '../../scripts/build/devices';
import { buildShell } from '../../scripts/build/shell';
import { buildWeb } from '../../scripts/build/web';
import { buildTrialShell } from '../shell/trial/build';

/** `E2E_SKIP_PAGES=1` saves the slow build of the pages when they have not changed in a way that matters to the run. */
export default async function globalSetup(): Promise<void> {
  await Promise.all([
    buildShell().then(buildTrialShell),
    buildSimulatedDevices(),
    process.env['E2E_SKIP_PAGES'] || buildWeb('desktop'),
  ]);
}
