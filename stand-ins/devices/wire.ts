import { EventEmitter, once } from 'node:events';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { bodyLength, fromBody, HEADER_BYTES, type Request } from '../driver/protocol';
import type { SimulatedDevice } from './simulated-device';

/** A read that nothing will answer ends after this time, however long its time-out: those of a download are hours. */
const LONGEST_IDLE_WAIT = 100;

/** The bytes on their way to and from a device, for as long as one cable or one Bluetooth connection lasts. */
export class Wire {
  readonly events = new EventEmitter<{ change: [] }>();
  isCut = false;
  private received = Buffer.alloc(0);
  private outgoing: Uint8Array[] = [];
  private isAnswering = false;

  constructor(
    readonly device: SimulatedDevice,
    private readonly isCable = false,
  ) {}

  write(bytes: Uint8Array): void {
    this.received = Buffer.concat([this.received, bytes]);
    if (this.received.length < HEADER_BYTES || this.received.length < HEADER_BYTES + bodyLength(this.received)) return;
    const frame = this.received;
    this.purge();
    void this.answer(frame);
  }

  /** Never more than the rest of one piece, as a short packet ends a transfer. */
  take(limit: number): Uint8Array {
    const piece = this.outgoing.shift() ?? new Uint8Array();
    if (piece.length > limit) this.outgoing.unshift(piece.subarray(limit));
    return piece.subarray(0, limit);
  }

  /** Like `take`, but waits for the bytes. */
  async read(limit: number, timeout: number): Promise<Uint8Array> {
    if (this.outgoing.length === 0 && !this.isCut) {
      const patience = this.isAnswering ? timeout : Math.min(timeout, LONGEST_IDLE_WAIT);
      await once(this.events, 'change', { signal: AbortSignal.timeout(patience) }).catch(() => undefined);
    }
    return this.take(limit);
  }

  send(pieces: Uint8Array[]): void {
    if (!this.isCut) this.outgoing.push(...pieces.filter(({ length }) => length > 0));
    this.events.emit('change');
  }

  purge(): void {
    this.received = Buffer.alloc(0);
    this.outgoing = [];
  }

  cut(): void {
    this.isCut = true;
    this.purge();
    this.events.emit('change');
  }

  private async answer(frame: Buffer): Promise<void> {
    this.isAnswering = true;
    await nextTurn();
    const request = fromBody<Request>(frame.subarray(HEADER_BYTES));
    const pieces = await this.device.answer(request, this.isCable);
    if (request.command === 'streamBlocks' && pieces.length > 0) pieces[0] = Buffer.concat([frame, pieces[0]]);
    this.isAnswering = false;
    this.send(pieces);
  }
}
