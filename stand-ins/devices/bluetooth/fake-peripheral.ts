// Runs beside the bridge page, in a browser or in a test.
import {
  type Characteristic,
  type GattServer,
  type Peripheral,
  SERIAL_CHANNEL,
} from '#desktop/hardwareInterop/transports/bluetooth/page/web-bluetooth';

/**
 * The most bytes that the Bluetooth standard allows in one attribute value.
 */
const LONGEST_VALUE = 512;

/** What the page's side asks of the devices. */
export interface Air {
  connect(address: string): Promise<void>;
  write(address: string, bytes: number[]): Promise<void>;
  disconnect(address: string): Promise<void>;
}

/** What the devices tell the page's side. */
export interface Antenna {
  notify(address: string, bytes: number[]): unknown;
  drop(address: string): unknown;
}

/**
 * Serves both directions: given a write function it accepts values, without one it refuses them
 * and is there for notifications.
 */
class FakeCharacteristic extends EventTarget implements Characteristic {
  value?: DataView;
  isNotifying = false;

  constructor(private readonly write?: (bytes: number[]) => Promise<void>) {
    super();
  }

  async startNotifications(): Promise<void> {
    this.isNotifying = true;
  }

  async writeValue(value: Uint8Array): Promise<void> {
    if (!this.write || value.length > LONGEST_VALUE) throw new Error('GATT operation not permitted.');
    await this.write([...value]);
  }
}

/**
 * One device as the page sees it. The page listens on rx and writes to tx, so only tx is tied to
 * the air's write.
 */
class FakePeripheral extends EventTarget implements Peripheral {
  readonly rx = new FakeCharacteristic();
  readonly gatt: GattServer & { connected: boolean };

  constructor(address: string, air: Air) {
    super();
    const characteristics = new Map([
      [SERIAL_CHANNEL.rx, this.rx],
      [SERIAL_CHANNEL.tx, new FakeCharacteristic((bytes) => air.write(address, bytes))],
    ]);
    const getCharacteristic = async (uuid: string) =>
      characteristics.get(uuid) ?? Promise.reject(new Error('No such characteristic.'));
    this.gatt = {
      connected: false,
      // The flag turns true only after the air has connected; a failure goes to the page and
      // leaves the flag as it was.
      connect: () => air.connect(address).then(() => (this.gatt.connected = true)),
      // Does not wait for the air: the page gets its disconnect event straight away.
      disconnect: () => {
        void air.disconnect(address);
        this.drop();
      },
      getPrimaryService: async (uuid) =>
        uuid === SERIAL_CHANNEL.service ? { getCharacteristic } : Promise.reject(new Error('No such service.')),
    };
  }

  /**
   * Used when the page disconnects and when a device goes out of reach. Notifications stop too, so
   * the page has to start them again after reconnecting.
   */
  drop(): void {
    this.gatt.connected = this.rx.isNotifying = false;
    this.dispatchEvent(new Event('gattserverdisconnected'));
  }
}

/** The devices as the browser's Bluetooth interface shows them to a page. */
export class FakePeripherals implements Antenna {
  private readonly peripherals = new Map<string, FakePeripheral>();

  constructor(private readonly air: Air) {}

  at(address: string): FakePeripheral {
    // An address keeps its one object, so the page's listeners and the connection state last when
    // the device is chosen again.
    const peripheral = this.peripherals.get(address) ?? new FakePeripheral(address, this.air);
    this.peripherals.set(address, peripheral);
    return peripheral;
  }

  notify(address: string, bytes: number[]): void {
    const { rx } = this.at(address);
    // What arrives before the page has started notifications is lost, not kept for later.
    if (!rx.isNotifying) return;
    // Set before the event, because listeners read the bytes from the characteristic.
    rx.value = new DataView(Uint8Array.from(bytes).buffer);
    rx.dispatchEvent(new Event('characteristicvaluechanged'));
  }

  drop(address: string): void {
    this.at(address).drop();
  }
}

/**
 * A plain Event with the value attached, so that it can be made where the browser's own event
 * class does not exist.
 */
export const availabilityEvent = (value: boolean) => Object.assign(new Event('availabilitychanged'), { value });
