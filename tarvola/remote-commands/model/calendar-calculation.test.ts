import * as fc from 'fast-check';
import { Settings } from 'luxon';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { caseParameters, generated } from '#common/testing/generated-cases';
import { cameraRuleWith, ruleWith } from '../testing/schedule-fixtures';
import { CalendarCalculationService } from './calendar-calculation.service';
import * as camera from './camera-calculation';
import { scheduleConfigOf } from './schedule-config';
import { daysOfMonth } from './schedule-frame';

const calendar = new CalendarCalculationService();
const gps = scheduleConfigOf('GPS');
const may10 = Date.UTC(2024, 4, 10, 15);
const hoursOf = (entries: { millis: number }[]) => entries.map(({ millis }) => new Date(millis).getUTCHours());

afterEach(() => {
  Settings.defaultZone = 'system';
  vi.useRealTimers();
});

describe('fixes of a day', () => {
  test.each([
    ['the window end is exclusive', ruleWith({}, { offset: 480, duration: 360 }), [8, 10, 12]],
    ['a window reaches over midnight', ruleWith({}, { offset: 1320, duration: 240, fixRate: 3600 }), [0, 1, 22, 23]],
    [
      'nothing reaches into the first day',
      ruleWith({ startTime: '2024-05-10T00:00:00Z' }, { offset: 1320, duration: 240 }),
      [22],
    ],
    ['the last day counts', ruleWith({ endTime: '2024-05-10T00:00:00Z' }, { fixRate: 43_200 }), [0, 12]],
    ['the day after does not', ruleWith({ endTime: '2024-05-09' }), []],
    ['no period', ruleWith({ periodLength: 0 }), []],
    ['a negative period', ruleWith({ periodLength: -60 }), []],
    ['no fix rate', ruleWith({}, { fixRate: undefined }), []],
    ['a negative fix rate', ruleWith({}, { fixRate: -60 }), []],
  ])('%s, also west of UTC', (_name, rule, hours) => {
    Settings.defaultZone = 'America/Los_Angeles';
    expect(hoursOf(calendar.schedulesInDay(rule, may10, gps))).toEqual(hours);
  });

  test('every second recorded fix is transmitted', () => {
    const fixes = calendar.schedulesInDay(ruleWith({ skipCount: 2 }), may10, gps, 2);
    expect(hoursOf(fixes.filter((fix) => !fix.isSkipped))).toEqual([0, 6, 12, 18]);
    expect(hoursOf(fixes.filter((fix) => fix.isTransmitted))).toEqual([6, 18]);
    expect(calendar.schedulesInDay(ruleWith(), may10, gps, 0).some((fix) => fix.isTransmitted)).toBe(false);
  });
});

test("a month's count is the sum of its days, also where a rule ends inside a period", generated, () => {
  const shapes = fc.record({
    period: fc.integer({ min: 200, max: 20_000 }),
    start: fc.double({ min: 0, max: 0.99, noNaN: true }),
    length: fc.double({ min: 0.01, max: 1, noNaN: true }),
    rate: fc.integer({ min: 30, max: 3000 }),
  });
  const sumOfDays = (inDay: (date: number) => unknown[]) =>
    daysOfMonth(may10).flatMap(({ start }) => inDay(start)).length;
  fc.assert(
    fc.property(shapes, ({ period, start, length, rate }) => {
      const sequence = { offset: Math.floor(period * start), duration: Math.ceil(period * length), fixRate: rate * 60 };
      const rule = ruleWith({ periodLength: period, endTime: '2024-05-20' }, sequence);
      expect(calendar.numberOfSchedulesInMonth(rule, may10, gps)).toBe(
        sumOfDays((date) => calendar.schedulesInDay(rule, date, gps)),
      );

      const times = { cycleTime: period * 60, onTime: sequence.duration * 60, endTime: '2024-05-20T10:00:00Z' };
      const cameraRule = cameraRuleWith({ ...times, mainTriggerValue: rate });
      expect(camera.numberOfSchedulesInMonth(cameraRule, may10)).toBe(
        sumOfDays((date) => camera.schedulesInDay(cameraRule, date)),
      );
    }),
    caseParameters(40),
  );
});

test('a period that begins during the day shows its window', () => {
  const rule = ruleWith({ startTime: '2024-05-09', periodLength: 2160 }, { offset: 60, duration: 120 });
  expect(calendar.timespanInDay(rule, may10, scheduleConfigOf('VHF'))).toMatchObject([{ offset: 780, duration: 120 }]);
});

test.each([
  [[['2024-02-29', '2027-02-28']], true],
  [[['2024-02-29', '2027-02-27']], false],
  [
    [
      ['2025-01-02', '2030-01-01'],
      ['2000-01-01', '2025-01-01'],
    ],
    true,
  ],
  [
    [
      ['2025-01-03', '2030-01-01'],
      ['2000-01-01', '2025-01-01'],
    ],
    false,
  ],
  [[], false],
])('%j cover three years from a leap day: %s', (spans, covers) => {
  vi.setSystemTime(new Date(2024, 1, 29, 23));
  const rules = spans.map(([startTime, endTime]) => ({ startTime, endTime }));
  expect(calendar.hasRuleFromNowToThreeYears(rules)).toBe(covers);
});

describe('camera rules', () => {
  test.each([
    [{ mainTriggerValue: 480 }, [0, 8, 16]],
    [{ startTime: '2024-01-01T06:00:00Z', onTime: 10_800, mainTriggerValue: 60 }, [6, 7, 8]],
    [{ mainTriggerValue: -5 }, []],
    [{ cycleTime: -60 }, []],
  ])('%j captures at %j', (fields, hours) => {
    expect(hoursOf(camera.schedulesInDay(cameraRuleWith(fields), may10))).toEqual(hours);
  });

  test('another trigger has windows in place of captures', () => {
    const rule = cameraRuleWith({
      cameraScheduleRuleMainTrigger: 'GPS',
      startTime: '2024-05-09T06:00:00Z',
      onTime: 43_200,
    });
    expect(camera.timespanInDay(rule, may10)).toMatchObject([{ offset: 360, duration: 720, triggerLabel: 'GPS' }]);
    expect(camera.numberOfTimespansInMonth(rule, may10)).toBe(23);
    expect(camera.schedulesInDay(rule, may10)).toEqual([]);
  });
});
