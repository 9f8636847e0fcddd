import { once } from 'node:events';
import { createServer } from 'node:http';
import { buildSync } from 'esbuild';
import type Keycloak from 'keycloak-js';
import { findBrowser } from '#desktop/platform/browser/find-browser';
import { DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { pageSettings } from '#stand-ins/settings';
import { listenOnFreePort } from '../../scripts/launch/free-port';
import { expect, test } from '../support/fixtures';

declare global {
  // Only `var` makes the name a property of the global object, as which the page's script sets it.
  var keycloak: Keycloak;
}

test.use({ launchOptions: { executablePath: findBrowser() } });

/** A page that starts the identity client as the browser build does, and shows who is signed in. */
function files(url: string): Record<string, [type: string, content: string]> {
  const { keycloakUrl, keycloakRealm, keycloakClientId } = pageSettings(url);
  const script = `
    import Keycloak from '/keycloak.js';
    window.keycloak = new Keycloak(${JSON.stringify({ url: keycloakUrl, realm: keycloakRealm, clientId: keycloakClientId })});
    const isSignedIn = await keycloak.init({ onLoad: 'check-sso', silentCheckSsoRedirectUri: location.origin + '/silent' });
    document.title = isSignedIn ? (await keycloak.loadUserProfile()).username : 'nobody';`;
  // Without writing, the bundle stays in memory; a single entry point gives a single output.
  const [client] = buildSync({ entryPoints: ['keycloak-js'], bundle: true, format: 'esm', write: false }).outputFiles;
  return {
    '/': ['text/html', `<body><script type="module">${script}</script>`],
    '/silent': ['text/html', '<script>parent.postMessage(location.href, location.origin)</script>'],
    '/keycloak.js': ['text/javascript', client.text],
  };
}

test('the identity client signs in, checks silently, refreshes and signs out', async ({ page, cloud }) => {
  const served = files(cloud.url);
  const server = createServer(({ url = '/' }, response) => {
    // Any address not listed, such as one with a query, gets the main page.
    const [type, content] = served[url] ?? served['/'];
    response.writeHead(200, { 'Content-Type': type }).end(content);
  });
  const accountStatus = () =>
    page.evaluate(async (url) => {
      // The token is read anew on each call, so the same helper shows the state before and after a
      // refresh.
      const response = await fetch(`${url}/user/account`, { headers: { Authorization: `Bearer ${keycloak.token}` } });
      return response.status;
    }, cloud.url);

  await page.goto(`http://127.0.0.1:${await listenOnFreePort(server)}/`);
  await expect(page).toHaveTitle('nobody');
  // `void` keeps the evaluation from waiting for a promise whose page is navigating away.
  await page.evaluate(() => void keycloak.login());
  await page.getByLabel('Email').fill(DEMO_EMAIL);
  await page.getByLabel('Password').fill('wrong');
  await page.getByRole('button').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await page.getByLabel('Password').fill(DEMO_PASSWORD);
  await page.getByRole('button').click();
  await expect(page).toHaveTitle(DEMO_EMAIL);

  // Reloading discards the tokens, which the client holds in memory, so the name can only come
  // back through the silent check.
  await page.reload();
  await expect(page).toHaveTitle(DEMO_EMAIL);
  await cloud.steer('expireTokens');
  expect(await accountStatus()).toBe(401);
  // -1 forces a refresh, although by the client's own clock the token may still be valid.
  await page.evaluate(() => keycloak.updateToken(-1));
  expect(await accountStatus()).toBe(200);

  await page.evaluate(() => void keycloak.logout());
  await expect(page).toHaveTitle('nobody');
  const closed = once(server.close(), 'close');
  // Closing waits for open connections, and the browser may keep some alive.
  server.closeAllConnections();
  await closed;
});
