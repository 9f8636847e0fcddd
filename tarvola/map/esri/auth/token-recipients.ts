import { environment } from '#web/core/environment/environment';

/** The codes with which ArcGIS tells of a missing, invalid or expired token. */
export const isTokenRejection = (code: unknown) => code === 401 || code === 498 || code === 499;

const isThisMachine = (hostname: string) => /^(localhost|.+\.localhost|127(\.\d+){3}|\[::1\])$/.test(hostname);

/** The token opens the user's whole ArcGIS account, so it goes only to ArcGIS itself, and never in the clear. */
export function mayReceiveToken(address: string): boolean {
  const url = URL.parse(address);
  if (!url) return false;
  const { hostname, protocol } = url;
  const isArcGis =
    hostname === URL.parse(environment.esriPortalUrl)?.hostname ||
    `.${hostname}`.endsWith(`.${environment.arcgisOnlineDomain.toLowerCase()}`);
  return isArcGis && (protocol === 'https:' || (protocol === 'http:' && isThisMachine(hostname)));
}

export const tokenWithheldText =
  'This layer is private. Your ArcGIS sign-in is only sent to your portal and to ArcGIS Online, and only over https.';
