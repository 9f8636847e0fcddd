/*
 * Times a hundred thousand position records on their way from a handler in the shell to a page,
 * against a JSON round trip of the same records in this process. Both builds must finish before
 * the shell starts. The handler is handed its answer once, before the clock, and each run then
 * calls it from the page.
 */
import { applicationOrigin } from '#desktop/platform/origin';
import { callerOf, trialOptions } from '../../e2e/shell/trial/trial';
import { buildTrialShell } from '../../e2e/shell/trial/build';
import { Session } from '../../e2e/support/session';
import { Shell } from '../../e2e/support/shell';
import { buildShell } from '../../scripts/build/shell';
import { freePort } from '../../scripts/launch/free-port';
import { bestOf, type BenchCase } from '../harness';
import { unwatchedPage } from '../support/unwatched-page';

const count = 100_000;

/**
 * Every field follows from the index, so the records are alike in each run of the case: index 26
 * gives collar 40001 and a time 6.5 hours into 2025.
 */
function position(index: number) {
  const time = Date.UTC(2025, 0, 1) + index * 900_000;
  return {
    idPosition: index,
    idCollar: 40_000 + (index % 25),
    acquisitionTime: new Date(time).toISOString(),
    scts: new Date(time + 60_000).toISOString(),
    originCode: 'IRIDIUM',
    fixType: 'VALIDATED_3D',
    latitude: 52.4 + Math.sin(index) / 10,
    longitude: 13.5 + Math.cos(index) / 10,
    height: 40 + (index % 300),
    dop: (index % 50) / 10,
    mainVoltage: 3.58,
    backupVoltage: 3.41,
    temperature: index % 35,
    isDeleted: false,
  };
}

/** Position records from a handler in the shell to a page in a real window. */
const channel: BenchCase = async () => {
  const positions = Array.from({ length: count }, (_, index) => position(index));
  await buildShell();
  await buildTrialShell();
  const session = await Session.start();
  const port = await freePort();
  const shell = new Shell(session, { ...trialOptions, environment: { TARVOLA_DEBUG_PORT: `${port}` } });
  try {
    const page = await unwatchedPage(port, `${applicationOrigin}/`);
    await callerOf(shell)('answerWith', 'event.getByCollar', positions);
    // Only the number of records comes back from the page, so the return trip adds next to nothing
    // to the time.
    const ours = await bestOf(5, async () => {
      const received = await page.evaluate('_desktop.event.getByCollar().then((records) => records.length)');
      if (received !== count) throw new Error(`The page received ${received} records`);
    });
    return { ours, floor: await bestOf(5, () => JSON.parse(JSON.stringify(positions))) };
  } finally {
    // The shell runs on the session and therefore ends first.
    await shell.stop();
    await session.stop();
  }
};

export default channel;
