import { CLIENT_ID, REALM } from './identity/realm';
import { ARCGIS_CLIENT_ID, ARCGIS_PATH } from './maps/arcgis/accounts';

/** What a build of the pages has to know of the stand-ins at an address. */
export function pageSettings(url: string) {
  return {
    backendHost: url,
    keycloakUrl: url,
    keycloakRealm: REALM,
    keycloakClientId: CLIENT_ID,
    mapTilesUrl: `${url}/maps/tiles/{type}/{z}/{x}/{y}`,
    esriClientId: ARCGIS_CLIENT_ID,
    esriPortalUrl: url + ARCGIS_PATH,
    esriBasemapStylesUrl: `${url}${ARCGIS_PATH}/styles/`,
  };
}

/** The variables that point the shell and its pages at the stand-ins. */
export function shellEnvironment(url: string): Record<string, string> {
  return {
    TARVOLA_API_URL: url,
    TARVOLA_AUTH_URL: url,
    TARVOLA_UPDATE_URL: `${url}/updates/latest.json`,
    TARVOLA_PAGE_SETTINGS: JSON.stringify(pageSettings(url)),
  };
}
