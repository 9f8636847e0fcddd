import { ImportConfig } from '../config/import.config';
import { BinFormatEnum, DataTypeEnum } from '../foundation/enums';

/** Devices deliver their recordings in blocks of this many sectors. */
export const SECTOR_IN_BLOCK = 64;
export const ERASED_BYTE = 0xff;
export const ERASED_SECONDS = 0xffff_ffff;
export const MAX_SAMPLE_RATE = 50;
export const OLD_HEADER_SIZE = 11;

/** Where things lie in a sector. Fields of several bytes are little-endian. */
export const SectorOffset = {
  TIME: 0,
  LAST_RESET: 4,
  RTC_COUNT: 8,
  RATE: 10,
  TEMPERATURE: 11,
  /** A motion logger's range or resolution code. */
  MOTION_CODE: 11,
  TYPE: 12,
  /** A collar's range or resolution code. */
  COLLAR_CODE: 13,
  FIRMWARE: 13,
  /** In the x-shifted form, the high byte of the next sector's first x. */
  NEXT_HIGH_BYTE: 507,
} as const;

export interface SectorType {
  binFormat: BinFormatEnum;
  dataType: DataTypeEnum;
  /** The high byte of each x is stored one sample early. */
  isMagXShift?: boolean;
}

/** By type byte. */
export const sectorTypes: Partial<Record<number, SectorType>> = {
  0: { binFormat: BinFormatEnum.COLLAR, dataType: DataTypeEnum.ACC },
  1: { binFormat: BinFormatEnum.MOTION, dataType: DataTypeEnum.ACC },
  2: { binFormat: BinFormatEnum.MOTION, dataType: DataTypeEnum.MAG },
  3: { binFormat: BinFormatEnum.COLLAR, dataType: DataTypeEnum.MAG, isMagXShift: true },
  5: { binFormat: BinFormatEnum.COLLAR, dataType: DataTypeEnum.MAG },
};

export const isCollarMagType = (type: number): boolean => type === 3 || type === 5;

export function samplesPerSector(isFullResolution?: boolean): number {
  return (ImportConfig.sectorSize - ImportConfig.sectorHeaderSize) / (isFullResolution ? 6 : 3);
}

/** A motion logger's file begins with a text header of one sector's size. */
export function firstSectorPosition(format: BinFormatEnum): number {
  return format === BinFormatEnum.MOTION ? ImportConfig.sectorSize : 0;
}

// These read beyond the end as 0 where a DataView would throw; decoding never fails on damaged input.
export const int8 = (bytes: Uint8Array, at: number): number => (bytes[at] << 24) >> 24;
export const uint16 = (bytes: Uint8Array, at: number): number => bytes[at] | (bytes[at + 1] << 8);
export const int16 = (bytes: Uint8Array, at: number): number => (uint16(bytes, at) << 16) >> 16;
export const uint32 = (bytes: Uint8Array, at: number): number => uint16(bytes, at) + uint16(bytes, at + 2) * 0x1_0000;

export function isAllBytes(bytes: Uint8Array, value: number): boolean {
  return bytes.every((byte) => byte === value);
}
