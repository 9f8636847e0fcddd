import { DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { shellEnvironment } from '#stand-ins/settings';
import { StandInProcess } from '#stand-ins/stand-in-process';
import { Session } from '../e2e/support/session';
import { Shell } from '../e2e/support/shell';
import { buildShell } from '../scripts/build/shell';
import { freePort } from '../scripts/launch/free-port';
import { peakMegabytesOf } from './harness';
import { unwatchedPage } from './support/unwatched-page';

export const COLLARS = 50;
export const POSITIONS_EACH = 20_000;

export interface Run {
  milliseconds: number;
  /** The longest that another request waited for the shell meanwhile. */
  longestWait: number;
  /** Of the shell's process. */
  peakMegabytes: number;
}

export interface BigCloud {
  url: string;
  collarIds: number[];
  /** Starts the shell, always on the same data, and measures a login with its synchronisation. */
  synchronise(): Promise<Run>;
}

const measuredLogin = `(async () => {
  let longestWait = 0;
  const probe = setInterval(async () => {
    const asked = performance.now();
    await _desktop.app.isOfflineMode();
    longestWait = Math.max(longestWait, performance.now() - asked);
  }, 50);
  const start = performance.now();
  await _desktop.auth.login(${JSON.stringify({ username: DEMO_EMAIL, password: DEMO_PASSWORD })});
  clearInterval(probe);
  return JSON.stringify({ milliseconds: performance.now() - start, longestWait });
})()`;

async function synchronise(session: Session, url: string): Promise<Run> {
  const port = await freePort();
  const shell = new Shell(session, { environment: { ...shellEnvironment(url), TARVOLA_DEBUG_PORT: `${port}` } });
  try {
    const page = await unwatchedPage(port, '/signIn.html');
    await page.waitForSelector('form');
    const run: Omit<Run, 'peakMegabytes'> = JSON.parse(String(await page.evaluate(measuredLogin)));
    if (shell.output.includes('Sync error')) throw new Error(shell.output);
    return { ...run, peakMegabytes: await peakMegabytesOf(shell.process.pid) };
  } finally {
    await shell.stop();
  }
}

/** A stand-in cloud with a million positions in a process of its own, and a desktop session for the real shell. */
export async function withBigCloud<Result>(work: (cloud: BigCloud) => Promise<Result>): Promise<Result> {
  await buildShell();
  const cloud = await StandInProcess.start({ project: 'empty', recordRequests: false });
  const session = await Session.start();
  try {
    const collarIds = await cloud.steer('seedCollars', { count: COLLARS, positionsEach: POSITIONS_EACH });
    return await work({ url: cloud.url, collarIds, synchronise: () => synchronise(session, cloud.url) });
  } finally {
    await Promise.all([cloud.stop(), session.stop()]);
  }
}
