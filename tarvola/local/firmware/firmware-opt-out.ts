/** Stored without the user's prefix: the choice holds for everybody who signs in on this computer account. */
const optOutKey = 'doNotShowFirmwarePopup';

export function isFirmwareOfferDeclined(): boolean {
  return localStorage.getItem(optOutKey) === 'true';
}

export function setFirmwareOfferDeclined(isDeclined: boolean): void {
  localStorage.setItem(optOutKey, String(isDeclined));
}
