/*
 * Decodes the bytes of a sector into its time, temperature and samples. Time is built in two
 * stages: `fileTime` takes the whole seconds from the bytes alone, then `time` adds the clock
 * count and the configured corrections. Whole sectors go through `SampleDecoder`, whereas single
 * samples go through `sample`, which picks the byte layout. Apart from `fileTime` and the `xyz`
 * methods, everything depends on the session in `ImportService`, which must belong to the bytes
 * passed in.
 */
import type { Vector3 } from '#common/records/geometry';
import { ImportConfig } from '../config/import.config';
import { ArrayUtil } from '../foundation/array.util';
import type { XYZ } from '../foundation/types';
import type { ImportSession } from './import-session';
import { ImportService } from './import.service';
import { isErased, joinBytes, SampleDecoder } from './sample-decoder';
import { ERASED_SECONDS, int16, int8, SectorOffset, uint16, uint32 } from './sector-layout';
import { ERASED, type SectorRecord, type SectorTime, type SingleSample } from './sector-records';

function scaled(x: number, y: number, z: number, factor: number): Vector3 | undefined {
  return isErased(x, y, z) ? undefined : [x * factor, y * factor, z * factor];
}

function corrected(time: number, { startTime, isMag }: ImportSession): number {
  const { timeDrift, onlyMagTimedrift, accToMagTimeDifference, gpsTimeDifference } = ImportConfig;
  const followsGps = isMag || !onlyMagTimedrift;
  // Drift grows with the distance from the session's start: a `timeDrift` of 0.00002 adds 1,728 ms
  // after a day. It is applied before the fixed differences so that they aren't scaled as well.
  if (timeDrift && followsGps) time += (time - startTime) * timeDrift;
  if (accToMagTimeDifference && isMag) time += accToMagTimeDifference;
  if (gpsTimeDifference && followsGps) time += gpsTimeDifference;
  return time;
}

/** Decodes sectors of the recording that `ImportService` has open. */
export class SectorParseService {
  /** Whole seconds without corrections, which needs no knowledge of the recording. */
  static fileTime(bytes: Uint8Array, offset = 0): SectorTime {
    const seconds = uint32(bytes, offset + SectorOffset.TIME);
    if (seconds === ERASED_SECONDS) return ERASED;
    const time = seconds * 1000;
    // The test for more than 0 turns away a sector filled with zeros whatever minimum is
    // configured.
    return time > 0 && time >= ImportConfig.minValidSectorTimeSince2000 ? time : undefined;
  }

  static time(bytes: Uint8Array, offset = 0): SectorTime {
    const time = SectorParseService.fileTime(bytes, offset);
    if (typeof time !== 'number') return time;
    const { session } = ImportService;
    // Half a second is a count of 16,384 on a collar (16,384 / 32.768 = 500 ms) and 511 on a
    // motion logger ((1023 - 511) / 1.024 = 500 ms).
    const count = uint16(bytes, offset + SectorOffset.RTC_COUNT);
    // A collar's clock counts up at 32,768 Hz, a motion logger's down at 1,024 Hz.
    return corrected(time + (session.isCollar ? count / 32.768 : (1023 - count) / 1.024), session);
  }

  static data(sector: Uint8Array, includeInvalid = false): XYZ | undefined {
    const { session } = ImportService;
    const lists = ArrayUtil.XYZ(session.dataAmountInSector);
    const count = new SampleDecoder(session, sector, lists, includeInvalid).add(0);
    // The lists are sized for a full sector; the view cuts them to the samples really decoded.
    return count > 0 ? ArrayUtil.viewXYZ(lists, 0, count) : undefined;
  }

  static do(sector: Uint8Array, index: number): SectorRecord | undefined {
    const time = SectorParseService.time(sector);
    if (typeof time !== 'number') return undefined;
    const data = SectorParseService.data(sector);
    return data && { data, time, temperature: int8(sector, SectorOffset.TEMPERATURE), index };
  }

  /** How many bytes hold one complete sample. */
  static sampleWindowSize(): number {
    const { isMagXShift, isFullResolution } = ImportService.session;
    // Two slots of 6 bytes, because the high byte of a sample's x lies in the slot before its own.
    if (isMagXShift) return 12;
    return isFullResolution ? 6 : 3;
  }

  /** The first complete sample after the header. */
  static single(bytes: Uint8Array): SingleSample | undefined {
    const time = SectorParseService.time(bytes);
    const sample = SectorParseService.sample(bytes, ImportConfig.sectorHeaderSize);
    if (typeof time !== 'number' || !sample) return undefined;
    const [x, y, z] = sample;
    const temperature = int8(bytes, SectorOffset.TEMPERATURE);
    // `sample` returns the axes as stored, so a flipped recording has x and y exchanged here.
    return ImportService.session.isFlip ? [time, y, x, z, temperature] : [time, x, y, z, temperature];
  }

  /**
   * Gives two samples, one or none, as an erased window drops out; a lone result doesn't tell
   * which end it came from.
   */
  static magSample(startWindow: Uint8Array, endWindow: Uint8Array): Vector3[] {
    return [startWindow, endWindow]
      .map((window) => SectorParseService.sample(window, 0))
      .filter((sample) => sample !== undefined);
  }

  static xyz1Byte(bytes: Uint8Array, factor: number, at = 0): Vector3 | undefined {
    return scaled(int8(bytes, at), int8(bytes, at + 1), int8(bytes, at + 2), factor);
  }

  static xyz2Byte(bytes: Uint8Array, factor: number, at = 0): Vector3 | undefined {
    return scaled(int16(bytes, at), int16(bytes, at + 2), int16(bytes, at + 4), factor);
  }

  /** Decodes the second of two slots. */
  static xyz2ByteXShifted(bytes: Uint8Array, factor: number, at = 0): Vector3 | undefined {
    // The high byte comes from the first slot and the low byte from the second: 0x01 and 0x2C make
    // 300. y and z lie whole in the second slot.
    return scaled(joinBytes(bytes[at + 1], bytes[at + 6]), int16(bytes, at + 8), int16(bytes, at + 10), factor);
  }

  private static sample(bytes: Uint8Array, at: number): Vector3 | undefined {
    const { isMagXShift, isFullResolution, dataFactor } = ImportService.session;
    if (isMagXShift) return SectorParseService.xyz2ByteXShifted(bytes, dataFactor, at);
    return (isFullResolution ? SectorParseService.xyz2Byte : SectorParseService.xyz1Byte)(bytes, dataFactor, at);
  }
}
