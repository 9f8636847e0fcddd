/*
 * Links Bluetooth calls from the page's side to the simulated devices on the desk. Each connection
 * is a Wire kept under the device's address: writes go into it, and what the device answers leaves
 * through the antenna in pieces. When the desk reports a change in the air, wires to devices out
 * of reach are cut and the page's side is told.
 */
import type { Desk } from '../desk';
import type { SimulatedDevice } from '../simulated-device';
import { Wire } from '../wire';
import type { Air, Antenna } from './fake-peripheral';

/**
 * The most that one notification carries: an answer of 600 bytes goes out as 244, 244 and 112.
 */
const NOTIFICATION_BYTES = 244;
/** Somebody's headphones. */
const FOREIGN_ADDRESS = 'F4:4E:FD:12:34:56';

function addressOf({ context }: SimulatedDevice): string {
  // Two bytes of category and four of device id, highest byte first: a category value of 1 and
  // device 41001 give 00:01:00:00:A0:29.
  const bytes = Buffer.alloc(6);
  bytes.writeUInt16BE(context.category[1]);
  bytes.writeUInt32BE(context.deviceID, 2);
  return bytes
    .toString('hex')
    .toUpperCase()
    .replace(/..(?!$)/g, '$&:');
}

/** The devices' end of the own adapter's connections. */
export class DeskAir implements Air {
  private readonly wires = new Map<string, Wire>();

  /**
   * The antenna comes as a function because it may not exist yet: FakeAdapter needs the air to
   * make the peripherals that serve as its antenna.
   */
  constructor(
    private readonly desk: Desk,
    private readonly antenna: () => Antenna,
  ) {
    desk.events.on('air', () => {
      for (const [address, wire] of this.wires) {
        if (desk.reachableOver('adapter').includes(wire.device)) continue;
        // Takes effect at once although it is not awaited, so the wire is gone before the page
        // hears of the drop. A Map allows deleting during iteration.
        void this.disconnect(address);
        antenna().drop(address);
      }
    });
  }

  get addresses(): string[] {
    // The foreign address is heard but matches no device, so connecting to it fails like
    // connecting to one out of range.
    return this.desk.adapter === 'on' ? [FOREIGN_ADDRESS, ...this.desk.reachableOver('adapter').map(addressOf)] : [];
  }

  async connect(address: string): Promise<void> {
    const device = this.desk.reachableOver('adapter').find((heard) => addressOf(heard) === address);
    if (!device) throw new Error('Bluetooth Device is no longer in range.');
    const wire = new Wire(device);
    wire.events.on('change', () => {
      for (let piece = wire.take(NOTIFICATION_BYTES); piece.length > 0; piece = wire.take(NOTIFICATION_BYTES)) {
        this.antenna().notify(address, [...piece]);
      }
    });
    // Connecting again replaces the older wire, which would otherwise go on sending to the same
    // address.
    this.wires.get(address)?.cut();
    this.wires.set(address, wire);
  }

  async write(address: string, bytes: number[]): Promise<void> {
    const wire = this.wires.get(address);
    if (!wire) throw new Error('GATT Server is disconnected.');
    wire.write(Uint8Array.from(bytes));
  }

  async disconnect(address: string): Promise<void> {
    this.wires.get(address)?.cut();
    this.wires.delete(address);
  }
}
