/*
 * Imitates the FTDI library on top of the desk's cables. The library lists the plugged sticks and
 * opens one as a `FakeFtdiDevice`, which passes bytes to and from the cable's wire. `handles` ties
 * a cable to its latest handle; the cable can be opened again once that handle is closed. Callers
 * must set the baud rate before writing, as the initial one reaches no device.
 */
import {
  type FtdiDevice,
  type FtdiIdentifier,
  type FtdiInfo,
  type FtdiLibrary,
  PURGE_RX,
} from '#desktop/hardwareInterop/transports/ftdi/ftdi-library';
import type { Cable, Desk } from '../desk';
import { linkOf } from '../roster';

export class FakeFtdiDevice implements FtdiDevice {
  baudRate = 9600;
  isClosed = false;
  private readTimeout = 0;

  constructor(private readonly cable: Cable) {}

  get is_connected(): boolean {
    return !this.isClosed && !this.cable.wire.isCut;
  }

  async close(): Promise<void> {
    this.isClosed = true;
  }

  async read(amount: number): Promise<Uint8Array> {
    let bytes = Buffer.alloc(0);
    // Collects pieces until the amount is reached or an empty one comes, so the result can be
    // shorter than asked. The timeout applies to each piece, not to the whole read.
    while (bytes.length < amount) {
      const piece = await this.cable.wire.read(amount - bytes.length, this.readTimeout);
      // Checked after the wait, since the cable may be cut or the handle closed meanwhile.
      this.check();
      if (piece.length === 0) break;
      bytes = Buffer.concat([bytes, piece]);
    }
    return bytes;
  }

  /** At another speed than its own a stick hears only noise. */
  async write(data: Uint8Array): Promise<number> {
    this.check();
    const { wire } = this.cable;
    if (this.baudRate === (linkOf(wire.device.plan) === 'stick' ? 750_000 : 115_200)) wire.write(data);
    // Reports the full length even when the speed is wrong, so the caller notices by the missing
    // answer.
    return data.length;
  }

  purge(mask: number): void {
    this.check();
    if (mask & PURGE_RX) this.cable.wire.purge();
  }

  setBaudRate(rate: number): void {
    this.check();
    this.baudRate = rate;
  }

  setTimeouts(read: number): void {
    this.check();
    this.readTimeout = read;
  }

  private check(): void {
    // A closed handle takes precedence over a cut cable when both apply.
    if (!this.is_connected) throw new Error(this.isClosed ? 'FT_INVALID_HANDLE' : 'FT_IO_ERROR');
  }
}

const infoOf = ({ serialNumber, vendorId, productId, address, wire }: Cable): FtdiInfo => ({
  serial_number: serialNumber,
  usb_vid: vendorId,
  usb_pid: productId,
  usb_loc_id: address,
  description: wire.device.plan.type,
});

/** Takes the place of the FTDI library: as on Windows at first, and as on macOS once it has been told of a model. */
export class FakeFtdiLibrary implements FtdiLibrary {
  /**
   * Keyed by cable, and each plugging makes a new one, so a handle from before does not block the
   * replugged device.
   */
  readonly handles = new WeakMap<Cable, FakeFtdiDevice>();
  model?: [vendorId: number, productId: number];

  constructor(private readonly desk: Desk) {}

  async setVIDPID(vendorId: number, productId: number): Promise<void> {
    this.model = [vendorId, productId];
  }

  async getDeviceInfoList(): Promise<FtdiInfo[]> {
    const { model } = this;
    // Once a model is set, open sticks keep their details but other models disappear. Before that
    // all are listed, the open ones with blank serial number and ids.
    if (model)
      return this.sticks.map(infoOf).filter(({ usb_vid, usb_pid }) => usb_vid === model[0] && usb_pid === model[1]);
    const nameless = { serial_number: '', usb_vid: 0, usb_pid: 0, is_open: true };
    return this.sticks.map((cable) => (this.isOpen(cable) ? nameless : infoOf(cable)));
  }

  async openDevice(identifier: FtdiIdentifier): Promise<FakeFtdiDevice> {
    // A plain string means a serial number. Of an object, the first field alone decides.
    const [[field, value]] = Object.entries(
      typeof identifier === 'string' ? { serial_number: identifier } : identifier,
    );
    const cable = this.sticks.find((stick) => Reflect.get(infoOf(stick), field) === value);
    if (!cable) throw new Error('FT_DEVICE_NOT_FOUND');
    if (this.isOpen(cable)) throw new Error('FT_DEVICE_NOT_OPENED');
    const handle = new FakeFtdiDevice(cable);
    this.handles.set(cable, handle);
    return handle;
  }

  /**
   * Leaves out cables whose device has no link according to `linkOf`.
   */
  private get sticks(): Cable[] {
    return [...this.desk.cables.values()].filter(({ wire }) => linkOf(wire.device.plan));
  }

  private isOpen(cable: Cable): boolean {
    return this.handles.get(cable)?.is_connected ?? false;
  }
}
