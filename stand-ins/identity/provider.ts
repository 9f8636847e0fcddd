import { generateKeyPairSync } from 'node:crypto';
import Provider, { type Configuration, errors, type KoaContextWithOIDC } from 'oidc-provider';
import { findAccount } from '../cloud/account/accounts';
import { accountOfToken, issueTokens } from '../cloud/account/tokens';
import type { CloudStore } from '../cloud/store/cloud-store';
import { MemoryAdapter } from './memory-adapter';
import { logoutPage, messagePage } from './pages';
import { CLIENT_ID, isLocal, PROTOCOL_PATH, REALM_PATH, STATUS_COOKIE } from './realm';

const SESSION_SECONDS = 36_000;

/** The one client is the maker's own, so nobody is asked for consent. */
async function grantEverything({ oidc }: KoaContextWithOIDC) {
  const known = await oidc.provider.Grant.find(oidc.session?.grantIdFor(CLIENT_ID) ?? '');
  if (known) return known;
  const grant = new oidc.provider.Grant({ clientId: CLIENT_ID, accountId: oidc.session?.accountId });
  grant.addOIDCScope('openid');
  await grant.save();
  return grant;
}

function configuration(store: CloudStore): Configuration {
  const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
  return {
    adapter: MemoryAdapter,
    jwks: { keys: [privateKey.export({ format: 'jwk' })] },
    cookies: { keys: [store.state.tokens.secret] },
    clients: [
      {
        client_id: CLIENT_ID,
        token_endpoint_auth_method: 'none',
        grant_types: ['authorization_code', 'refresh_token'],
        redirect_uris: ['http://127.0.0.1/'],
      },
    ],
    clientBasedCORS: (_context, origin) => isLocal(origin),
    routes: {
      authorization: `${PROTOCOL_PATH}/auth`,
      token: `${PROTOCOL_PATH}/token`,
      end_session: `${PROTOCOL_PATH}/logout`,
      jwks: `${PROTOCOL_PATH}/certs`,
    },
    ttl: { AccessToken: 900, IdToken: 900, Interaction: 3600, Grant: SESSION_SECONDS, Session: SESSION_SECONDS },
    interactions: { url: (_context, { uid }) => `${REALM_PATH}/sign-in/${uid}` },
    loadExistingGrant: grantEverything,
    findAccount: (_context, sub) => findAccount(store.state, sub) && { accountId: sub, claims: () => ({ sub }) },
    renderError(context, { error, error_description }) {
      context.body = messagePage(error_description ?? error);
    },
    features: {
      devInteractions: { enabled: false },
      rpInitiatedLogout: {
        logoutSource(context, form) {
          context.cookies.set(STATUS_COOKIE, null, { signed: false });
          context.body = logoutPage(form);
        },
        postLogoutSuccessSource(context) {
          context.body = messagePage('You are signed out.');
        },
      },
    },
  };
}

/** Sign-in and sign-out are the provider's; the access and refresh tokens that it hands out are the cloud's. */
export function createProvider(store: CloudStore, origin: string): Provider {
  const provider = new Provider(origin + REALM_PATH, configuration(store));
  provider.Client.prototype.redirectUriAllowed = isLocal;
  provider.Client.prototype.postLogoutRedirectUriAllowed = isLocal;

  provider.use(async (context: KoaContextWithOIDC, next) => {
    await next();
    if (context.oidc?.route !== 'token' || context.status !== 200) return;
    const account = findAccount(store.state, context.oidc.account?.accountId);
    if (account) context.body = Object.assign({}, context.body, issueTokens(store.state, account));
  });

  provider.registerGrantType(
    'refresh_token',
    async (context) => {
      try {
        const account = accountOfToken(store.state, String(context.oidc.params?.['refresh_token']), 'refresh');
        context.body = { token_type: 'Bearer', ...issueTokens(store.state, account) };
      } catch {
        throw new errors.InvalidGrant('The refresh token is not valid.');
      }
    },
    ['refresh_token'],
  );
  return provider;
}
