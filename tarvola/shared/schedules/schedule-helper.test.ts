/*
 * Compares one fixed GPS rule with variants of it, to pin down which differences count as a change
 * of schedule.
 */
import { expect, test } from 'vitest';
import { ScheduleHelper } from './schedule-helper';

const sequences = [
  { offset: 0, duration: 60 },
  { offset: 90, duration: 30 },
];
const rule = { startTime: '2021-05-06', skipCount: 0, periodLength: 1440, sequences };

// The first variant lacks `skipCount`, which is filled in as 0; in the second, the time is cut to
// its first ten characters and `id` is removed.
test.each([
  { other: { sequences, periodLength: 1440, startTime: '2021-05-06' }, equal: true },
  { other: { ...rule, id: 4, startTime: '2021-05-06T10:00:00Z' }, equal: true },
  { other: { ...rule, sequences: [{ id: 1, duration: 60, offset: 0 }, null, sequences[1]] }, equal: true },
  { other: { ...rule, sequences: sequences.toReversed() }, equal: false },
  { other: { ...rule, skipCount: 1 }, equal: false },
])('rule %# makes the same schedule: $equal', ({ other, equal }) => {
  expect(
    ScheduleHelper.areSchedulesEqual({ scheduleType: 'GPS', rules: [rule] }, { scheduleType: 'GPS', rules: [other] }),
  ).toBe(equal);
});
