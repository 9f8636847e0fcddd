import { FileUtil } from '#desktop/support/file.util';
import { NO_TEMPERATURE } from '../../library/requests/data-request';
import { ERASED_BYTE, SectorOffset } from '../../library/sectors/sector-layout';
import { blockPadding, BYTE_IN_SECTOR, BYTE_IN_SECTOR_HEADER } from '../files/sectors';
import { isSecondLate, wasSecondLate } from './csv-time';

const MEASUREMENTS_PER_SECTOR = 166;
const WRITE_BUFFER_SECTORS = 1024;
const YEAR_2000_MS = Date.UTC(2000, 0);
const RTC_TICKS_PER_MILLISECOND = 32.768;
const ACCELERATION_TYPE = 0;

const toInt8 = (value: number) => Math.max(-128, Math.min(127, Math.round(value)));

/** Packs acceleration samples into a file of collar sectors. A break in the times begins a new sector. */
export class SectorWriter {
  private readonly sector = Buffer.alloc(BYTE_IN_SECTOR, ERASED_BYTE);
  private readonly buffer = Buffer.alloc(WRITE_BUFFER_SECTORS * BYTE_IN_SECTOR);
  private readonly maxStep: number;
  private buffered = 0;
  private written = 0;
  private samples = 0;
  private startTime = 0;
  private previousTime = 0;
  private temperature = NO_TEMPERATURE;

  constructor(
    readonly path: string,
    private readonly sampleRate: number,
    private readonly rangeByte: number,
  ) {
    this.maxStep = Math.max(2000, Math.ceil(4000 / sampleRate));
    FileUtil._write(path, '');
  }

  /** `counts` are x, y and z. Only the temperature of a sector's first sample is kept; NaN stands for none. */
  add(statedTime: number, counts: number[], temperature: number): void {
    const time = this.samples > 0 ? this.follow(statedTime) : statedTime;
    if (this.samples === 0) {
      this.startTime = time;
      this.temperature = Number.isNaN(temperature) ? NO_TEMPERATURE : toInt8(temperature);
    }
    this.previousTime = time;
    const offset = BYTE_IN_SECTOR_HEADER + 3 * this.samples++;
    counts.forEach((count, axis) => (this.sector[offset + axis] = toInt8(count)));
    if (this.samples === MEASUREMENTS_PER_SECTOR) this.closeSector();
  }

  /** Fills the last block up, and answers the number of recorded sectors. */
  finish(): number {
    this.closeSector();
    this.flush();
    if (this.written > 0) FileUtil._append(this.path, blockPadding(this.written));
    return this.written / BYTE_IN_SECTOR;
  }

  /** Answers the sample's true time, and closes the sector when that does not continue it. */
  private follow(statedTime: number): number {
    const time = isSecondLate(statedTime, this.previousTime) ? statedTime - 1000 : statedTime;
    if (this.samples === 1 && wasSecondLate(this.previousTime, time)) {
      this.startTime -= 1000;
      this.previousTime -= 1000;
    }
    if (time < this.previousTime || time - this.previousTime > this.maxStep) this.closeSector();
    return time;
  }

  /** A sector whose samples all look like free slots is dropped. */
  private closeSector(): void {
    const { sector } = this;
    if (sector.subarray(BYTE_IN_SECTOR_HEADER).some((byte) => byte !== ERASED_BYTE)) {
      const sinceEpoch = Math.max(0, this.startTime - YEAR_2000_MS);
      sector.writeUInt32LE(Math.floor(sinceEpoch / 1000), SectorOffset.TIME);
      sector.writeUInt32LE(Math.floor(sinceEpoch / 1000), SectorOffset.LAST_RESET);
      sector.writeUInt16LE(Math.round((sinceEpoch % 1000) * RTC_TICKS_PER_MILLISECOND), SectorOffset.RTC_COUNT);
      sector[SectorOffset.RATE] = this.sampleRate - 1;
      sector[SectorOffset.TEMPERATURE] = this.temperature;
      sector[SectorOffset.TYPE] = ACCELERATION_TYPE;
      sector[SectorOffset.COLLAR_CODE] = this.rangeByte;
      this.buffered += sector.copy(this.buffer, this.buffered);
      if (this.buffered === this.buffer.length) this.flush();
    }
    sector.fill(ERASED_BYTE);
    this.samples = 0;
  }

  private flush(): void {
    FileUtil._append(this.path, this.buffer.subarray(0, this.buffered));
    this.written += this.buffered;
    this.buffered = 0;
  }
}
