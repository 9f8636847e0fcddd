// Runs in the real bridge page. The browser's chooser stays; the device that it yields is exchanged for a simulated one.
import { type Air, type Antenna, availabilityEvent, FakePeripherals } from './fake-peripheral';

declare global {
  var simulatedAir: (operation: keyof Air, address: string, bytes?: number[]) => Promise<void>;
  var simulatedAdapter: Antenna & { setPresent(isPresent: boolean): void };
}

const { bluetooth } = navigator;
const choose = bluetooth.requestDevice.bind(bluetooth);
const peripherals = new FakePeripherals({
  connect: (address) => simulatedAir('connect', address),
  write: (address, bytes) => simulatedAir('write', address, bytes),
  disconnect: (address) => simulatedAir('disconnect', address),
});

let isPresent = false;

Object.assign(bluetooth, {
  async requestDevice(options: RequestDeviceOptions) {
    if (!isPresent) throw new Error('Bluetooth adapter not available.');
    // A page never learns an address, so the simulated devices bear theirs as a name.
    return peripherals.at((await choose(options)).name ?? '');
  },
});

globalThis.simulatedAdapter = Object.assign(peripherals, {
  setPresent(next: boolean) {
    if (next !== isPresent) bluetooth.dispatchEvent(availabilityEvent(next));
    isPresent = next;
  },
});
