import { createRequire, Module } from 'node:module';
import type { Desk } from '../desk';
import { FakeFtdiLibrary } from './fake-ftdi';
import { FakeUsbStack } from './fake-usb';

/** Whoever requires the package from now on gets what `load` answers. */
export function replacePackage(name: string, load: () => object): void {
  const require = createRequire(import.meta.url);
  const file = require.resolve(name);
  const module = Object.assign(new Module(file), { filename: file, loaded: true });
  require.cache[file] = Object.defineProperty(module, 'exports', { get: load });
}

/** Puts the desk's devices where the transports look for real ones. */
export function installFakeHardware(desk: Desk) {
  const usb = new FakeUsbStack(desk);
  const ftdi = new FakeFtdiLibrary(desk);
  replacePackage('usb', () => ({ usb }));
  replacePackage('ftdi-d2xx', () => ftdi);
  return { usb, ftdi };
}
