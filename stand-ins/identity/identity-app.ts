import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { type Context, Hono } from 'hono';
import { setCookie } from 'hono/cookie';
import type Provider from 'oidc-provider';
import { accountOfLogin } from '../cloud/account/accounts';
import { accountOfToken, bearerToken } from '../cloud/account/tokens';
import type { CloudStore } from '../cloud/store/cloud-store';
import { cookieCheckFrame, messagePage, signInPage, statusFrame } from './pages';
import { isLocal, PROTOCOL_PATH, REALM_PATH, STATUS_COOKIE } from './realm';

type Environment = { Bindings: HttpBindings };

/** An OpenID Connect server under the paths of a Keycloak realm, with the cloud's accounts. */
export function identityApp(store: CloudStore): Hono<Environment> {
  // Only the browser build signs in here, so the provider is loaded when it is first needed.
  let loaded: Promise<Provider> | undefined;
  const providerFor = ({ req }: Context) =>
    (loaded ??= import('./provider').then(({ createProvider }) => createProvider(store, new URL(req.url).origin)));

  async function signIn(context: Context<Environment>) {
    const form = await context.req.parseBody();
    const email = String(form['username'] ?? '');
    const account = accountOfLogin(store.state, email, String(form['password'] ?? ''));
    if (!account) return context.html(signInPage(email));
    const provider = await providerFor(context);
    const next = await provider
      .interactionResult(context.env.incoming, context.env.outgoing, { login: { accountId: account.user.email } })
      .catch(() => undefined);
    if (!next) return context.html(messagePage('This sign-in has expired. Please open the application again.'), 400);
    setCookie(context, STATUS_COOKIE, String(account.user.id), { sameSite: 'Lax' });
    return context.redirect(next, 303);
  }

  function profile(context: Context<Environment>) {
    const { id, email, firstName, lastName } = accountOfToken(store.state, bearerToken(context.req)).user;
    return context.json({ id: String(id), username: email, email, firstName, lastName, emailVerified: true });
  }

  return new Hono<Environment>()
    .get(`${REALM_PATH}/account`, profile)
    .get(`${REALM_PATH}/sign-in/:uid`, (context) => context.html(signInPage()))
    .post(`${REALM_PATH}/sign-in/:uid`, signIn)
    .get(`${PROTOCOL_PATH}/3p-cookies/step1.html`, (context) => context.html(cookieCheckFrame))
    .get(`${PROTOCOL_PATH}/login-status-iframe.html`, (context) => context.html(statusFrame))
    .all(`${PROTOCOL_PATH}/*`, async (context) => {
      const origin = context.req.header('Origin') ?? '';
      if (isLocal(origin)) {
        // The identity client asks for its tokens with cookies, which the provider's own headers do not allow.
        context.env.outgoing.setHeader('Access-Control-Allow-Origin', origin);
        context.env.outgoing.setHeader('Access-Control-Allow-Credentials', 'true');
      }
      await (await providerFor(context)).callback()(context.env.incoming, context.env.outgoing);
      return RESPONSE_ALREADY_SENT;
    });
}
