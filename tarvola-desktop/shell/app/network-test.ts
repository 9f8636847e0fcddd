import { Platform } from '#desktop/platform/platform';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';

const timeLimitMs = 1000;
const loopbackHosts = /^(localhost|127(\.\d+){3}|\[::1\])$/;

/** Whether the computer has a way to the address. One on the computer itself needs no network. */
export function hasNetworkTo(address: string): boolean {
  return Platform.app.isOnline() || loopbackHosts.test(URL.parse(address)?.hostname ?? '');
}

async function isServing(url: string): Promise<boolean> {
  const window = await Lib.provider.loadFetchWindow();
  const init = { method: 'HEAD', headers: {} };
  // Left running, the request would keep one of the few connections to the host.
  const signal = AbortSignal.timeout(timeLimitMs);
  const answer = await window?.fetch({ url, init, responseType: 'text', errorText: true }, signal);
  return answer !== undefined && answer.status < 500;
}

/** Whether the host answers within a second, and not with a server error. */
export async function isReachable(address: string): Promise<boolean> {
  if (!hasNetworkTo(address)) return false;
  return Promise.race([isServing(address).catch(() => false), TimeUtil.wait(timeLimitMs, false)]);
}
