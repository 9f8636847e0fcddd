import type { Imports } from '#desktop/hardwareInterop/contract/driver-module';
import type { HardwareDevice } from '#desktop/hardwareInterop/contract/records';
import { Lock } from '#desktop/support/waiting';
import { DriverFailure } from './failure';
import { bodyLength, type Commands, fromBody, HEADER_BYTES, type Reply, type Request, toFrame } from './protocol';

const ANSWER_TIMEOUT = 10_000;
/** The most that a Bluetooth characteristic takes at once. */
const WRITE_BYTES = 512;

/** Has a device run one command. */
export type Ask = <Name extends keyof Commands>(
  command: Name,
  ...args: Parameters<Commands[Name]>
) => Promise<ReturnType<Commands[Name]>>;

/** One physical device, open while anybody uses it. Its users take turns, one request and its reply each. */
export class Port {
  /** The shell moves the bytes itself for the time of a block download. */
  isLent = false;
  private users = 0;
  private readonly lock = new Lock();

  constructor(
    private readonly shell: Imports,
    readonly hardware: HardwareDevice,
  ) {}

  open(): Promise<void> {
    return this.lock.run(async () => {
      if (this.users === 0 && !(await this.shell.OpenDevice(this.record))) throw new DriverFailure('busy');
      this.users++;
    });
  }

  close(): Promise<void> {
    return this.lock.run(() => {
      if (--this.users === 0) this.shell.CloseDevice(this.record);
    });
  }

  async use<Value>(work: () => Promise<Value>): Promise<Value> {
    await this.open();
    try {
      return await work();
    } finally {
      await this.close();
    }
  }

  /** For the device itself, or for one behind this stick. */
  asker(to?: number): Ask {
    return (command, ...args) => this.lock.run(() => this.exchange({ command, args, to }));
  }

  private get record(): string {
    return JSON.stringify(this.hardware);
  }

  private async exchange<Value>(request: Request): Promise<Value> {
    if (this.isLent) throw new DriverFailure('busy');
    const { value, refusal } = await this.transmit<Value>(request).catch((error: unknown) => {
      // What is left of the answer would be taken for the beginning of the next one.
      if (this.hardware.commType === 'nBLE') this.shell.DisconnectBleDevice(this.hardware.productID);
      if (error instanceof DriverFailure) throw error;
      throw new DriverFailure(this.hardware.commType === 'FTDI' ? 'stickGone' : 'lost');
    });
    if (refusal) throw new DriverFailure(refusal);
    return value;
  }

  private async transmit<Value>(request: Request): Promise<Reply<Value>> {
    const frame = toFrame(request);
    for (let offset = 0; offset < frame.length; offset += WRITE_BYTES) {
      const piece = frame.subarray(offset, offset + WRITE_BYTES);
      const sent = await this.shell.SendData(this.record, piece.toString('base64'));
      if (sent !== piece.length) throw new DriverFailure('lost');
    }
    return fromBody(await this.receive(bodyLength(await this.receive(HEADER_BYTES))));
  }

  private async receive(count: number): Promise<Buffer> {
    let bytes = Buffer.alloc(0);
    while (bytes.length < count) {
      const piece = await this.shell.ReceiveData(this.record, count - bytes.length, ANSWER_TIMEOUT);
      if (!piece) throw new DriverFailure('lost');
      bytes = Buffer.concat([bytes, Buffer.from(piece, 'base64')]);
    }
    return bytes;
  }
}
