/*
 * Turns the bytes of a collar's position and activity files into records that are marked as not
 * synced. Each parser checks the header through the same function, works out where the fixed-size
 * records begin and decodes them one by one. A file without the expected signature gives an empty
 * list rather than an error, as does one of another data type for the activity parsers.
 */
import { decodeEachKpfChannel, decodeKpfRecord, kpfHeader, kpfSignature } from '#common/kpf/kpf-record';
import type { ActivityDto } from '#common/records/events/event';
import type { PositionDto } from '#common/records/events/position';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { ConvertUtil } from '#desktop/support/convert.util';
import { TimeUtil } from '#desktop/support/time.util';

const dataTypes = { longPositions: 2, adf: 7, adf3: 9 };
const recordSizes = { position: 33, longPosition: 85, adf: 6, adf3: 8 };
const adfHeader = { mode: 27, parameter: 28 };
const temperatureOffset = 103;
export const ACTIVITY_MODE_PERIODS = [300, 300, 152, 64];

/** Nothing for a file that is not of this family. */
function open(bytes: Uint8Array, fallbackId = 0) {
  // A view on the same memory; offset and length matter because the bytes may be part of a larger
  // buffer.
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  if (file.length < kpfHeader.size || file.readUInt32LE(kpfHeader.signature) !== kpfSignature) return undefined;
  // A collar id of 0 in the header gives way to the caller's id.
  return { file, idDevice: file.readUInt32LE(kpfHeader.collarId) || fallbackId, dataType: file[kpfHeader.dataType] };
}

/** Where the records begin of which at least `needed` bytes are there. */
function recordOffsets(file: Uint8Array, size: number, needed = size): number[] {
  // A last record cut short still counts if enough of it is there. With size 85 and 33 needed, 120
  // bytes after the header give floor(87 / 85) + 1 = 2 records, the second with 35 bytes.
  const length = Math.floor((file.length - kpfHeader.size - needed) / size) + 1;
  return Array.from({ length }, (_, index) => kpfHeader.size + index * size);
}

function activityAt(idDevice: number, secondsSince2000: number): ActivityDto {
  const acquisitionTime = TimeUtil.toString(TimeUtil._2000() + secondsSince2000 * 1000);
  return { idDevice, acquisitionTime, originCode: 'COLLAR', isSynced: false };
}

export function parseKpf(bytes: Uint8Array, fallbackId?: number): PositionDto[] {
  const opened = open(bytes, fallbackId);
  if (!opened) return [];
  const size = opened.dataType === dataTypes.longPositions ? recordSizes.longPosition : recordSizes.position;
  return recordOffsets(bytes, size, recordSizes.position).map((offset) => {
    const position = decodeKpfRecord(bytes, offset, opened.idDevice, undefined, decodeEachKpfChannel);
    // This can only turn a valid position into an invalid one, never the reverse.
    position.isValid &&= UtilHardware.isValidAcquisitionTime(ConvertUtil.stringToTime(position.acquisitionTime));
    position.isSynced = false;
    return position;
  });
}

export function parseAdf3(bytes: Uint8Array, fallbackId?: number): ActivityDto[] {
  const opened = open(bytes, fallbackId);
  if (opened?.dataType !== dataTypes.adf3) return [];
  const { file, idDevice } = opened;
  return recordOffsets(file, recordSizes.adf3).map((offset) => ({
    ...activityAt(idDevice, file.readUInt32LE(offset)),
    activity1: file[offset + 4],
    activity2: file[offset + 5],
    activity3: file[offset + 6],
    temperature: file.readInt8(offset + 7),
  }));
}

export function parseAdf(bytes: Uint8Array, fallbackId?: number): ActivityDto[] {
  const opened = open(bytes, fallbackId);
  if (opened?.dataType !== dataTypes.adf) return [];
  const { file, idDevice } = opened;
  const interval = resolveActivityInterval(file[adfHeader.mode], file[adfHeader.parameter]);
  // The first three bytes count intervals, high byte first: 12 at 300 seconds is 3600 seconds into
  // 2000. The last byte is the temperature plus 103, so 123 means 20, and 0 leaves the temperature
  // out.
  return recordOffsets(file, recordSizes.adf).map((offset) => ({
    ...activityAt(idDevice, file.readUIntBE(offset, 3) * interval),
    activity1: file[offset + 3],
    activity2: file[offset + 4],
    activity3: 0,
    ...(file[offset + 5] !== 0 && { temperature: file[offset + 5] - temperatureOffset }),
  }));
}

/** Seconds between two records of an ADF file. */
export function resolveActivityInterval(mode: number, parameter: number): number {
  if (mode > 3) return 8 * parameter;
  // A parameter from 1 to 3 can replace or lower the mode: mode 0 with parameter 2 gives 152
  // seconds, mode 3 with parameter 1 gives 300. With any other parameter the mode alone picks the
  // period.
  const candidate = mode === 0 ? parameter : Math.min(mode, parameter);
  return ACTIVITY_MODE_PERIODS[parameter >= 1 && parameter <= 3 ? candidate : mode];
}
