import { toDateTime } from '../dates/date-time';
import { localTimeText, preferredTimezone, type TimezonePreferences } from '../dates/timezones';

type Text = string | null | undefined;

const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;
const month = 30 * day;
const year = 365 * day;

const ageUnits = Object.entries({ year, month, day, hour, minute });
const durationUnits = Object.entries({ y: year, mo: month, d: day, h: hour, m: minute, s: second, ms: 1 });

/** Devices count their time from the start of the year 2000. */
export const deviceEpochMilliseconds = Date.UTC(2000, 0, 1);

/** A text without an offset is UTC. Tables and exports call this for every cell, hence the plain `Date`. */
function readAsUtc(text: Text): Date | undefined {
  if (!text) return undefined;
  const date = new Date(/Z$|:\d\d[+-]\d\d:?\d\d$/.test(text) ? text : `${text}Z`);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

function utcDate(text: Text): string {
  return readAsUtc(text)?.toISOString().slice(0, 19).replace('T', ' ') ?? '';
}

/** The three largest units that the duration has, as in "1 d 1 h 1 m". */
function durationText(milliseconds: number): string {
  const parts: string[] = [];
  let rest = milliseconds;
  for (const [word, size] of durationUnits) {
    const count = Math.floor(rest / size);
    if (count > 0) parts.push(`${count} ${word}`);
    rest %= size;
  }
  return parts.slice(0, 3).join(' ');
}

export const dateTexts = {
  utcDate,
  utcDateWithoutTime: (text: Text) => utcDate(text).slice(0, 10),
  utcDateWithMillies: (text: Text) =>
    readAsUtc(text)?.toISOString().slice(0, 23).replace('T', ' ').replace('.', ':') ?? '',
  dateSortValue: (text: Text) => (text ? Date.parse(text) : 0),
  addLargeSpaceInBetweenToTimestampSting: (text: Text) => (text ?? '').replace('T', '\u00a0\u00a0').replace('Z', ''),

  lmtDate(text: Text, preferences?: TimezonePreferences | null): string {
    const date = readAsUtc(text);
    return date ? localTimeText(date, preferredTimezone(preferences)) : '';
  },

  /** The age in words, as in "2 minutes ago". */
  formatDateDistance(text: Text): string | undefined {
    if (!text) return undefined;
    const age = Math.max(0, Math.round((Date.now() - Date.parse(text)) / second)) * second;
    const [unit, size] = ageUnits.find(([, unitSize]) => age >= unitSize) ?? ['second', second];
    const count = Math.round(age / size);
    return `${count} ${unit}${count === 1 ? '' : 's'} ago`;
  },

  /** A drop-off's release time: seconds of device time when absolute, milliseconds of delay when relative. */
  releaseTimeToString(value: number, mode: Text): string | number {
    if (mode === 'ABSOLUTE') return toDateTime(deviceEpochMilliseconds + value * second).toFormat('yyyy-MM-dd HH:mm');
    return mode === 'RELATIVE' ? durationText(value) : value;
  },

  /** Deployments last whole UTC days; the local zone would move their start or end by a day. */
  deploymentDateRange({ startDate, endDate }: { startDate?: Text; endDate?: Text }): string {
    const dayText = (text: string) => toDateTime(text, 'utc').toFormat('dd MMM yyyy');
    return `${startDate ? dayText(startDate) : ''} - ${endDate ? dayText(endDate) : 'Present'}`;
  },
};
