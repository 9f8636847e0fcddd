/*
 * Detects collar sectors whose bytes lie one position early and moves them back within the buffer.
 * A sector counts as shifted when its header fields are implausible at their own place but
 * plausible one byte earlier. `shift` makes that test itself and changes nothing if it fails, so
 * it can be called on every sector, and again on one already repaired.
 */
import { ImportConfig } from '../config/import.config';
import { BinFormatEnum, DataTypeEnum } from '../foundation/enums';
import { int8, isCollarMagType, MAX_SAMPLE_RATE, samplesPerSector, SectorOffset, uint32 } from './sector-layout';

type TypeTest = (type: number, code: number) => boolean;

const isAccType: TypeTest = (type, code) => type === 0 && code <= 3;
const isMagType: TypeTest = (type, code) => isCollarMagType(type) && code <= 1;

/** A time from 2011 to 2051, a rate and a temperature that the sensor can have, and a fitting type. */
function isPlausible(bytes: Uint8Array, start: number, fitsType: TypeTest): boolean {
  const topTimeByte = bytes[start + SectorOffset.TIME + 3];
  const temperature = int8(bytes, start + SectorOffset.TEMPERATURE);
  return (
    topTimeByte >= 21 &&
    topTimeByte <= 96 &&
    bytes[start + SectorOffset.RATE] < MAX_SAMPLE_RATE &&
    temperature >= -40 &&
    temperature <= 85 &&
    fitsType(bytes[start + SectorOffset.TYPE], bytes[start + SectorOffset.COLLAR_CODE])
  );
}

/** Collars sometimes store a sector one byte early, losing the low byte of its time. This repairs it in memory. */
export class SectorCorrectService {
  static isShifted(bytes: Uint8Array, format: BinFormatEnum | undefined, dataType: DataTypeEnum, offset = 0): boolean {
    if (SectorCorrectService.isNotCollar(format) || !SectorCorrectService.hasHeader(bytes, offset)) return false;
    if (dataType === DataTypeEnum.ACC) return SectorCorrectService.isShiftedAcc(bytes, offset);
    return dataType === DataTypeEnum.MAG && SectorCorrectService.isShiftedMag(bytes, offset);
  }

  /** Repairs in place. The lost byte is guessed from `referenceTime`, the time of the sector before. */
  static shift(
    bytes: Uint8Array,
    format: BinFormatEnum | undefined,
    dataType: DataTypeEnum,
    offset = 0,
    referenceTime = 0,
  ): boolean {
    if (!SectorCorrectService.isShifted(bytes, format, dataType, offset)) return false;
    const end = Math.min(offset + ImportConfig.sectorSize, bytes.length);
    // Stopping at `end - 1` drops the sector's last byte, which keeps the copy out of the sector
    // that follows in the same buffer.
    bytes.copyWithin(offset + 1, offset, end - 1);
    bytes[offset] = 0;
    if (referenceTime > 0) {
      const samples = samplesPerSector(isCollarMagType(bytes[offset + SectorOffset.TYPE]));
      // The rate byte holds Hz less one: 166 samples at a stored 24 last 6.64 s, which counts as
      // 7.
      const duration = Math.max(1, Math.round(samples / (bytes[offset + SectorOffset.RATE] + 1)));
      // Only the low byte is open: with a reference of 1000 s, a duration of 7 s and upper bytes
      // worth 768 s, it becomes 1007 - 768 = 239.
      bytes[offset] = (Math.floor(referenceTime / 1000) + duration - uint32(bytes, offset)) & 0xff;
    }
    return true;
  }

  static isShiftedAcc(bytes: Uint8Array, offset = 0): boolean {
    return SectorCorrectService.checkShift(bytes, offset, isAccType);
  }

  static isShiftedMag(bytes: Uint8Array, offset = 0): boolean {
    return SectorCorrectService.checkShift(bytes, offset, isMagType);
  }

  static checkShift(bytes: Uint8Array, offset: number, fitsType: TypeTest): boolean {
    // With `offset` 0 the second test starts at -1, yet the lowest byte it reads is `start + 3`,
    // so it stays inside the buffer.
    return !isPlausible(bytes, offset, fitsType) && isPlausible(bytes, offset - 1, fitsType);
  }

  static isNotCollar(format?: BinFormatEnum): boolean {
    return format !== undefined && format !== BinFormatEnum.COLLAR;
  }

  static hasHeader(bytes: Uint8Array, offset: number): boolean {
    return bytes.length - offset >= ImportConfig.sectorHeaderSize;
  }
}
