/*
 * Turns the text exports of collars into events. One shared reader decodes the content, drops
 * separator and remark lines, splits the rest at white space and skips lines without a row number,
 * date or time. What is particular to an export comes in as a function that picks fields by token
 * position, so these parsers depend on the column order. Lines that pass are then converted to the
 * form of an imported event.
 */
import type { AnyEventDto } from '#common/records/events/any-event';
import { CollarLogEntity } from '#desktop/database/entities/events/collar-log.entity';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { MortalityEntity } from '#desktop/database/entities/events/mortality.entity';
import { ProximityEntity } from '#desktop/database/entities/events/proximity.entity';
import { SeparationEntity } from '#desktop/database/entities/events/separation.entity';

type Content = Uint8Array | string;
type Tokens = readonly (string | undefined)[];

const lowestSystemLog = 20;

export function bufferToText(content: Content): string {
  if (typeof content === 'string') return content;
  const [first, second] = content;
  // UTF-16 is told by the byte order mark FF FE or, without one, by a zero second byte, as when
  // "1" is stored as 31 00. A mark left in the decoded text goes when readExport trims the line.
  const isUtf16 = (first === 0xff && second === 0xfe) || (second === 0 && first !== 0);
  return Buffer.from(content).toString(isUtf16 ? 'utf16le' : 'utf8');
}

/** "YYYY-MM-DD" from the date forms that the exporting computers' languages gave. */
export function parseDateString(token: string): string | undefined {
  // Padding fills from the left, so the year "24" becomes "2024" and the month "3" becomes "03".
  const join = (year: string, month: string, day: string) =>
    `${year.padStart(4, '2020')}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
  // Dots mean that the day comes first: "7.3.24" gives "2024-03-07".
  if (token.includes('.')) {
    const parts = token.split('.');
    return parts.length < 3 ? undefined : join(parts[2], parts[1], parts[0]);
  }
  if (token.includes('-')) return token;
  const parts = token.split('/');
  if (parts.length !== 3) return undefined;
  // With slashes, a first part of four digits is the year. Otherwise the month leads, so "3/7/24"
  // gives "2024-03-07".
  return parts[0].length === 4 ? join(parts[0], parts[1], parts[2]) : join(parts[2], parts[0], parts[1]);
}

/** Gives a record the form of an imported event. One with a bad time stays as it is, to be counted as invalid. */
export function toCsvDto(kind: EventClass, { scts, ...record }: AnyEventDto): AnyEventDto {
  const isTime = (text = '') => !Number.isNaN(Date.parse(text));
  // An unreadable scts is left out without costing the record its conversion; only acquisitionTime
  // decides that.
  const dto = isTime(scts) ? { ...record, scts } : record;
  return isTime(dto.acquisitionTime) ? new kind(dto, true).toDto() : dto;
}

/**
 * Joins two neighbouring tokens, a date and a time, and takes them as UTC. The result may still be
 * no real time, which toCsvDto tests.
 */
function timeAt(tokens: Tokens, index: number): string | undefined {
  const [dateToken, time] = tokens.slice(index);
  const date = dateToken && time && parseDateString(dateToken);
  return date ? `${date}T${time}.000Z` : undefined;
}

/**
 * Reads leading digits and ignores what follows them, so "12dB" gives 12.
 */
function integer(token = '', radix = 10): number | undefined {
  const value = Number.parseInt(token, radix);
  return Number.isNaN(value) ? undefined : value;
}

/**
 * Undefined means that the export does not say, which is kept apart from false.
 */
const flag = (token: string | undefined, yes: RegExp) => (!token || token === 'N/A' ? undefined : yes.test(token));

/** Every export has one event a line, which begins with a row number, the collar id, a date and a time. */
function readExport(
  content: Content,
  fallbackId: number | undefined,
  kind: EventClass,
  fieldsOf: (tokens: Tokens) => Partial<AnyEventDto>,
  remarks: readonly string[] = [],
): AnyEventDto[] {
  return bufferToText(content)
    .split('\n')
    .filter((line) => !['---', ...remarks].some((remark) => line.includes(remark)))
    .flatMap((line) => {
      const tokens = line.trim().split(/\s+/);
      const acquisitionTime = timeAt(tokens, 2);
      if (integer(tokens[0]) === undefined || !acquisitionTime) return [];
      // An id of 0 counts as absent, just like an unreadable one, and gives way to the fallback.
      const idDevice = integer(tokens[1]) || fallbackId || 0;
      return [toCsvDto(kind, { idDevice, acquisitionTime, originCode: 'COLLAR', ...fieldsOf(tokens) })];
    });
}

export const parseMor = (content: Content, fallbackId?: number) =>
  readExport(content, fallbackId, MortalityEntity, (tokens) => ({ status: 'MORTALITY', scts: timeAt(tokens, 7) }), [
    'Mortality is not enabled',
    'No Mortality',
  ]);

/**
 * Tokens 4 to 7 are hexadecimal bytes, the highest first; a missing one counts as 0. The final
 * shift by zero keeps the word unsigned: 80 00 00 01 gives 2147483649 and not a negative number.
 */
export const parseDebugLog = (content: Content, fallbackId?: number) =>
  readExport(content, fallbackId, CollarLogEntity, (tokens) => ({
    logType: 'SYSTEM_LOG',
    value:
      [24, 16, 8, 0].reduce((word, shift, index) => word | ((integer(tokens[4 + index], 16) ?? 0) << shift), 0) >>> 0,
  }));

export const parseCsq = (content: Content, fallbackId?: number) =>
  readExport(content, fallbackId, CollarLogEntity, (tokens) => {
    const value = integer(tokens[7]);
    // A value of 20 is already a system log, 19 is not. A missing value counts as 0 here but stays
    // undefined in the record.
    const logType = (value ?? 0) >= lowestSystemLog ? 'SYSTEM_LOG' : 'TRANSMISSION_LOG';
    return { logType, value, scts: timeAt(tokens, 5) };
  });

export const parsePrx = (content: Content, fallbackId?: number) =>
  readExport(content, fallbackId, ProximityEntity, (tokens) => ({
    scts: timeAt(tokens, 7),
    idSensor: integer(tokens[9]),
    rssi: integer(tokens[10]),
    alive: tokens[11] === undefined ? undefined : /^yes$/i.test(tokens[11]),
  }));

export const parseSep = (content: Content, fallbackId?: number) =>
  readExport(content, fallbackId, SeparationEntity, (tokens) => ({
    scts: timeAt(tokens, 7),
    idSensor: integer(tokens[9]),
    received: flag(tokens[10], /^true$/i),
    alive: flag(tokens[11], /^(true|yes)$/i),
  }));
