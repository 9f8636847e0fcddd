import type { EsriAccessTokenDto, EsriSessionDto } from '#common/records/account/map-identity';
import { refuse } from '../refusal';
import type { Call, Route } from '../route';

function session({ account: { esriSession } }: Call): EsriSessionDto {
  if (!esriSession) return { authenticated: false };
  const { accessToken, ...shown } = esriSession;
  return { ...shown, authenticated: true };
}

function token({ account }: Call): EsriAccessTokenDto {
  const { accessToken, expiresAt } = account.esriSession ?? refuse(401, 'You are not signed in to ArcGIS.');
  return { accessToken, expiresAt };
}

/** The ArcGIS sign-in that the cloud holds for a user. */
export const esriSessionRoutes: Route[] = [
  ['GET', '/user/esri/session', session],
  ['DELETE', '/user/esri/session', ({ account }) => (account.esriSession = undefined)],
  ['GET', '/user/esri/token', token],
];
