/*
 * Runs requests for the shell inside this page. Each one is kept under the id the shell gave it
 * until it settles, so a stop that comes too late finds nothing and does nothing.
 */
import type { FetchEndpointRequest } from '#common/channel/fetch-endpoint';
import { connectToShell, publish } from '#desktop/platform/page/connect';
import { fetchEndpoint } from './fetch-endpoint';

const shell = connectToShell();
const running = new Map<number, AbortController>();

publish('fetchEndpoint', fetchEndpoint);
shell.handle('fetch', (request: FetchEndpointRequest, id: number) => {
  const controller = new AbortController();
  running.set(id, controller);
  return fetchEndpoint.fetch(request, controller.signal).finally(() => running.delete(id));
});
shell.on('stop', (id: number) => running.get(id)?.abort());
