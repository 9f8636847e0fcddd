/*
 * Turns the attributes of a map feature into the HTML of its popup. Empty and technical attributes
 * are dropped first, then each remaining value is formatted by its type and by whether its name
 * speaks of a date. Names, values and the label are escaped as they enter the markup, so the
 * formatting functions return plain text.
 */
import { DateTime } from 'luxon';
import { escapeHtml } from '#web/shared/format/escape-html';

/** By the number of digits: how such a date is read, and how it is shown. */
const digitDateFormats: Partial<Record<number, [read: string, shown: string]>> = {
  8: ['yyyyMMdd', 'yyyy-MM-dd'],
  12: ['yyyyMMddHHmm', 'yyyy-MM-dd HH:mm'],
  14: ['yyyyMMddHHmmss', 'yyyy-MM-dd HH:mm:ss'],
};
const inUtc = { zone: 'utc', locale: 'en-US' };

export function buildFeaturePopupHtml(label: string, attributes: Record<string, unknown> | null | undefined): string {
  const rows = Object.entries(attributes ?? {})
    .filter(([name, value]) => value != null && !isHiddenAttribute(name))
    .map(
      ([name, value]) =>
        `<tr><th>${escapeHtml(name)}</th><td>${escapeHtml(formatAttributeValue(name, value))}</td></tr>`,
    );
  const body =
    rows.length > 0 ? `<table>${rows.join('')}</table>` : '<p class="feature-attr-popup__empty">No attribute data</p>';
  const title = `<div class="feature-attr-popup__title">${escapeHtml(label)}</div>`;
  return `<div class="feature-attr-popup">${title}<div class="feature-attr-popup__body">${body}</div></div>`;
}

function isHiddenAttribute(name: string): boolean {
  return /^(objectid|fid|globalid|st_area|st_length|shape|shape_.*)$/i.test(name.trim());
}

export function formatAttributeValue(name: string, value: unknown): string {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No';
  // Null would also land here and read "null", but the popup filters it out beforehand.
  if (typeof value === 'object') return JSON.stringify(value);
  if (!isDateFieldName(name)) return String(value);
  // The range runs from 2 January 1970 to the year 5138 in milliseconds. A number such as 20240229
  // lies below it and keeps its digits.
  if (typeof value === 'number' && value >= 1e8 && value < 1e14) return formatUtcTimestamp(value);
  return (typeof value === 'string' && parseDigitDate(value)) || String(value);
}

function isDateFieldName(name: string): boolean {
  // Splits camel case before comparing whole words: CreationDate gives "creation date" and GPSTime
  // "gps time", which both match, whereas "updated" merely contains "date" and does not.
  return name
    .replace(/(?<=[a-z\d])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])/g, ' ')
    .toLowerCase()
    .split(/[^a-z]/)
    .some((word) => /^(date|time|timestamp|datetime|yyyymmdd.*)$/.test(word));
}

function formatUtcTimestamp(milliseconds: number): string {
  return DateTime.fromMillis(milliseconds, inUtc).toFormat("yyyy-MM-dd HH:mm:ss 'UTC'");
}

function parseDigitDate(text: string): string | undefined {
  // A length other than 8, 12 or 14 has no format, and the caller then shows the text unchanged.
  const [read, shown] = digitDateFormats[text.length] ?? [];
  if (!read || !shown) return undefined;
  const date = DateTime.fromFormat(text, read, inUtc);
  // Writing it back also unmasks hour 24, which is read as the next day.
  return date.toFormat(read) === text ? date.toFormat(shown) : undefined;
}
