export const REALM = 'tarvola';
export const CLIENT_ID = 'tarvola-web';
export const REALM_PATH = `/realms/${REALM}`;
export const PROTOCOL_PATH = `${REALM_PATH}/protocol/openid-connect`;

/** Names the signed-in account to the status frame, which compares it with the session in a page's token. */
export const STATUS_COOKIE = 'tarvola_session';

/** The web application is served on a free port, so any address on this computer is one of its own. */
export function isLocal(address: string): boolean {
  return /^(127\.0\.0\.1|(.+\.)?localhost)$/.test(URL.parse(address)?.hostname ?? '');
}
