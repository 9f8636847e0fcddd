/*
 * Turns one run into sectors of 512 bytes: a header with times and settings, then readings of
 * three axes as signed counts. Times follow from the sample's number alone, so sectors can be
 * written in any order. The constructor derives layout, scale and header codes from the run; after
 * that only the cache of repeated sectors changes.
 */
import type { MotionBinFormat, MotionDataType } from '#common/records/enumerations/motion';
import type { Run, Signal } from './recording';
import { grazingAcceleration, wanderingField } from './signals';

export const SECTOR_SIZE = 512;
const TIME_2000 = Date.UTC(2000, 0, 1);

/**
 * The code is the position in `choices`, so their order is part of the format: a range of 4 among
 * 2, 4 and 8 gives 1.
 */
function codeOf(value: number, choices: number[], what: string): number {
  if (!choices.includes(value))
    throw new Error(`This format has no ${what} of ${value}; choose from ${choices.join(', ')}.`);
  return choices.indexOf(value);
}

/** Writes the sectors of one run as the firmware does. It shares no code with the decoders that it is to test. */
export class RunEncoder {
  readonly samplesPerSector: number;
  private readonly sampleRate: number;
  private readonly headerSize: number;
  private readonly isWide: boolean;
  private readonly unit: number;
  private readonly signal: Signal;
  /** Bytes 10 to 13 of every header. */
  private readonly codes: number[];
  private readonly repeated: Buffer[] = [];

  constructor(
    private readonly format: MotionBinFormat,
    dataType: MotionDataType,
    private readonly run: Run,
    private readonly start: number,
  ) {
    const isMag = dataType === 'MAG';
    const { sensorRange = 4, isFullResolution = true } = run;
    this.sampleRate = run.sampleRate ?? (isMag ? 10 : 25);
    this.headerSize = format === 'OLD_FORMAT' ? 11 : 14;
    this.isWide = isMag && (isFullResolution || run.isMagXShift === true);
    // After a header of 14 bytes, 498 remain: 166 samples of three bytes, or 83 of six.
    this.samplesPerSector = Math.floor((SECTOR_SIZE - this.headerSize) / (this.isWide ? 6 : 3));
    this.signal = run.signal ?? (isMag ? wanderingField : grazingAcceleration);
    // The value of one count. At a range of 4 it is 4 / 128 = 0.03125 g, so 1 g is stored as 32; a
    // range of 16 is scaled as 24.
    if (isMag) this.unit = isFullResolution ? 0.0015 : 0.3825;
    else this.unit = (sensorRange === 16 ? 24 : sensorRange) / 128;
    // Comes after `sampleRate` is set, which `headerCodes` reads.
    this.codes = this.headerCodes(isMag, sensorRange, isFullResolution);
  }

  /** Milliseconds since 1970 at which a sector of the run begins. */
  sectorTime(sector: number): number {
    return this.sampleTime(sector * this.samplesPerSector);
  }

  write(sector: number, target: Buffer): void {
    const { repeatEvery, shifted } = this.run;
    if (repeatEvery) {
      const model = sector % repeatEvery;
      // The cached model has an empty header, and copying it overwrites the whole sector, so the
      // header must follow. With `repeatEvery` 10, sector 23 gets the samples of sector 3 under
      // its own time.
      target.set((this.repeated[model] ??= this.writeSamples(model, Buffer.alloc(SECTOR_SIZE))));
    } else {
      this.writeSamples(sector, target);
    }
    this.writeHeader(sector, target);
    // Must come last, as it moves the finished sector: the first byte is lost and the last one
    // stands twice.
    if (shifted?.includes(sector)) target.copyWithin(0, 1);
  }

  private headerCodes(isMag: boolean, sensorRange: number, isFullResolution: boolean): number[] {
    const { format, sampleRate, run } = this;
    if (format === 'OLD_FORMAT') return [sampleRate - 1];
    if (format === 'COLLAR') {
      if (isMag) return [sampleRate - 1, 0, run.isMagXShift ? 3 : 5, isFullResolution ? 0 : 16];
      // Codes for the range start at 1, which leaves 0 for an unstated one.
      return [sampleRate - 1, 0, 0, run.isRangeUnstated ? 0 : codeOf(sensorRange, [2, 4, 8], 'range') + 1];
    }
    const firmware = 7;
    const rateCode = (rates: number[]) => codeOf(sampleRate, rates, 'rate') + 1;
    if (!isMag) return [rateCode([10, 25, 50]), codeOf(sensorRange, [2, 4, 8, 16], 'range'), 1, firmware];
    return isFullResolution ? [rateCode([5, 10, 25]), 0x55, 2, firmware] : [rateCode([10, 20, 50]), 0xaa, 2, firmware];
  }

  private writeHeader(sector: number, target: Buffer): void {
    const time = this.sectorTime(sector) - TIME_2000;
    const fraction = (time % 1000) / 1000;
    target.writeUInt32LE(Math.floor(time / 1000), 0);
    target.writeUInt32LE(Math.floor((this.start - TIME_2000) / 1000), 4);
    // The part of a second, which MOTION counts downwards: 0.64 s is stored as 1023 - 655 = 368,
    // elsewhere as 20971.
    target.writeUInt16LE(
      this.format === 'MOTION' ? 1023 - Math.floor(fraction * 1024) : Math.floor(fraction * 32_768),
      8,
    );
    target.set(this.codes, 10);
    // Replaces the 0 that `codes` holds at byte 11, so it must follow them. The byte is signed,
    // for frost.
    if (this.format === 'COLLAR') target.writeInt8(this.run.temperature?.(sector) ?? 20, 11);
  }

  private writeSamples(sector: number, target: Buffer): Buffer {
    const first = sector * this.samplesPerSector;
    const width = this.isWide ? 2 : 1;
    for (let k = 0; k < this.samplesPerSector; k++) {
      const at = this.headerSize + k * 3 * width;
      // Low byte first. With `isMagXShift` the high byte of the first axis is then replaced by
      // that of the next sample, which for the last sample belongs to the following sector.
      this.counts(first + k).forEach((count, axis) => target.writeIntLE(count, at + axis * width, width));
      if (this.run.isMagXShift) target[at + 1] = this.counts(first + k + 1)[0] >> 8;
    }
    return target;
  }

  /**
   * Readings beyond the scale stick at its ends instead of wrapping round: at a range of 4, 5 g
   * would be 160 counts and becomes 127.
   */
  private counts(sample: number): number[] {
    const limit = this.isWide ? 32_767 : 127;
    const values = this.signal(this.sampleTime(sample), sample);
    return values.map((value) => Math.max(-limit - 1, Math.min(limit, Math.round(value / this.unit))));
  }

  private sampleTime(sample: number): number {
    return this.start + (sample * 1000) / this.sampleRate;
  }
}
