/*
 * Reads sectors by their index in the open file and hands the bytes to the parse services for
 * samples, times and header records. Long runs go through `readMany` into one reused buffer,
 * smaller reads through `buffer`. Header methods are told the format and data type, while those
 * for samples and times take both from the session, which must therefore fit the file. Repairs of
 * shifted sectors touch the bytes in memory, not the file.
 */
import type { Vector3 } from '#common/records/geometry';
import type { RawSectorDto } from '#common/records/motion/motion-data';
import { BasicCalc } from '../calc/basic.calc';
import { XYZCalc } from '../calc/xyz.calc';
import { ImportConfig } from '../config/import.config';
import { ArrayUtil } from '../foundation/array.util';
import { DataTypeEnum, type BinFormatEnum } from '../foundation/enums';
import { reusedList, type Supply } from '../foundation/reused-lists';
import type { XYZ } from '../foundation/types';
import { ImportService } from './import.service';
import { SampleDecoder } from './sample-decoder';
import { SectorCorrectService } from './sector-correct.service';
import { SectorHeaderParseService } from './sector-header-parse.service';
import { ERASED_BYTE, ERASED_SECONDS, int8, OLD_HEADER_SIZE, SectorOffset, uint32 } from './sector-layout';
import { SectorParseService } from './sector-parse.service';
import type {
  BinDescriptor,
  CompactHeader,
  HeaderRecord,
  ListedSector,
  SectorPoint,
  SectorRecord,
  SectorRun,
  SectorTime,
  SingleSample,
} from './sector-records';

export const FALLBACK_SAMPLE_RATE = 25;
/**
 * `headerBuffer` must end right after these, because the start markers are taken from the last
 * three bytes of what it returns.
 */
const MARKER_BYTES = 3;

/**
 * Without a `header` there is no `data` either, as the samples can't be decoded before the header
 * has set up a session.
 */
export interface RawSector extends RawSectorDto {
  header?: HeaderRecord;
}

/**
 * `multiple` and `nextHeaders` share this buffer, so neither may hand out a view on it.
 */
const runBytes = reusedList<Uint8Array>(Uint8Array);

/** Scans and passes go through whole files; the bytes hold until the next such read. */
function readMany(index: number, amount: number): Uint8Array {
  const { sectorSize } = ImportConfig;
  return ImportService.readInto(runBytes(amount * sectorSize), index * sectorSize);
}

/** Reads and decodes sectors of the file that `ImportService` has open. */
export class SectorImportService {
  /**
   * Sees this sector alone, so the first x of an x-shifted one can't get its high byte from the
   * sector before, as it does in `multiple`.
   */
  static do(index: number): SectorRecord | undefined {
    return SectorParseService.do(SectorImportService.sectorBuffer(index), index);
  }

  /** The sectors that decode, each with the spacing of its samples up to the next one. */
  static multiple(index: number, amount: number, supply: Supply<XYZ> = ArrayUtil.XYZ): SectorRun {
    const { session } = ImportService;
    const { binFormat, dataType, isMagXShift, sampleRate, dataAmountInSector } = session;
    const bytes = readMany(index, amount);
    // Room for full sectors throughout. Samples are packed without holes, so after a skipped
    // sector the next one's samples follow directly and the rest of the lists stays unused.
    const data = supply(amount * dataAmountInSector);
    const decoder = new SampleDecoder(session, bytes, data);
    const dt = 1000 / (sampleRate || FALLBACK_SAMPLE_RATE);
    const sectors: ListedSector[] = [];
    let highByte: number | undefined;
    for (let i = 0; i < amount; i++) {
      const offset = i * ImportConfig.sectorSize;
      const last = sectors.at(-1);
      // Has to come before the time and the samples are read, since both rely on the repaired
      // positions. The first sector has no reference, so its low time byte stays 0 if it was lost.
      SectorCorrectService.shift(bytes, binFormat, dataType, offset, last?.time);
      const time = SectorParseService.time(bytes, offset);
      // The time is tested first so that a sector without one adds no samples to the lists.
      if (typeof time === 'number' && decoder.add(offset, highByte) > 0) {
        // Replaces the nominal spacing by the measured one: 166 samples over 6,640 ms give 40 ms.
        // The divisor can't be 0, as a sector is listed only if it added samples. The last sector
        // keeps the nominal value.
        if (last) last.dt = (time - last.time) / (last.end - last.start);
        const temperature = int8(bytes, offset + SectorOffset.TEMPERATURE);
        sectors.push({ index: index + i, time, temperature, start: last?.end ?? 0, end: decoder.count, dt });
      }
      // Noted even if this sector was skipped, and replaced on each round, so that a high byte
      // reaches only the sector directly after it.
      const nextHighByte = bytes[offset + SectorOffset.NEXT_HIGH_BYTE];
      highByte = isMagXShift && nextHighByte !== ERASED_BYTE ? nextHighByte : undefined;
    }
    return { sectors, data };
  }

