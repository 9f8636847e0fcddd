/** The browser maps this name to the page server's port, which differs from run to run. */
export const applicationHost = 'tarvola.localhost';
export const applicationOrigin = `http://${applicationHost}`;
export const socketPath = '/_channel';
/** Offered as the first subprotocol of a socket; the second is the secret. */
export const socketProtocol = 'tarvola';

export function isOwnAddress(address: string): boolean {
  return URL.parse(address)?.origin === applicationOrigin;
}
