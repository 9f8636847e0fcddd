/** Tells the shell, which sees every request of the page before it leaves, to have its connection closed afterwards. */
export const singleUseHeader = 'X-Single-Use-Connection';

/**
 * A browser keeps the connections of requests with credentials apart from the others. Where all such requests are for
 * single use, each finds no connection that was used before. That takes a page whose connections no other page shares:
 * the images of a map have credentials too.
 */
export function onSingleUseConnection(init: RequestInit): RequestInit {
  const headers = new Headers(init.headers);
  headers.set(singleUseHeader, 'yes');
  return { ...init, headers, credentials: 'include' };
}
