import type { CDPSession, Protocol } from 'puppeteer-core';
import { applicationOrigin } from '../origin';
import { singleUseHeader } from '../page/single-use-connection';

// A request with credentials, which is what one for single use is, does not take "*" for an answer.
const permissions = [
  { name: 'Access-Control-Allow-Origin', value: applicationOrigin },
  { name: 'Access-Control-Allow-Credentials', value: 'true' },
];

/**
 * Lets one page read the answers of any host, by answering its preflights here and marking each response as shared.
 * The browser's web security stays on for every other page.
 */
export async function shareResponse(session: CDPSession, paused: Protocol.Fetch.RequestPausedEvent): Promise<void> {
  const { requestId, request, responseStatusCode, responseStatusText, responseHeaders = [] } = paused;
  const requestHeaders = new Headers(request.headers);
  const allowedMethod = requestHeaders.get('Access-Control-Request-Method');

  if (responseStatusCode !== undefined) {
    await session.send('Fetch.continueResponse', {
      requestId,
      responseCode: responseStatusCode,
      responsePhrase: responseStatusText || undefined,
      responseHeaders: [...responseHeaders.filter(({ name }) => !/^access-control-/i.test(name)), ...permissions],
    });
  } else if (request.method === 'OPTIONS' && allowedMethod) {
    const allowedHeaders = requestHeaders.get('Access-Control-Request-Headers') ?? '*';
    await session.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: 204,
      responseHeaders: [
        ...permissions,
        { name: 'Access-Control-Allow-Methods', value: allowedMethod },
        { name: 'Access-Control-Allow-Headers', value: allowedHeaders },
      ],
    });
  } else {
    // A host that checks origins does not know ours, and serves a caller that names none.
    requestHeaders.delete('Origin');
    if (requestHeaders.has(singleUseHeader)) {
      requestHeaders.delete(singleUseHeader);
      requestHeaders.set('Connection', 'close');
    }
    const headers = [...requestHeaders].map(([name, value]) => ({ name, value }));
    await session.send('Fetch.continueRequest', { requestId, headers });
  }
}
