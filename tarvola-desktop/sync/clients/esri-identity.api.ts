import type { EsriAccessTokenDto, EsriExchangeRequestDto, EsriSessionDto } from '#common/records/account/map-identity';
import { CatchUtil } from '#desktop/support/catch.util';
import { send, sendDeletion } from '../rest/send';

const getAccessToken = () => send<EsriAccessTokenDto>('get', '/user/esri/token');

/** The ArcGIS sign-in that the cloud holds for the user. */
export const EsriIdentityApi = {
  exchange: (request: EsriExchangeRequestDto) =>
    send<EsriAccessTokenDto>('post', '/user/esri/exchange', {
      body: request,
      // A code is good for one attempt, and nobody signs in who has a session.
      findMade: () => getAccessToken().catch(CatchUtil.userUpload('search before')),
    }),
  getSession: () => send<EsriSessionDto>('get', '/user/esri/session'),
  deleteSession: () => sendDeletion('/user/esri/session'),
  getAccessToken,
};
