import { Buffer } from 'buffer';

/** Libraries that a phone shell loads into the page expect these of Node.js. */
export function installPhoneGlobals(page: object): void {
  Reflect.set(page, 'global', page);
  Reflect.set(page, 'Buffer', Buffer);
  if ('process' in page) return;
  Reflect.set(page, 'process', {
    env: {},
    platform: 'browser',
    nextTick: (callback: (...args: unknown[]) => void, ...args: unknown[]) => void setTimeout(callback, 0, ...args),
  });
}
