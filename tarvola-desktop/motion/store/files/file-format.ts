/*
 * Finds out which format a motion file has by looking at its text header and then at a few sector
 * headers. A search keeps one offset into the file, which the steps of run move forward: first
 * past empty sectors, then block by block to a valid header, whose type the following sectors must
 * confirm. Where the headers do not settle it, an ACC file may be taken for the old format, while
 * a MAG file is left without one.
 */
import type { MotionBinFormat } from '#common/records/enumerations/motion';
import { LogUtil } from '#desktop/support/log.util';
import {
  ERASED_BYTE,
  isAllBytes,
  MAX_SAMPLE_RATE,
  SectorOffset,
  sectorTypes,
} from '../../library/sectors/sector-layout';
import { MotionFileUtil } from './motion-file.util';
import {
  BYTE_IN_BLOCK,
  BYTE_IN_MOTION_HEADER,
  BYTE_IN_SECTOR,
  BYTE_IN_SECTOR_HEADER,
  EARLIEST_PLAUSIBLE_TIME,
  sectorTime,
} from './sectors';

/**
 * Counted after the header that was found, so up to five sectors in a row are compared.
 */
const SECTORS_TO_CONFIRM = 4;
/** Milliseconds, at one sample a second. */
const LONGEST_SECTOR = 170_000;

/** The kind of the text header that a file begins with, if any. */
export function header(name: string): 'MOTION' | 'QUILLMARK' | undefined {
  // latin1 turns each byte into one character, so binary sectors can be searched like text.
  const text = MotionFileUtil.read(name, 0, BYTE_IN_MOTION_HEADER).toString('latin1');
  if (/ORBETH (RECORDER|KINETIC)/.test(text)) return 'MOTION';
  return text.includes('QUILLMARK') ? 'QUILLMARK' : undefined;
}

function hasPlausibleTime(bytes: Uint8Array): boolean {
  // Times ahead of this computer's clock count as implausible.
  const time = sectorTime(bytes);
  return time >= EARLIEST_PLAUSIBLE_TIME && time <= Date.now();
}

export function isValidSectorHeader(bytes: Uint8Array): boolean {
  if (bytes.length < BYTE_IN_SECTOR_HEADER || !hasPlausibleTime(bytes)) return false;
  const rate = bytes[SectorOffset.RATE];
  const range = bytes[SectorOffset.COLLAR_CODE];
  switch (bytes[SectorOffset.TYPE]) {
    // What the rate and range bytes may hold depends on the type. Types 1 and 2 leave the range
    // unchecked, and for type 4 the time alone decides.
    case 0:
      return range <= 3 && rate < MAX_SAMPLE_RATE;
    case 1:
    case 2:
      return rate >= 1 && rate <= 3;
    case 3:
    case 5:
      // The range byte holds two values: 0x12 passes with 1 and 2, whereas 0x13 fails on its low
      // half and 0x20 on its high one. The top two bits are ignored.
      return ((range >> 4) & 0b11) <= 1 && (range & 0b1111) <= 2 && rate < MAX_SAMPLE_RATE;
    case 4:
      return true;
    default:
      return false;
  }
}

/** Tells a file's format from a few sector headers. */
class FormatSearch {
  private readonly tag: string;
  private offset = 0;

  constructor(private readonly name: string) {
    this.tag = `Parsing format of ${name}:`;
  }

  run(): MotionBinFormat | undefined {
    if (!/^(ACC|MAG)/.test(this.name)) return this.inform('filename should start with ACC or MAG');
    const kind = header(this.name);
    if (kind === 'MOTION') return 'MOTION';
    if (kind) this.log('Found QUILLMARK header');
    if (!this.skipEmptySectors()) return this.inform('no buffer read');
    // Has to come before findValidHeaders, which moves the offset away from the first recorded
    // sectors.
    const isRecording = this.ticksLikeRecording();
    const found = this.findValidHeaders();
    // The samples of a file in the old format need not look like a type and a range in any of its blocks.
    if (!found) return isRecording ? this.fallback() : this.inform('no valid buffer found');

    const [type, range] = [found[SectorOffset.TYPE], found[SectorOffset.COLLAR_CODE]];
    // A type that changes means these bytes were samples, so the header was valid by chance.
    if (!this.isConfirmed(type, range)) return this.fallback();
    const format = sectorTypes[type]?.binFormat;
    // The result of inform is not returned here, so a type without a format still reaches the
    // fallback.
    if (!format) this.inform(`typeByte: ${type}, rangeByte: ${range}`);
    return format ?? this.fallback();
  }

