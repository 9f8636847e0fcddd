import { setImmediate } from 'node:timers/promises';
import type { XyzSeries } from '#common/records/motion/motion-data';
import { NO_TEMPERATURE } from '../../library/requests/data-request';

const ROWS_PER_SLICE = 100_000;
/** A time, three values, a temperature and the line feed, without the separators. */
const MAX_ROW_BYTES = 24 + 3 * 11 + 4 + 1;
const [ZERO, MINUS, POINT, ZULU, LINE_FEED] = Buffer.from('0-.Z\n');

interface Samples {
  time: Float64Array;
  xyz: XyzSeries;
  /** One for each sector. */
  temperature?: Int8Array;
}

/** Writes rows straight into one reused buffer: a text for each number would take most of an export's time. */
export class SampleRows {
  private readonly separator: Buffer;
  private bytes = Buffer.alloc(0);
  private length = 0;
  private second = NaN;
  private secondText = Buffer.alloc(0);

  constructor(separator: string) {
    this.separator = Buffer.from(separator);
  }

  /** The answer is valid until the next call. */
  async format(samples: Samples): Promise<Uint8Array> {
    const count = samples.time.length;
    const size = count * (MAX_ROW_BYTES + 4 * this.separator.length);
    // The pieces of an export differ by a few samples; the margin spares a second buffer.
    if (this.bytes.length < size) this.bytes = Buffer.allocUnsafe(Math.ceil(size * 1.1));
    this.length = 0;
    for (let first = 0; first < count; first += ROWS_PER_SLICE) {
      this.rows(samples, first, Math.min(first + ROWS_PER_SLICE, count));
      await setImmediate();
    }
    return this.bytes.subarray(0, this.length);
  }

  private rows({ time, xyz: [x, y, z], temperature }: Samples, first: number, end: number): void {
    for (let index = first; index < end; index++) {
      this.time(Math.floor(time[index]));
      this.value(x[index]);
      this.value(y[index]);
      this.value(z[index]);
      if (temperature) this.temperature(temperature[Math.floor(index * (temperature.length / time.length))]);
      this.bytes[this.length++] = LINE_FEED;
    }
  }

  private time(time: number): void {
    const second = Math.floor(time / 1000);
    if (second !== this.second) {
      this.second = second;
      this.secondText = Buffer.from(new Date(time).toISOString().slice(0, -'000Z'.length));
    }
    this.copy(this.secondText);
    this.digits(time - second * 1000, 3);
    this.bytes[this.length++] = ZULU;
  }

  /** Four decimals. The product is exact for a 32-bit value, so halves are told correctly. */
  private value(value: number): void {
    const scaled = Math.round(Math.abs(value) * 10_000);
    this.copy(this.separator);
    this.whole(Math.floor(scaled / 10_000), value < 0);
    this.bytes[this.length++] = POINT;
    this.digits(scaled % 10_000, 4);
  }

  private temperature(degrees = NO_TEMPERATURE): void {
    this.copy(this.separator);
    if (degrees !== NO_TEMPERATURE) this.whole(Math.abs(degrees), degrees < 0);
  }

  private whole(magnitude: number, isNegative: boolean): void {
    if (isNegative) this.bytes[this.length++] = MINUS;
    this.digits(magnitude, magnitude < 10 ? 1 : String(magnitude).length);
  }

  private digits(value: number, count: number): void {
    for (let place = count - 1, rest = value | 0; place >= 0; place--, rest = (rest / 10) | 0) {
      this.bytes[this.length + place] = ZERO + (rest % 10);
    }
    this.length += count;
  }

  private copy(text: Uint8Array): void {
    for (let index = 0; index < text.length; index++) this.bytes[this.length++] = text[index];
  }
}
