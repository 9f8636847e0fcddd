import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { findBrowser } from '#desktop/platform/browser/find-browser';
import { applicationOrigin } from '#desktop/platform/origin';
import { baseConfig } from '#desktop/support/config/base-config';
import { shellEnvironment } from '#stand-ins/settings';
import { StandInProcess } from '#stand-ins/stand-in-process';
import { stopProcess } from '../../e2e/support/processes';
import { Session } from '../../e2e/support/session';
import { Shell } from '../../e2e/support/shell';
import { signIn } from '../../e2e/support/sign-in';
import { buildShell } from '../../scripts/build/shell';
import { buildWeb } from '../../scripts/build/web';
import { freePort } from '../../scripts/launch/free-port';
import { type BenchCase, time } from '../harness';
import { unwatchedPage } from '../support/unwatched-page';

const runs = 3;
const emptyPage = 'data:text/html,<title>Empty</title>';

interface Launch {
  /** Starts a program whose browser listens on the port, and answers how to end it. */
  start(port: number): () => Promise<void>;
  /**
   * Must be the address that the started program opens, as the page is looked up by it.
   */
  address: string;
  /** Becomes true in the page when it shows what is waited for. */
  isDrawn: string;
}

async function fastestLaunch({ start, address, isDrawn }: Launch): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < runs; run++) {
    const port = await freePort();
    // `start` hands back the stop function without waiting for the program, so the clock below
    // begins while it is still starting up.
    const stop = start(port);
    const untilDrawn = async () => {
      const page = await unwatchedPage(port, address);
      // Checks once per animation frame, so the time is exact to about one frame.
      await page.waitForFunction(isDrawn, { polling: 'raf' });
    };
    // The program is stopped even when the wait fails, and the next run waits for that. Stopping
    // is not part of the measured time.
    times.push(await time(untilDrawn).finally(stop));
  }
  return Math.min(...times);
}

/**
 * From launch with stored credentials, offline, to the dashboard, without the pause before the sign-in is sent a second
 * time; the floor is an empty application window.
 */
const startUp: BenchCase = async () => {
  await Promise.all([buildShell(), buildWeb('desktop')]);
  const [cloud, session] = await Promise.all([
    StandInProcess.start({ project: 'demo' }),
    Session.start({ keyring: true }),
  ]);
  const environment = shellEnvironment(cloud.url);
  try {
    const first = await Shell.start(session, { environment });
    // Stopped even when the sign-in fails, and before the timed launches use the same session.
    await signIn(first).finally(() => first.stop());
    // Has to follow the sign-in, which needs the cloud.
    await cloud.pause();

    const ours = await fastestLaunch({
      address: `${applicationOrigin}/`,
      isDrawn: `document.title === 'Dashboard' && document.querySelector('#dashboard-table-view')?.textContent.includes('41001')`,
      start(port) {
        const shell = new Shell(session, { environment: { ...environment, TARVOLA_DEBUG_PORT: `${port}` } });
        return () => shell.stop();
      },
    });
    const floor = await fastestLaunch({
      address: emptyPage,
      isDrawn: `document.title === 'Empty'`,
      start(port) {
        // The floor has its own profile folder, apart from the application's. Chromium does not
        // start as root with its sandbox on, hence the last switch.
        const switches = [
          `--app=${emptyPage}`,
          `--user-data-dir=${join(session.home, 'floor')}`,
          `--remote-debugging-port=${port}`,
          '--no-first-run',
          '--password-store=basic',
          ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
        ];
        const browser = spawn(findBrowser(), switches, { env: session.environment, stdio: 'ignore' });
        return () => stopProcess(browser);
      },
    });
    // Each offline launch sits through one retry pause, which is a setting and not work: with a
    // pause of 1,000 milliseconds, a launch of 2,500 would count as 1,500.
    return { ours: ours - baseConfig().api.retryTime, floor };
  } finally {
    await Promise.all([cloud.stop(), session.stop()]);
  }
};

export default startUp;
