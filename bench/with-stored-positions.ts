import Database from 'better-sqlite3';
import { join } from 'node:path';
import { type Browser, connect, type Page } from 'puppeteer-core';
import { isOwnAddress } from '#desktop/platform/origin';
import { DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { shellEnvironment } from '#stand-ins/settings';
import { StandInProcess } from '#stand-ins/stand-in-process';
import { databaseFile } from '../e2e/interruptions/stored';
import { waitFor } from '../e2e/support/processes';
import { Session } from '../e2e/support/session';
import { Shell } from '../e2e/support/shell';
import { signIn } from '../e2e/support/sign-in';
import { buildShell } from '../scripts/build/shell';
import { buildWeb } from '../scripts/build/web';
import { freePort } from '../scripts/launch/free-port';
import { storePositions } from './support/store-positions';

const COLLARS = 200;
const patience = { timeout: 120_000 };

export interface PositionsWindow {
  /** On the positions page, with all collars selected. */
  page: Page;
  browser: Browser;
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
    await signIn(first).finally(() => first.stop());
    const database = new Database(databasePath);
    storePositions(database, ids, count);
    database.close();

    const port = await freePort();
    shell = new Shell(session, { environment: { ...shellEnvironment(cloud.url), TARVOLA_DEBUG_PORT: `${port}` } });
    // A debugger that watches the network is sent a copy of every message, which no user's window pays for.
    const options = { browserURL: `http://127.0.0.1:${port}`, networkEnabled: false, protocolTimeout: 600_000 };
    const browser = await waitFor('the browser', () =>
      connect({ ...options, defaultViewport: null }).catch(() => undefined),
    );
    const signInPage = await (
      await browser.waitForTarget((target) => target.url().includes('signIn'), patience)
    ).asPage();
    await signInPage.locator('::-p-aria(Email)').fill(DEMO_EMAIL);
    await signInPage.locator('::-p-aria(Password)').fill(DEMO_PASSWORD);
    await signInPage.locator('::-p-aria(Sign In)').click();
    const isMainWindow = (url: string) => isOwnAddress(url) && !new URL(url).pathname.startsWith('/_');
    const page = await (await browser.waitForTarget((target) => isMainWindow(target.url()), patience)).asPage();
    await page.waitForSelector('#account-btn', patience);
    await page.evaluate(`history.pushState(null, '', '/positions'); dispatchEvent(new PopStateEvent('popstate'))`);
    await page.locator('::-p-aria([name="Select All"][role="checkbox"])').click();
    await page.waitForSelector('tr[data-row-idx]', patience);
    return await work({ page, browser, shell, session, databasePath });
  } finally {
    await shell?.stop();
    await Promise.all([cloud.stop(), session.stop()]);
  }
}