  private skipEmptySectors(): boolean {
    while (this.isEmpty(0)) {
      // When the first and last sector of a stretch of 64 are empty, those between are taken to be
      // empty too. With 100 empty sectors this makes one step of 64 and then 36 single ones.
      this.offset += this.isEmpty(BYTE_IN_BLOCK - BYTE_IN_SECTOR) ? BYTE_IN_BLOCK : BYTE_IN_SECTOR;
    }
    if (this.offset > 0) this.log(`${this.offset / BYTE_IN_SECTOR} FF or 0 sectors`);
    return this.read(0) !== undefined;
  }

  /** Whether the next two sectors have plausible times, one close behind the other, and the same rate. */
  private ticksLikeRecording(): boolean {
    const [first, second] = [this.read(0), this.read(BYTE_IN_SECTOR)];
    if (!first || !second || !hasPlausibleTime(first)) return false;
    const step = sectorTime(second) - sectorTime(first);
    const rate = first[SectorOffset.RATE];
    // Equal or falling times fail, and so does a pause longer than one sector can last.
    return step > 0 && step <= LONGEST_SECTOR && rate < MAX_SAMPLE_RATE && rate === second[SectorOffset.RATE];
  }

  /** The first of two valid headers in a row, looking once in each block. */
  private findValidHeaders(): Uint8Array | undefined {
    const start = this.offset;
    for (let first = this.read(0); first; first = this.read(0)) {
      // The last sector of a file has no successor and is checked against itself, so a single
      // valid header is enough there.
      if (isValidSectorHeader(first) && isValidSectorHeader(this.read(BYTE_IN_SECTOR) ?? first)) {
        if (this.offset > start) this.log(`Skipped ${(this.offset - start) / BYTE_IN_SECTOR}`);
        return first;
      }
      this.offset += BYTE_IN_BLOCK;
    }
    return undefined;
  }

  /** In the old format these two bytes are samples, so they change from sector to sector. */
  private isConfirmed(type: number, range: number): boolean {
    for (let sector = 1; sector <= SECTORS_TO_CONFIRM; sector++) {
      const next = this.read(sector * BYTE_IN_SECTOR);
      // A file that ends early counts as confirmed by the sectors it has.
      if (!next) break;
      const [nextType, nextRange] = [next[SectorOffset.TYPE], next[SectorOffset.COLLAR_CODE]];
      // An erased sector says nothing against the type. A differing range is merely logged as
      // well, and only another type refuses the header.
      if (nextType === ERASED_BYTE) {
        this.log(`typeByte: ${type}, nextTypeByte is ff.`);
      } else if (nextType !== type) {
        this.log(`typeByte: ${type} != nextTypeByte: ${nextType}`);
        return false;
      } else if (nextRange !== range) {
        this.log(`rangeByte: ${range} != nextRangeByte: ${nextRange}`);
      }
    }
    return true;
  }

  private fallback(): MotionBinFormat | undefined {
    const isAcceleration = this.name.startsWith('ACC');
    LogUtil.do(isAcceleration ? 'Assuming old Format' : 'No Format found');
    return isAcceleration ? 'OLD_FORMAT' : undefined;
  }

  private isEmpty(distance: number): boolean {
    const bytes = this.read(distance);
    // False beyond the end of the file, which is what ends the loop in skipEmptySectors.
    return bytes !== undefined && (isAllBytes(bytes, 0) || isAllBytes(bytes, ERASED_BYTE));
  }

  private read(distance: number): Uint8Array | undefined {
    const bytes = MotionFileUtil.read(this.name, this.offset + distance, BYTE_IN_SECTOR_HEADER);
    // Part of a header counts as none, so callers need not check lengths.
    return bytes.length === BYTE_IN_SECTOR_HEADER ? bytes : undefined;
  }

  private log(message: string): void {
    LogUtil.do(`${this.tag} ${message}`);
  }

  /**
   * Returns undefined so that run can report a reason and give up in one statement.
   */
  private inform(message: string): undefined {
    LogUtil.info(`${this.tag} ${message}`);
  }
}

export function readBinFormat(name: string): MotionBinFormat | undefined {
  // Each search needs a new object, since the offset is never set back.
  return new FormatSearch(name).run();
}
