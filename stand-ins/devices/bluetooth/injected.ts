// Runs in the real bridge page. The browser's chooser stays; the device that it yields is exchanged for a simulated one.
import { type Air, type Antenna, availabilityEvent, FakePeripherals } from './fake-peripheral';

declare global {
  var simulatedAir: (operation: keyof Air, address: string, bytes?: number[]) => Promise<void>;
  var simulatedAdapter: Antenna & { setAvailable(isAvailable: boolean): void };
}

const { bluetooth } = navigator;
const choose = bluetooth.requestDevice.bind(bluetooth);
const peripherals = new FakePeripherals({
  connect: (address) => simulatedAir('connect', address),
  write: (address, bytes) => simulatedAir('write', address, bytes),
  disconnect: (address) => simulatedAir('disconnect', address),
});

Object.assign(bluetooth, {
  // A page never learns an address, so the simulated devices bear theirs as a name.
  requestDevice: async (options: RequestDeviceOptions) => peripherals.at((await choose(options)).name ?? ''),
});
globalThis.simulatedAdapter = Object.assign(peripherals, {
  setAvailable: (isAvailable: boolean) => void bluetooth.dispatchEvent(availabilityEvent(isAvailable)),
});
