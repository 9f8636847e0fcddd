import { ImportConfig } from '../config/import.config';
import { BinFormatEnum, DataTypeEnum } from '../foundation/enums';
import {
  ERASED_BYTE,
  int8,
  isAllBytes,
  isCollarMagType,
  MAX_SAMPLE_RATE,
  SectorOffset,
  sectorTypes,
  uint32,
} from './sector-layout';
import { SectorParseService } from './sector-parse.service';
import type { CompactHeader, HeaderCodes, HeaderRecord, StartMarkers } from './sector-records';

/** The old layout has no type byte; this is what its compact header holds in that place. */
const OLD_FORMAT_TYPE = 6;

const motionRanges = [2, 4, 8, 16];
/** Hz for the rate codes 1 to 3. */
const motionRates = { acc: [10, 25, 50], fullMag: [5, 10, 25], oneByteMag: [10, 20, 50] };
/** Whether a code stands for full resolution; other codes state nothing. */
const motionResolutions: Partial<Record<number, boolean>> = { 0x55: true, 0xaa: false, 0xff: false };
const collarResolutions: Partial<Record<number, boolean>> = { 0: true, 16: false };

/** A collar notes the state of its GPS modem (0 to 2) in the low bits of the resolution code. */
function withoutModemState(code: number): number {
  return code < 32 && (code & 0x0f) <= 2 ? code & 0xf0 : code;
}

function collarFields(bytes: Uint8Array, dataType: DataTypeEnum) {
  const code = bytes[SectorOffset.COLLAR_CODE];
  const scale =
    dataType === DataTypeEnum.ACC
      ? { sensorRange: [ImportConfig.defaultSensorRange, 2, 4, 8].at(code) }
      : { isFullResolution: collarResolutions[withoutModemState(code)] };
  return { ...scale, sampleRate: bytes[SectorOffset.RATE] + 1, temperature: int8(bytes, SectorOffset.TEMPERATURE) };
}

function motionFields(bytes: Uint8Array, dataType: DataTypeEnum) {
  const code = bytes[SectorOffset.MOTION_CODE];
  const rate = bytes[SectorOffset.RATE] - 1;
  const firmware = bytes[SectorOffset.FIRMWARE];
  if (dataType === DataTypeEnum.ACC)
    return { sensorRange: motionRanges.at(code), sampleRate: motionRates.acc[rate], firmware };
  const isFullResolution = motionResolutions[code];
  return { isFullResolution, sampleRate: motionRates[isFullResolution ? 'fullMag' : 'oneByteMag'][rate], firmware };
}

function markers(bytes: Uint8Array): StartMarkers {
  const tail = bytes.subarray(-3);
  return { isFFStart: isAllBytes(tail, ERASED_BYTE), is0Start: isAllBytes(tail, 0) };
}

/** Decodes sector headers. Their times are whole seconds, whatever recording the thread has open. */
export class SectorHeaderParseService {
  /** The type byte decides the record's format; `format` only tells the old layout, which has none. */
  static do(bytes: Uint8Array, index: number, format: BinFormatEnum): HeaderRecord | undefined {
    const time = SectorParseService.fileTime(bytes);
    if (typeof time !== 'number') return undefined;
    if (format === BinFormatEnum.OLD_FORMAT) {
      const sampleRate = bytes[SectorOffset.RATE] + 1;
      return {
        time,
        index,
        binFormat: format,
        dataType: DataTypeEnum.ACC,
        sampleRate,
        sensorRange: ImportConfig.defaultSensorRange,
      };
    }

    const type = sectorTypes[bytes[SectorOffset.TYPE]];
    if (!type) return undefined;
    const fields = (type.binFormat === BinFormatEnum.MOTION ? motionFields : collarFields)(bytes, type.dataType);
    if (!(fields.sampleRate <= MAX_SAMPLE_RATE)) return undefined;
    const lastResetTime = uint32(bytes, SectorOffset.LAST_RESET) * 1000;
    return { time, index, lastResetTime, ...type, ...fields, ...markers(bytes) };
  }

  static next(bytes: Uint8Array, index: number, format: BinFormatEnum): CompactHeader | undefined {
    const time = SectorParseService.fileTime(bytes);
    if (typeof time !== 'number') return undefined;
    const codes = SectorHeaderParseService._next(bytes, format);
    if (codes._rate > MAX_SAMPLE_RATE || codes._type > OLD_FORMAT_TYPE) return undefined;
    return { time, index, ...codes, ...markers(bytes) };
  }

  static _next(bytes: Uint8Array, format: BinFormatEnum, offset = 0): HeaderCodes {
    const _rate = bytes[offset + SectorOffset.RATE];
    if (format === BinFormatEnum.OLD_FORMAT) {
      return { _rate: _rate + 1, _type: OLD_FORMAT_TYPE, _resolution: ImportConfig.defaultSensorRange };
    }
    const _type = bytes[offset + SectorOffset.TYPE];
    const code =
      bytes[offset + (format === BinFormatEnum.MOTION ? SectorOffset.MOTION_CODE : SectorOffset.COLLAR_CODE)];
    return { _rate, _type, _resolution: isCollarMagType(_type) ? withoutModemState(code) : code };
  }
}