  /** Nothing for a sector that is stored one byte early, either: it has lost the low byte of its time. */
  static time(index: number): SectorPoint | undefined {
    const { binFormat, dataType } = ImportService.session;
    const bytes = SectorImportService.buffer(index, ImportConfig.sectorHeaderSize);
    const time = SectorParseService.time(bytes);
    const isUsable = typeof time === 'number' && !SectorCorrectService.isShifted(bytes, binFormat, dataType);
    return isUsable ? { index, time } : undefined;
  }

  static times(index: number, amount: number): SectorTime[] {
    const { binFormat, dataType } = ImportService.session;
    let reference: number | undefined;
    return SectorImportService.sectors(index, amount).map((sector) => {
      // Each view is repaired in file order, with the latest time found so far as reference;
      // erased sectors in between don't reset it.
      SectorCorrectService.shift(sector, binFormat, dataType, 0, reference);
      const time = SectorParseService.time(sector);
      if (typeof time === 'number') reference = time;
      return time;
    });
  }

  /** The first and the last sample of a sector, less those that are erased. */
  static magSample(index: number): Vector3[] {
    return SectorParseService.magSample(...SectorImportService.magSampleBuffer(index));
  }

  static header(index: number, format: BinFormatEnum, dataType: DataTypeEnum): HeaderRecord | undefined {
    return SectorHeaderParseService.do(SectorImportService.repairedHeader(index, format, dataType), index, format);
  }

  static nextHeader(index: number, format: BinFormatEnum, dataType: DataTypeEnum): CompactHeader | undefined {
    return SectorHeaderParseService.next(SectorImportService.repairedHeader(index, format, dataType), index, format);
  }

  /** Follows a session through `amount` sectors. Answers its last sector so far, and whether it ended there. */
  static nextHeaders(
    from: CompactHeader,
    index: number,
    amount: number,
    format: BinFormatEnum,
    deltaT: number,
    allowedGap: number,
  ): { header: CompactHeader; done: boolean } {
    const { sectorSize } = ImportConfig;
    const bytes = readMany(index, amount);
    // The old layout's type 6 comes out as MAG here, which has no effect because `shift` passes
    // over formats other than `COLLAR`.
    const dataType = from._type <= 1 ? DataTypeEnum.ACC : DataTypeEnum.MAG;
    // A copy, so that `from` stays unchanged as the measure for the codes of every sector.
    const header = { ...from };
    for (let i = 0; i < amount; i++) {
      const offset = i * sectorSize;
      SectorCorrectService.shift(bytes, format, dataType, offset, header.time);
      const seconds = uint32(bytes, offset);
      // An erased sector neither ends the session nor extends it: `header.index` stays at the last
      // written one, and the gap is judged at the next written one.
      if (seconds === ERASED_SECONDS) continue;

      const elapsed = seconds * 1000 - header.time;
      const { _rate, _type, _resolution } = SectorHeaderParseService._next(bytes, format, offset);
      const isAlike = _rate === from._rate && _type === from._type && _resolution === from._resolution;
      // With a `deltaT` of 7,000 and an `allowedGap` of 10,000, 17,000 ms since the last written
      // sector still continue the session and 18,000 end it. A time that runs backwards ends it
      // too.
      if (elapsed < 0 || elapsed - deltaT > allowedGap || !isAlike) return { header, done: true };
      header.index = index + i;
      header.time += elapsed;
    }
    return { header, done: false };
  }

