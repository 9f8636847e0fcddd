import type { EsriAccessTokenDto, EsriExchangeRequestDto, EsriSessionDto } from '#common/records/account/map-identity';
import { send, sendForOptional } from './send';

/** The ArcGIS sign-in that the cloud holds for the user. */
export const EsriIdentityApi = {
  exchange: (request: EsriExchangeRequestDto) =>
    send<EsriAccessTokenDto>('post', '/user/esri/exchange', { body: request }),
  getSession: () => send<EsriSessionDto>('get', '/user/esri/session'),
  deleteSession: () => sendForOptional('delete', '/user/esri/session'),
  getAccessToken: () => send<EsriAccessTokenDto>('get', '/user/esri/token'),
};
