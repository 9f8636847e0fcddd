/*
 * Keeps one ArcGIS session in each account that has signed in. A stored grant is exchanged for the
 * session, which can then be shown without its token or asked for the token itself. Asking for the
 * token may renew it in place.
 */
import type { EsriAccessTokenDto, EsriExchangeRequestDto, EsriSessionDto } from '#common/records/account/map-identity';
import { isRanger, newArcGisToken } from '../../maps/arcgis/accounts';
import { refuse } from '../refusal';
import type { Call, Route } from '../route';

const RENEWAL_MARGIN_MS = 120_000;

function session({ account: { esriSession } }: Call): EsriSessionDto {
  if (!esriSession) return { authenticated: false };
  const { accessToken, ...shown } = esriSession;
  return { ...shown, authenticated: true };
}

function token({ account }: Call): EsriAccessTokenDto {
  const held = account.esriSession ?? refuse(401, 'You are not signed in to ArcGIS.');
  // A token with 119 seconds left is replaced and one with 121 is handed out as it is. Assigning
  // into the held session keeps its other fields, such as the user name.
  if (Date.parse(held.expiresAt) - Date.now() < RENEWAL_MARGIN_MS) Object.assign(held, newArcGisToken());
  return { accessToken: held.accessToken, expiresAt: held.expiresAt };
}

function exchange(call: Call): EsriAccessTokenDto {
  const { code, redirectUri } = call.body<EsriExchangeRequestDto>();
  const grants = call.state.esriGrants ?? [];
  const grant = grants.find((given) => given.code === code && given.redirectUri === redirectUri);
  const { username } = grant ?? refuse(400, 'Invalid authorization code.');
  // The grant is used up here, so a second exchange of the same code is refused with 400.
  call.state.esriGrants = grants.filter((given) => given !== grant);
  call.account.esriSession = { ...newArcGisToken(), username, baseTileAccess: isRanger(username) };
  return token(call);
}

/** The ArcGIS sign-in that the cloud holds for a user. */
export const esriSessionRoutes: Route[] = [
  ['POST', '/user/esri/exchange', exchange],
  ['GET', '/user/esri/session', session],
  ['DELETE', '/user/esri/session', ({ account }) => (account.esriSession = undefined)],
  ['GET', '/user/esri/token', token],
];
