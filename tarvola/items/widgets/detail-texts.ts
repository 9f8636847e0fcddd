/*
 * Turns raw record values into the short texts that the detail widgets show. An empty string is
 * the common sign for nothing to tell, which lets a row be dropped, and always overrides that for
 * rows that must stay.
 */
import type { PositionDto } from '#common/records/events/position';
import type { CollarDto } from '#common/records/items/device';
import { toDateTime } from '#web/shared/dates/date-time';
import { Translator } from '#web/shared/format/translator';

type Text = string | null | undefined;

/**
 * Takes the pattern first and returns the formatter, so each format below is one line. A missing
 * or empty time gives an empty string without being parsed.
 */
const inUtc = (pattern: string) => (time: Text) => (time ? toDateTime(time, 'utc').toFormat(pattern) : '');

export const eventTimePattern = 'dd MMM yyyy HH:mm:ss';
export const deploymentDayText = inUtc('dd MMM yyyy');
export const eventTimeText = inUtc(eventTimePattern);
export const calendarDayText = inUtc('yyyy-MM-dd');

/** Keeps a row that `presentRows` would drop for want of a value. */
export function always(value: string | number | boolean | null | undefined): string {
  // Null and undefined become a no-break space, and so does an empty string. Zero and false
  // survive as '0' and 'false', because the test runs on the text, not on the value.
  return String(value ?? '') || '\u00a0';
}

export function distanceText(metres: number | undefined): string {
  // Rounds to whole metres, so 1234.6 gives '1235 m'. Undefined and 0 both give an empty text.
  return metres ? `${Math.round(metres)} m` : '';
}

export function frequencyText(hertz: number | string | undefined): string {
  const megahertz = Translator.beaconFrequency(hertz);
  // An empty result is passed on as it is, so that no lone unit appears.
  return megahertz && `${megahertz} MHz`;
}

/** Where the item was last, and when. */
export function recentPositionText(position: Partial<PositionDto> | undefined): string {
  if (!position?.latitude) return '';
  return `${Translator.roundPosition(position)} - From: ${Translator.utcDate(position.acquisitionTime)}`;
}

/** A collar record carries its last position in flat fields. */
export function lastPositionOf(collar: CollarDto): Partial<PositionDto> {
  // Altitude and temperature are not filled in here, so callers must expect them to be undefined.
  return {
    latitude: collar.lastPositionLatitude,
    longitude: collar.lastPositionLongitude,
    acquisitionTime: collar.lastPositionAcquisitionTime,
    backupVoltage: collar.lastPositionBackupVoltage,
    mainVoltage: collar.lastPositionMainVoltage,
    mortalityStatus: collar.lastPositionMortalityStatus,
  };
}
