/*
 * Runs the real bridge page inside this process, with no browser. InProcessBleWindow joins the
 * shell's Peer to the page's Peer and hands the page a FakeAdapter as its Bluetooth interface.
 * When the page requests a device, the adapter offers addresses through the 'bluetooth-devices'
 * event, and the listener's pick settles the request. load has to come before click, which does
 * nothing without a page.
 */
import { EventEmitter } from 'node:events';
import type { BleWindow } from '#desktop/hardwareInterop/transports/bluetooth/bridge-window';
import { BridgePage } from '#desktop/hardwareInterop/transports/bluetooth/page/bridge-page';
import type { Adapter, Peripheral } from '#desktop/hardwareInterop/transports/bluetooth/page/web-bluetooth';
import { Peer } from '#desktop/platform/channel/peer';
import type { BluetoothChoice, WindowEvents } from '#desktop/platform/interfaces/windows';
import type { Desk } from '../desk';
import { DeskAir } from './desk-air';
import { availabilityEvent, FakePeripherals } from './fake-peripheral';

/** The browser's Bluetooth interface with its chooser, which only ever adds devices and is silent while the adapter is off. */
class FakeAdapter extends EventTarget implements Adapter {
  private readonly air: DeskAir;
  private readonly peripherals: FakePeripherals;
  /**
   * The open chooser with the addresses found since it opened; undefined while none is open.
   */
  private request?: PromiseWithResolvers<Peripheral> & { found: Set<string> };
  private isAvailable: boolean;

  constructor(
    desk: Desk,
    private readonly offer: (choice: BluetoothChoice) => void,
  ) {
    super();
    // Air and peripherals need each other. The function reads the field when it is called, by
    // which time the next line has set it.
    this.air = new DeskAir(desk, () => this.peripherals);
    this.peripherals = new FakePeripherals(this.air);
    this.isAvailable = desk.adapter !== 'absent';
    // DeskAir registered its own listener first, so lost connections are dropped before the
    // chooser is brought up to date.
    desk.events.on('air', () => {
      const wasAvailable = this.isAvailable;
      this.isAvailable = desk.adapter !== 'absent';
      // Sent only when the adapter appears or vanishes. One that is switched off still counts as
      // available.
      if (this.isAvailable !== wasAvailable) this.dispatchEvent(availabilityEvent(this.isAvailable));
      this.update();
    });
  }

  async getAvailability(): Promise<boolean> {
    return this.isAvailable;
  }

  async requestDevice(): Promise<Peripheral> {
    // The empty address cancels a request that is still open, so its promise is rejected and not
    // left hanging.
    this.choose('');
    if (!this.isAvailable) throw new Error('Bluetooth adapter not available.');
    this.request = { ...Promise.withResolvers<Peripheral>(), found: new Set() };
    // Deferred, so that the caller holds its promise before the first offer goes out.
    setImmediate(() => this.update());
    return this.request.promise;
  }

  private update(): void {
    const { request } = this;
    // An adapter that is off lists no addresses, which keeps the chooser silent.
    if (!request || this.air.addresses.length === 0) return;
    for (const address of this.air.addresses) request.found.add(address);
    // The offer includes devices that have since gone out of range; picking one works, but
    // connecting then fails. A pick from an older offer does nothing once its request is settled
    // or replaced.
    this.offer({ addresses: [...request.found], pick: (address) => this.request === request && this.choose(address) });
  }

  private choose(address: string): void {
    if (address) this.request?.resolve(this.peripherals.at(address));
    else this.request?.reject(new Error('User cancelled the requestDevice() chooser.'));
    // Cleared after a choice as well as after a cancel, so one request is settled once.
    this.request = undefined;
  }
}

/** The Bluetooth window without a browser: the real bridge page runs in this process, over the desk's adapter. */
export class InProcessBleWindow implements BleWindow {
  readonly events = new EventEmitter<WindowEvents>();
  readonly messages = new Peer(console.error);
  isDestroyed = false;
  private page?: BridgePage;

  constructor(private readonly desk: Desk) {}

  async load(): Promise<void> {
    const pageSide = new Peer(console.error);
    // Bytes are handed over in a later turn of the event loop, so neither side is called back in
    // the middle of its own send. The two functions name each other, which works because they run
    // only after both are defined.
    const toPage = (bytes: Uint8Array): void => void setImmediate(() => pageSide.receive(bytes, toShell));
    const toShell = (bytes: Uint8Array): void => void setImmediate(() => this.messages.receive(bytes, toPage));
    this.messages.connect(toPage);
    pageSide.connect(toShell);
    const adapter = new FakeAdapter(this.desk, (choice) => this.events.emit('bluetooth-devices', choice));
    this.page = new BridgePage(adapter, pageSide);
  }

  async click(): Promise<void> {
    // Not awaited, since a scan may stay open until somebody picks a device.
    void this.page?.scan();
  }

  close(): void {
    // Emitted before the listeners are removed, or none of them would hear of it.
    this.events.emit('close');
    this.events.removeAllListeners();
    this.messages.disconnect();
    this.isDestroyed = true;
  }
}
