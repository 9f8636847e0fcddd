import { randomUUID } from 'node:crypto';
import type { EsriAccessTokenDto } from '#common/records/account/map-identity';
import type { CloudState } from '../../cloud/store/state';

export const ARCGIS_PATH = '/maps/arcgis';
export const ARCGIS_CLIENT_ID = 'tarvola-demo';
/** Only "ranger" may see the private service and the base maps. */
export const ARCGIS_USERS = ['ranger', 'visitor'];
export const isRanger = (username: string | undefined) => username === 'ranger';

const TOKEN_LIFETIME_MS = 30 * 60_000;

export function newArcGisToken(): EsriAccessTokenDto {
  return { accessToken: randomUUID(), expiresAt: new Date(Date.now() + TOKEN_LIFETIME_MS).toISOString() };
}

/** The ArcGIS user whose token this is, as long as it holds. */
export function userOfToken(state: CloudState, token: string | undefined): string | undefined {
  return Object.values(state.accounts)
    .map(({ esriSession }) => esriSession)
    .find((session) => session && session.accessToken === token && Date.parse(session.expiresAt) > Date.now())
    ?.username;
}
