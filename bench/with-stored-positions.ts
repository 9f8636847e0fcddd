/*
 * Prepares a desktop window for benchmarks on a large database. A first shell signs in and is
 * stopped, the positions are then written straight into its database file, and a second shell
 * opens on the same session. The window is handed over once the table shows rows.
 */
import Database from 'better-sqlite3';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { shellEnvironment } from '#stand-ins/settings';
import { StandInProcess } from '#stand-ins/stand-in-process';
import { databaseFile } from '../e2e/interruptions/stored';
import { navigate } from '../e2e/support/navigate';
import { Session } from '../e2e/support/session';
import { Shell } from '../e2e/support/shell';
import { signIn } from '../e2e/support/sign-in';
import { buildShell } from '../scripts/build/shell';
import { buildWeb } from '../scripts/build/web';
import { storePositions } from './support/store-positions';
import { unwatchedPage } from './support/unwatched-page';

const COLLARS = 200;

export interface PositionsWindow {
  /** On the positions page, with all collars selected. */
  page: Page;
  shell: Shell;
  session: Session;
  databasePath: string;
}

/** Lends `work` a real window over a database that holds so many positions of 200 collars. */
export async function withStoredPositions<Result>(
  count: number,
  work: (window: PositionsWindow) => Promise<Result>,
): Promise<Result> {
  await Promise.all([buildShell(), buildWeb('desktop')]);
  const [cloud, session] = await Promise.all([StandInProcess.start({ project: 'empty' }), Session.start()]);
  const databasePath = databaseFile(join(session.home, 'tarvola'));
  let shell: Shell | undefined;
  try {
    const ids = await cloud.steer('seedCollars', { count: COLLARS });
    const first = await Shell.start(session, { environment: shellEnvironment(cloud.url) });
    // The first shell must be gone before the file is opened here, and it is stopped even if the
    // sign-in fails.
    await signIn(first).finally(() => first.stop());
    const database = new Database(databasePath);
    storePositions(database, ids, count);
    database.close();

    shell = await Shell.start(session, { environment: shellEnvironment(cloud.url) });
    const window = await signIn(shell);
    await navigate(window, '/positions');
    // Takes the address from Playwright's window, so this has to come before that connection is
    // closed. Afterwards Playwright no longer receives copies of the page's messages, which would
    // weigh on the measurement.
    const page = await unwatchedPage(shell.debugPort, window.url());
    await window.context().browser()?.close();
    await page.locator('::-p-aria([name="Select All"][role="checkbox"])').click();
    await page.waitForSelector('tr[data-row-idx]', { timeout: 120_000 });
    // Without await, the finally block would stop the shell while `work` still uses the page.
    return await work({ page, shell, session, databasePath });
  } finally {
    // Undefined if a step before the second start failed.
    await shell?.stop();
    await Promise.all([cloud.stop(), session.stop()]);
  }
}
