import type { CDPSession, Protocol } from 'puppeteer-core';

const permissions = ['Origin', 'Methods'].map((name) => ({ name: `Access-Control-Allow-${name}`, value: '*' }));

/**
 * Lets one page read the answers of any host, by answering its preflights here and marking each response as shared.
 * The browser's web security stays on for every other page.
 */
export async function shareResponse(session: CDPSession, paused: Protocol.Fetch.RequestPausedEvent): Promise<void> {
  const { requestId, request, responseStatusCode, responseStatusText, responseHeaders = [] } = paused;
  const requestHeaders = new Headers(request.headers);

  if (responseStatusCode !== undefined) {
    await session.send('Fetch.continueResponse', {
      requestId,
      responseCode: responseStatusCode,
      responsePhrase: responseStatusText || undefined,
      responseHeaders: [...responseHeaders.filter(({ name }) => !/^access-control-/i.test(name)), ...permissions],
    });
  } else if (request.method === 'OPTIONS' && requestHeaders.has('Access-Control-Request-Method')) {
    const allowedHeaders = requestHeaders.get('Access-Control-Request-Headers') ?? '*';
    await session.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: 204,
      responseHeaders: [...permissions, { name: 'Access-Control-Allow-Headers', value: allowedHeaders }],
    });
  } else {
    // A host that checks origins does not know ours, and serves a caller that names none.
    const headers = Object.entries(request.headers)
      .filter(([name]) => name.toLowerCase() !== 'origin')
      .map(([name, value]) => ({ name, value }));
    await session.send('Fetch.continueRequest', { requestId, headers });
  }
}
