/*
 * Builds the tooltip of a drop-off cell, one fact per line, from a row that may describe the
 * drop-off in several ways. The release mode decides which of the two time lines has content, and
 * both show "Unknown" for a time that cannot be read.
 */
import { toDateTime } from '#web/shared/dates/date-time';

interface TypedDevice {
  deviceType?: { name?: string };
}

export interface DropOffCellRow {
  dropOffId?: number | null;
  dropOff?: (TypedDevice & { idDevice?: number }) | null;
  dropOffExtended?: (TypedDevice & { id?: number }) | null;
  admins?: readonly unknown[];
  radioControl?: string;
  /** "absolute" or "relative", or the device's own "1" or "2". */
  releaseTimeMode?: string;
  /** Seconds since the start of 2000. */
  absoluteReleaseTime?: string;
  /** Seconds; milliseconds with the mode "2". */
  relativeReleaseTime?: string;
}

const startOf2000 = Date.UTC(2000, 0, 1);
const hour = 3600;
const day = 24 * hour;
const week = 7 * day;

export function attachedDropOffId(row: DropOffCellRow): number | undefined {
  // The first id that is neither missing nor 0 wins, so the row's own dropOffId goes before those
  // of the nested objects.
  return row.dropOffId || row.dropOff?.idDevice || row.dropOffExtended?.id;
}

function convertSeconds(seconds: number): string {
  const part = (count: number, unit: string) => (count >= 1 ? `${Math.floor(count)}${unit} ` : '');
  // Each unit is counted in what the larger one leaves over, and units below 1 are omitted: 788400
  // seconds give 1w, 2d and 3h. Minutes are dropped, so less than an hour leaves no unit at all.
  return [part(seconds / week, 'w'), part((seconds % week) / day, 'd'), part((seconds % day) / hour, 'h')].join(' ');
}

function absoluteLine({ releaseTimeMode: mode, absoluteReleaseTime = '' }: DropOffCellRow): string {
  if (mode !== 'absolute' && mode !== '1') return '';
  // Date.UTC counts in milliseconds, so the seconds are scaled before the sum: "86400" means one
  // day after the start of 2000.
  const time = toDateTime(startOf2000 + parseInt(absoluteReleaseTime, 10) * 1000);
  return `Absolute Release Time:${time.isValid ? time.toFormat('yyyy-MM-dd HH:mm') : 'Unknown'}`;
}

function relativeLine({ releaseTimeMode: mode, relativeReleaseTime = '' }: DropOffCellRow): string {
  if (mode !== 'relative' && mode !== '2') return '';
  // Brings both modes to seconds: "7200000" with mode "2" and "7200" with "relative" both end up
  // as 2h.
  const seconds = parseInt(relativeReleaseTime, 10) / (mode === '2' ? 1000 : 1);
  return `Relative Release Time: ${Number.isNaN(seconds) ? 'Unknown' : convertSeconds(seconds)}`;
}

export function dropOffTooltip(row: DropOffCellRow): string {
  return [
    `Drop off id: ${attachedDropOffId(row)}`,
    `Device Type: ${row.dropOff?.deviceType?.name || row.dropOffExtended?.deviceType?.name || 'Unknown'}`,
    `Radio Control: ${row.radioControl || 'Unknown'}`,
    absoluteLine(row),
    relativeLine(row),
  ].join('\n');
}
