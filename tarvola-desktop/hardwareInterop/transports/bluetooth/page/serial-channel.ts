import { within } from '#desktop/support/waiting';
import { type Characteristic, type Peripheral, SERIAL_CHANNEL } from './web-bluetooth';

const GATT_STEP_TIMEOUT = 10_000;

const step = <Value>(work: Promise<Value>) => within(GATT_STEP_TIMEOUT, work);

interface ChannelEvents {
  onRead(data: number[]): void;
  /** The device dropped the link. */
  onLost(): void;
}

/** The connection to one device, with what it has sent and nobody has read yet. */
export class SerialChannel {
  private tx?: Characteristic;
  private received: number[] = [];
  private pendingAmount?: number;
  private readonly listening = new AbortController();

  constructor(
    private readonly device: Peripheral,
    private readonly events: ChannelEvents,
  ) {}

  async open(): Promise<void> {
    const { gatt } = this.device;
    if (!gatt) throw new Error('GATT not available on device');
    const { signal } = this.listening;
    this.device.addEventListener('gattserverdisconnected', this.events.onLost, { once: true, signal });
    try {
      await step(gatt.connect());
      const service = await step(gatt.getPrimaryService(SERIAL_CHANNEL.service));
      const rx = await step(service.getCharacteristic(SERIAL_CHANNEL.rx));
      this.tx = await step(service.getCharacteristic(SERIAL_CHANNEL.tx));
      await step(rx.startNotifications());
      rx.addEventListener('characteristicvaluechanged', () => this.receive(rx.value), { signal });
    } catch (error) {
      this.close();
      throw error;
    }
  }

  /** The browser hands out the same objects for the next connection, so old listeners have to go. */
  stopListening(): void {
    this.listening.abort();
  }

  close(): void {
    this.stopListening();
    try {
      if (this.device.gatt?.connected) this.device.gatt.disconnect();
    } catch {
      // The link is given up either way.
    }
  }

  async write(data: number[]): Promise<void> {
    await this.tx?.writeValue(Uint8Array.from(data));
  }

  /** Answers as soon as the amount is there, in place of any earlier read. Without an amount: at once, with all. */
  read(amount?: number): void {
    this.pendingAmount = amount || this.received.length;
    this.serveRead();
  }

  private receive(value?: DataView): void {
    if (value) this.received.push(...new Uint8Array(value.buffer, value.byteOffset, value.byteLength));
    this.serveRead();
  }

  private serveRead(): void {
    if (this.pendingAmount === undefined || this.received.length < this.pendingAmount) return;
    const data = this.received.splice(0, this.pendingAmount);
    this.pendingAmount = undefined;
    this.events.onRead(data);
  }
}
