import { expect, test } from 'vitest';
import { captureStatistics } from '../../calendar/camera/capture-statistics';
import { cameraRuleWith } from '../../testing/schedule-fixtures';
import { getEndString } from './camera-texts';
import { isPermanentCameraRule, withEnd, withStart } from './camera-window';

const [day, week] = [86_400, 604_800];

test.each([
  { cycleTime: day, start: '22', end: [0, 2], hours: 4, shown: '02:00 (+1d)' },
  { cycleTime: day, start: '08', end: [0, 8], hours: 24, shown: '08:00 (+1d)' },
  { cycleTime: day, start: '00', end: [0, 30], hours: 24, shown: '24:00' },
  { cycleTime: week, start: '08', end: [1, 8], hours: 24, shown: 'Tue 08:00' },
  { cycleTime: week, start: '08', end: [0, 8], hours: 168, shown: 'Mon 08:00' },
  { cycleTime: week, start: '08', end: [1, 0], hours: 16, shown: 'Mon 24:00' },
  { cycleTime: 3 * day, start: '01', end: [0, 49], hours: 48, shown: '49:00' },
  { cycleTime: 7200, start: '12', end: [0, 1], hours: 1, shown: '13:00' },
])('a cycle of $cycleTime s from $start:00 to $end lasts $hours h', ({ cycleTime, start, end, hours, shown }) => {
  const rule = cameraRuleWith({ cycleTime, startTime: `2024-01-01T${start}:00:00Z` });
  const edited = { ...rule, ...withEnd(rule, { day: end[0], hour: end[1], minute: 0 }) };
  expect([edited.onTime / 3600, getEndString(edited)]).toEqual([hours, shown]);
});

test('a start beyond the day stays on its date', () => {
  expect(withStart(cameraRuleWith(), { day: 0, hour: 30, minute: 0 })).toEqual({
    startTime: '2024-01-01T23:59:00Z',
    onTime: 60,
  });
});

test('a rule is permanent from one second over 25 years', () => {
  const ends = ['2049-01-01T00:00:00Z', '2049-01-01T00:00:01Z'];
  expect(ends.map((endTime) => isPermanentCameraRule(cameraRuleWith({ endTime })))).toEqual([false, true]);
});

test('the statistics add timer captures and active days', () => {
  const photos = cameraRuleWith({ cameraScheduleRuleType: 'PICTURE', cameraScheduleRuleMainTrigger: 'GPS', size: 3 });
  const tooltipOf = (date: string) => captureStatistics([cameraRuleWith(), photos], Date.parse(date), 'month').tooltip;
  expect(['2026-01-15', '2020-01-15'].map(tooltipOf)).toEqual(['403 fixes (Videos: 1h 2m) (Photos: 93)', 'No fixes']);
});
