/*
 * Registers the `esriIdentity` channels, online only: `authorize` runs through `WindowService`,
 * the rest through `EsriIdentityApi`.
 */
import { EsriIdentityApi } from '#desktop/sync/clients/esri-identity.api';
import { WindowService } from '../../windows/window.service';
import { HandleHelp } from '../handle.help';

export class EsriIdentityHandle {
  static set(): void {
    HandleHelp.do('esriIdentity', 'authorize', (authorizeUrl, redirectUri) =>
      HandleHelp.onlineOnly(() => WindowService.authorizeEsri(authorizeUrl, redirectUri)),
    );
    // This list is written by hand, so a new channel must be added here.
    HandleHelp.cloudOnly(
      'esriIdentity',
      ['exchange', 'getSession', 'deleteSession', 'getAccessToken'],
      EsriIdentityApi,
    );
  }
}