  /** The full scale at which the sector's median sample would be 1 g; not a number for an erased sector. */
  static sensorRangeSample(index: number): number {
    const sector = SectorImportService.sectorBuffer(index);
    const lengths: number[] = [];
    for (let at = OLD_HEADER_SIZE; at + 3 <= sector.length; at += 3) {
      // At 1/128 the full scale counts as 1, so a raw length of 32 gives 0.25 and a range of 1 /
      // 0.25 = 4.
      const sample = SectorParseService.xyz1Byte(sector, 1 / 128, at);
      if (sample) lengths.push(XYZCalc.magnitude(sample));
    }
    return 1 / BasicCalc.median(lengths);
  }

  static single(index: number): SingleSample | undefined {
    const size = ImportConfig.sectorHeaderSize + SectorParseService.sampleWindowSize();
    return SectorParseService.single(SectorImportService.buffer(index, size));
  }

  /** The bytes as stored, with the header and all samples, in stored axis order, of a repaired copy. */
  static singleRaw(bin: BinDescriptor, index: number): RawSector {
    ImportService.openBin(bin);
    const buffer = ImportService.closeAfter(() => SectorImportService.sectorBuffer(index));
    // `shift` writes in place, and `buffer` must go back to the caller as stored.
    const repaired = buffer.slice();
    SectorCorrectService.shift(repaired, bin.format, bin.dataType);
    const header = SectorHeaderParseService.do(repaired, index, bin.format);
    if (!header) return { buffer };
    // Must precede `SectorParseService.data`, which takes the sample layout from the session.
    ImportService.setSessionForSector(header, bin, true);
    return { buffer, header, data: SectorParseService.data(repaired, true) };
  }

  /** One read, as a view for each sector. */
  static sectors(index: number, amount: number): Uint8Array[] {
    const { sectorSize } = ImportConfig;
    const bytes = SectorImportService.sectorBuffer(index, amount);
    // The views share memory with the read. Where the file ends early, the later ones are short or
    // empty.
    return Array.from({ length: amount }, (_, i) => bytes.subarray(i * sectorSize, (i + 1) * sectorSize));
  }

  static sectorBuffer(index: number, amount = 1): Uint8Array {
    return SectorImportService.buffer(index, amount * ImportConfig.sectorSize);
  }

  static headerBuffer(index: number): Uint8Array {
    return SectorImportService.buffer(index, ImportConfig.sectorHeaderSize + MARKER_BYTES);
  }

  static magSampleBuffer(index: number): [start: Uint8Array, end: Uint8Array] {
    const size = SectorParseService.sampleWindowSize();
    return [
      SectorImportService.buffer(index, size, ImportConfig.sectorHeaderSize),
      SectorImportService.buffer(index, size, ImportConfig.sectorSize - size),
    ];
  }

  static buffer(index: number, size: number, offset = 0): Uint8Array {
    return ImportService.read(size, index * ImportConfig.sectorSize + offset);
  }

  private static repairedHeader(index: number, format: BinFormatEnum, dataType: DataTypeEnum): Uint8Array {
    const bytes = SectorImportService.headerBuffer(index);
    // No reference time is given, so a repaired header's time is rounded down to a multiple of 256
    // s.
    SectorCorrectService.shift(bytes, format, dataType);
    return bytes;
  }
}
