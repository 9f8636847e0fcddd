/*
 * Decodes one binary position record into a `PositionDto`. `decodeKpfRecord` reads the time, the
 * fix byte and the coordinates, takes the mortality code from one of two places, converts the
 * coordinates and judges whether the position is valid. Values marked as unset are left out of the
 * result. The satellite bytes go last, to a decoder that the caller can replace and that writes
 * into the same record. Nothing is kept between calls, but validity depends on the current time.
 */
import type { FixType, MortalityStatus } from '../records/enumerations/event';
import { type PositionDto, SATELLITE_CHANNELS } from '../records/events/position';
import { ecefToWgs84, type GeodeticPosition } from './ecef-to-wgs84';

/** The file header, which the activity files share. Its numbers are little-endian. */
export const kpfHeader = { size: 78, collarId: 0, signature: 4, dataType: 24 };
/**
 * Four equal bytes, so the value reads the same in either byte order.
 */
export const kpfSignature = 0x5a5a5a5a;

/** Where the fields of a record lie. Numbers of several bytes are big-endian. */
const layout = {
  time: 0,
  x: 4,
  y: 8,
  z: 12,
  fix: 16,
  dop: 17,
  channels: 18,
  error: 29,
  main: 30,
  backup: 31,
  temperature: 32,
};
/**
 * The channel bytes fill offsets 18 to 28, right up to the error field at 29.
 */
const channelCount = 11;
/**
 * Marks a missing DOP or position error, and a lack of satellites when all channel bytes hold it.
 * The temperature uses 0 instead.
 */
const unset = 255;
/**
 * Device times count seconds from the start of 2000 in UTC.
 */
const deviceEpochMilliseconds = Date.UTC(2000, 0, 1);
/**
 * Five minutes, for device clocks that run ahead of this computer's.
 */
const clockToleranceMilliseconds = 300_000;

/** By mortality code. */
export const kpfMortalityStatuses: readonly MortalityStatus[] = [
  'NOT_AVAILABLE',
  'NOTHING_DETECTED',
  'LOW_ACTIVITY_NO_RADIUS',
  'LOW_ACTIVITY_INSIDE_RADIUS',
  'LOW_ACTIVITY_OUTSIDE_RADIUS',
  'MORTALITY_NO_RADIUS',
  'MORTALITY_INSIDE_RADIUS',
  'MORTALITY_OUTSIDE_RADIUS',
];

/**
 * Indexed by fix code, 0 to 3, so the order matters.
 */
const lesserFixTypes: readonly FixType[] = ['NO_FIX', 'ONE_GPS_SAT', 'TWO_GPS_SAT', 'TWO_D_FIX'];
/**
 * A 2D fix is the least that can count as a valid position.
 */
const usableFixTypes: readonly FixType[] = ['TWO_D_FIX', 'THREE_D_FIX_NOT_VALIDATED', 'THREE_D_FIX_VALIDATED'];

/**
 * The index of a pair is the index of the channel byte in the record. `as const` keeps each pair a
 * tuple of literal field names, which lets the decoder assign to them with types checked.
 */
const channelFields = SATELLITE_CHANNELS.slice(0, channelCount).map(
  (channel) => [`ch${channel}SatId`, `ch${channel}SatCnr`] as const,
);

/**
 * The validated flag matters only for codes 4 and 5, both of them 3D fixes. Codes 6 and 7 lie
 * beyond the list and fall back to `NO_FIX`.
 */
export function kpfFixType(code: number, validated: boolean): FixType {
  if (code === 4 || code === 5) return validated ? 'THREE_D_FIX_VALIDATED' : 'THREE_D_FIX_NOT_VALIDATED';
  return lesserFixTypes[code] ?? 'NO_FIX';
}

/**
 * Compares the time with the present, so a record dated too far ahead is invalid now but can turn
 * out valid when it is decoded again later.
 */
export function isValidKpfPosition(fixType: FixType, time: number, position: GeodeticPosition | undefined): boolean {
  if (!position || !usableFixTypes.includes(fixType)) return false;
  // The lower bound is exclusive, so a record whose time is zero is never valid.
  const isTimely = time > deviceEpochMilliseconds && time <= Date.now() + clockToleranceMilliseconds;
  const { latitude, longitude, altitude } = position;
  // Latitude and longitude may not both be 0, though either alone may. The altitude has to lie
  // between -1,000 and 10,000 m, which also rules out heights that `ecefToWgs84` cut off at its
  // limit of 20,000.
  return isTimely && (latitude !== 0 || longitude !== 0) && altitude >= -1000 && altitude <= 10_000;
}

/** Writes the satellites and their count into the record. */
export function decodeEachKpfChannel(channels: Uint8Array, record: PositionDto): void {
  let count = 0;
  channels.forEach((byte, index) => {
    // The upper five bits are the satellite's number. Zero means an empty channel, whose two
    // fields stay unset.
    if (byte >> 3 === 0) return;
    // A satellite in a byte beyond the end of `channelFields` would make this destructuring throw,
    // so callers pass at most eleven bytes.
    const [idField, noiseField] = channelFields[index];
    record[idField] = byte >> 3;
    // The lower three bits become 29 to 50 in steps of 3. Byte 109 is 01101 101 in binary:
    // satellite 13 with 5 * 3 + 29 = 44.
    record[noiseField] = (byte & 7) * 3 + 29;
    count++;
  });
  // Set even when no channel was in use, so the count is then 0 and not missing.
  record.satCount = count;
}

