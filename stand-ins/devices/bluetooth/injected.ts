// Runs in the real bridge page. The browser's chooser stays; the device that it yields is exchanged for a simulated one.
import type { AdapterState } from '../desk';
import { type Air, type Antenna, availabilityEvent, FakePeripherals } from './fake-peripheral';

declare global {
  var simulatedAir: (operation: keyof Air, address: string, bytes?: number[]) => Promise<void>;
  var simulatedAdapter: Antenna & { setState(state: AdapterState): void };
}

const { bluetooth } = navigator;
const choose = bluetooth.requestDevice.bind(bluetooth);
const peripherals = new FakePeripherals({
  connect: (address) => simulatedAir('connect', address),
  write: (address, bytes) => simulatedAir('write', address, bytes),
  disconnect: (address) => simulatedAir('disconnect', address),
});

let state: AdapterState = 'absent';

Object.assign(bluetooth, {
  async requestDevice(options: RequestDeviceOptions) {
    if (state !== 'on') throw new Error('Bluetooth adapter not available.');
    // A page never learns an address, so the simulated devices bear theirs as a name.
    return peripherals.at((await choose(options)).name ?? '');
  },
});

globalThis.simulatedAdapter = Object.assign(peripherals, {
  setState(next: AdapterState) {
    if ((next === 'absent') !== (state === 'absent')) bluetooth.dispatchEvent(availabilityEvent(next !== 'absent'));
    state = next;
  },
});
