import type { Page } from '@playwright/test';
import { findBrowser } from '#desktop/platform/browser/find-browser';
import { DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { pageSettings } from '#stand-ins/settings';
import { serveWeb } from '../../scripts/launch/web-server';
import { test as base, expect } from './fixtures';

interface WebFixtures {
  /** Option: the build that `page` is served. */
  build: 'browser' | 'phone';
  /** Option: let the welcome tours start by themselves. */
  welcomeTours: boolean;
  /** `page` on the dashboard, with the demo account signed in at the identity stand-in. */
  signedInPage: Page;
}

/** Opens an address of the browser build and goes through the identity server's form. */
export async function signInAt(page: Page, path: string, email = DEMO_EMAIL, password = DEMO_PASSWORD): Promise<void> {
  await page.goto(path);
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password').fill(password);
  await page.getByRole('button').click();
  await page.locator('#account-btn').waitFor();
}

/** For the tests in `e2e/web`: Playwright's own `page`, on a server of the built pages that names the stand-ins. */
export const test = base.extend<WebFixtures>({
  launchOptions: [{ executablePath: findBrowser() }, { scope: 'worker' }],
  build: ['browser', { option: true }],
  welcomeTours: [false, { option: true }],

  async baseURL({ cloud, build }, use) {
    // The desktop's tests have the plain tiles of the stand-in.
    const maps = { mapTilesUrl: '', mapScriptHost: cloud.url };
    const { address, server } = await serveWeb({ ...pageSettings(cloud.url), ...maps }, build);
    await use(address);
    server.close();
    server.closeAllConnections();
  },

  async page({ page, expectedErrors, welcomeTours }, use) {
    if (!welcomeTours) {
      await page.addInitScript(() => {
        if (!location.protocol.startsWith('http')) return;
        for (const id of ['general-web-tourguide', 'desktop']) sessionStorage.setItem(`tour-guide-${id}`, 'true');
      });
    }
    const errors: string[] = [];
    page.on('pageerror', (error) => errors.push(error.stack ?? String(error)));
    page.on('console', (message) => {
      if (message.type() === 'error') errors.push(`${message.text()} (${message.location().url})`);
    });
    page.on('request', (request) => {
      if (/^https?:\/\/(?!127\.0\.0\.1|localhost)/.test(request.url())) errors.push(`Asked for ${request.url()}`);
    });
    await use(page);
    const unexpected = errors.filter((error) => !expectedErrors.some((pattern) => pattern.test(error)));
    expect(unexpected, 'errors in the page').toEqual([]);
  },

  async signedInPage({ page }, use) {
    await signInAt(page, '/');
    await use(page);
  },
});

export { expect };
