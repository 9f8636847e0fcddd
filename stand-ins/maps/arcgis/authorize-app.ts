import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import { refuse } from '../../cloud/refusal';
import type { CloudStore } from '../../cloud/store/cloud-store';
import { DEMO_PASSWORD } from '../../demo/accounts';
import { page } from '../../identity/pages';
import { ARCGIS_CLIENT_ID, ARCGIS_USERS } from './accounts';

const ownRedirects = /^(tarvola:\/|http:\/\/(localhost|127\.0\.0\.1)(:\d+)?)\/esri-callback$/;

const signInPage = (wasRefused: boolean) =>
  page(
    'Sign in to ArcGIS',
    `<form method="post">
      ${wasRefused ? '<p role="alert">Invalid username or password.</p>' : ''}
      <label>Username <input name="username" autocomplete="username" required autofocus></label>
      <label>Password <input name="password" type="password" autocomplete="current-password" required></label>
      <button>Sign in</button>
      <button name="cancel" value="yes" formnovalidate>Cancel</button>
    </form>
    <small>A stand-in for the portal. Demo account: ${ARCGIS_USERS[0]}, password ${DEMO_PASSWORD}</small>`,
  );

/** The portal's sign-in page, which sends the user back with a code that the cloud can exchange once. */
export function authorizeApp(store: CloudStore): Hono {
  return new Hono().on(['GET', 'POST'], '/', async (context) => {
    const {
      client_id: clientId,
      response_type: responseType,
      redirect_uri: redirectUri = '',
      state = '',
    } = context.req.query();
    if (clientId !== ARCGIS_CLIENT_ID || responseType !== 'code') refuse(400, 'Invalid client_id or response_type');
    if (!ownRedirects.test(redirectUri)) refuse(400, 'Invalid redirect_uri');
    if (context.req.method === 'GET') return context.html(signInPage(false));

    const sendBack = (answer: Record<string, string>) =>
      context.redirect(`${redirectUri}?${new URLSearchParams({ ...answer, state })}`);
    const form = new URLSearchParams(await context.req.text());
    if (form.has('cancel')) return sendBack({ error: 'access_denied' });
    const username = ARCGIS_USERS.find((name) => name === form.get('username'));
    if (!username || form.get('password') !== DEMO_PASSWORD) return context.html(signInPage(true));

    const code = randomUUID();
    (store.state.esriGrants ??= []).push({ code, username, redirectUri });
    return sendBack({ code });
  });
}
