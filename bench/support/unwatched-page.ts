import { connect, type Page } from 'puppeteer-core';
import { waitFor } from '../../e2e/support/processes';

/**
 * The window whose address ends so. A debugger that watches the network, as Playwright does, is sent a copy of every
 * message between the page and the shell, which no user's window pays for.
 */
export async function unwatchedPage(debugPort: number | undefined, address: string): Promise<Page> {
  const options = {
    browserURL: `http://127.0.0.1:${debugPort}`,
    networkEnabled: false,
    defaultViewport: null,
    // A page may be asked for something that takes minutes.
    protocolTimeout: 600_000,
  };
  const browser = await waitFor('the browser', () => connect(options).catch(() => undefined));
  return (await browser.waitForTarget((target) => target.url().endsWith(address))).asPage();
}