/** Only eleven bytes of 255 together mean "no satellites". */
export function decodeKpfSatChannels(channels: Uint8Array, record: PositionDto): void {
  // A single 255 is a normal channel, satellite 31 with 7 * 3 + 29 = 50, so the bytes have to be
  // tested together.
  if (channels.every((byte) => byte === unset)) record.satCount = 0;
  else decodeEachKpfChannel(channels, record);
}

/**
 * `offset` counts from the start of `bytes`, and 33 bytes have to follow it, as the last field
 * lies at 32. `decodeEachKpfChannel` also fits as `decodeChannels`, for data in which eleven bytes
 * of 255 are real satellites.
 */
export function decodeKpfRecord(
  bytes: Uint8Array,
  offset: number,
  idDevice: number,
  scts?: string,
  decodeChannels = decodeKpfSatChannels,
): PositionDto {
  // `bytes` may itself be a section of a larger buffer, so its own offset has to be added. From
  // here on the layout offsets count from the start of the record.
  const view = new DataView(bytes.buffer, bytes.byteOffset + offset);
  // `DataView` reads big-endian unless told otherwise, as the record needs.
  const timeWord = view.getUint32(layout.time);
  // The top bit is a flag and not part of the time. 0x80000E10 leaves 3,600 seconds, which is
  // 01:00 on 1 January 2000.
  const time = deviceEpochMilliseconds + (timeWord & 0x7fffffff) * 1000;
  // Bits 0 to 2 hold the fix code, bit 4 the validated flag and bits 5 to 7 a mortality code. 0x34
  // gives code 4, validated, and mortality code 1, `NOTHING_DETECTED`.
  const fixByte = view.getUint8(layout.fix);
  const fixCode = fixByte & 7;
  const fixType = kpfFixType(fixCode, (fixByte & 0x10) !== 0);

  // Signed, as coordinates are negative on the far side of each axis.
  let axes = [layout.x, layout.y, layout.z].map((field) => view.getInt32(field));
  let mortalityCode = fixByte >> 5;
  // With the top bit of the time set, the lowest bit of each coordinate carries one bit of the mortality code.
  if (timeWord >>> 31) {
    // This replaces the code from the fix byte: x gives bit 0, y bit 1 and z bit 2. Lowest bits of
    // 1, 0 and 1 make 5, `MORTALITY_NO_RADIUS`.
    mortalityCode = axes.reduce((code, axis, bit) => code | ((axis & 1) << bit), 0);
    // Clears the borrowed bits, so it has to come after the code is read. It moves a coordinate by
    // at most 1 m: 5 becomes 4 and -5 becomes -6.
    axes = axes.map((axis) => axis & ~1);
  }
  // Without a fix the stored coordinates are dropped, but only after they may have supplied the
  // mortality code. Zeros make `ecefToWgs84` answer `undefined`.
  const [ecefX, ecefY, ecefZ] = fixCode === 0 ? [0, 0, 0] : axes;
  const position = ecefToWgs84(ecefX, ecefY, ecefZ);

  // Spreading an undefined `position` adds nothing, so the record then has no latitude, longitude
  // or altitude. An invalid position that could be converted keeps them and is marked by `isValid`
  // alone. Voltages are stored in steps of 0.02 V, so 180 becomes 3.6.
  const record: PositionDto = {
    idDevice,
    acquisitionTime: new Date(time).toISOString(),
    ...(scts && { scts }),
    originCode: 'COLLAR',
    ecefX,
    ecefY,
    ecefZ,
    fixType,
    mortalityStatus: kpfMortalityStatuses[mortalityCode],
    mainVoltage: view.getUint8(layout.main) / 50,
    backupVoltage: view.getUint8(layout.backup) / 50,
    isValid: isValidKpfPosition(fixType, time, position),
    ...position,
  };
  const [dop, error, temperature] = [layout.dop, layout.error, layout.temperature].map((field) => view.getUint8(field));
  // Zero is kept here, unlike for the error and the temperature. A byte of 12 becomes 2.4.
  if (dop !== unset) record.dop = dop / 5;
  // Both 0 and 255 mean that there is no estimate, so the field is left out.
  if (error !== 0 && error !== unset) record.positionError = error / 5;
  // The byte is shifted by 103 to allow for negative values: 123 becomes 20, and 1 becomes -102.
  if (temperature !== 0) record.temperature = temperature - 103;
  // `subarray` counts from the start of `bytes`, so `offset` is added here but `byteOffset` is
  // not. The decoder gets a view, not a copy, and should only read from it.
  decodeChannels(bytes.subarray(offset + layout.channels, offset + layout.channels + channelCount), record);
  return record;
}
