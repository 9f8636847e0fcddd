/*
 * Checks the date helpers, formats, time zones and timeline lookup against fixed instants in May
 * and October 2021. The shared default zone differs from UTC, so a mix-up of local time and UTC
 * shows in the results.
 */
import { DateTime, Settings } from 'luxon';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { getCurrentTimespan } from './current-timespan';
import { DateFormatService } from './date-format.service';
import { DateHelper } from './date-helper';
import { asUtcDate } from './date-time';
import { preferredTimezone } from './timezones';

// Luxon's default zone is global, so it is set for the whole file and put back afterwards.
beforeAll(() => void (Settings.defaultZone = 'America/New_York'));
afterAll(() => void (Settings.defaultZone = 'system'));

/**
 * The number is not padded, so it must have two digits to give a valid ISO text.
 */
const day = (number: number) => `2021-05-${number}T00:00:00.000Z`;
/**
 * One deployment is closed and the other still runs, which leaves days 15 to 19 free between them.
 */
const deployments = [{ startDate: day(12), endDate: day(14) }, { startDate: day(20) }];

// Ranges that merely touch, on day 14 or 20, count as overlapping. Without an end only the start
// is tested, so day 10 fits.
test.each([
  { start: day(15), end: day(19), valid: true },
  { start: day(15), end: day(20), valid: false },
  { start: day(14), end: undefined, valid: false },
  { start: day(10), end: undefined, valid: true },
  { start: day(17), end: day(16), valid: false },
  { start: undefined, end: day(16), valid: false },
])('a deployment from $start to $end fits: $valid', ({ start, end, valid }) => {
  expect(DateHelper.isValidStartDate(start, end, deployments)).toBe(valid);
});

// In New York 22:00 is already 02:00 UTC on the next day, yet the day bounds stay on the 6th. Only
// `keepInstant` moves on to the 7th.
test('a picked day keeps its date, whatever the zone of the computer', () => {
  const picked = DateTime.fromISO('2021-05-06T22:00');
  expect(DateHelper.datePickerValueToIsoDayStart(picked)).toBe('2021-05-06T00:00:00.000Z');
  expect(DateHelper.datePickerDateToIsoDayEnd(picked.toJSDate())).toBe('2021-05-06T23:59:59.999Z');
  expect(DateHelper.isoToDatePickerDate('2021-05-06T22:00:00Z')).toEqual(picked.toJSDate());
  expect(DateHelper.isoToTimezoneDatePickerDate('2021-05-06T20:00:00Z', 'Europe/Berlin')).toEqual(picked.toJSDate());
  expect(asUtcDate(picked, true).toISO()).toBe('2021-05-07T02:00:00.000Z');
});

// Sydney goes from UTC+10 to UTC+11 during this day, so it lasts 23 hours and each bound needs its
// own offset.
test('the bounds of a day on which the clocks change are exact', () => {
  const picked = DateTime.fromISO('2021-10-03');
  expect(DateHelper.timezoneDatePickerValueToIsoDayStart(picked, 'Australia/Sydney')).toBe('2021-10-02T14:00:00.000Z');
  expect(DateHelper.timezoneDatePickerValueToIsoDayEnd(picked, 'Australia/Sydney')).toBe('2021-10-03T12:59:59.999Z');
});

test('a stored name that is no time zone counts as UTC', () => {
  const zone = preferredTimezone({ timezoneType: 'custom', timezone: 'Berlin' });
  expect(DateHelper.fromTimezone(day(12), zone)).toBe(day(12));
});

test('formats and reads the fixed forms', () => {
  const formats = new DateFormatService();
  expect(formats.formatDateTime('2021-05-06T02:08:09Z')).toBe('2021-05-05 22:08:09');
  expect(formats.formatDateTimeMinutes('2021-05-06T02:08:09', true)).toBe('2021-05-06 02:08');
  expect(['', 'soon', null].map((value) => formats.formatDate(value))).toEqual(['', '', '']);
  expect(formats.parseDate('2021-05-12')).toEqual(new Date(day(12)));
  // The fixed form demands two digits for month and day.
  expect(formats.parseDate('2021-5-6')).toBeUndefined();
});

test('the current entry of a timeline must be the only one', () => {
  expect(getCurrentTimespan(deployments, new Date(day(12)))).toBe(deployments[0]);
  // An end is exclusive here, unlike in DateHelper.hasOverlap, so on day 14 the first deployment
  // is over.
  expect(getCurrentTimespan(deployments, new Date(day(14)))).toBeUndefined();
  // With no instant given, the present is used, when both open-ended entries are valid.
  expect(getCurrentTimespan([...deployments, { startDate: day(21) }])).toBeUndefined();
});
