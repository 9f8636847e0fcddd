/*
 * Pins down the arithmetic of rates, windows, slider handles and period texts with worked numbers.
 * Offsets, durations and periods are in minutes, while fix rates are in seconds.
 */
import { expect, test } from 'vitest';
import { periodLabel, periodTitles } from '../../preview/period-texts';
import { stepPositions } from '../../preview/period-window';
import { moveHandle } from '../../preview/schedule-range-slider/slider-handles';
import { FixRateEntry } from './fix-rate';
import { withEnd, withStart } from './sequence-window';

// Rates are rounded to minutes and then limited: 2690 seconds become 45 minutes, and 90,000 are
// cut to the 86,400 of a day. A zero yields the default of 7200. In the longest period the general
// bound of 31 days applies first.
test.each([
  [1440, false, 90_000, 86_400, '24h'],
  [1440, false, 0, 7200, '2h'],
  [10_080, false, 700_000, 604_800, '7d'],
  [2000, false, 172_740, 120_000, '1d 9h 20m'],
  [65_535, false, 3_888_000, 2_678_400, '31d'],
  [600, false, 2690, 2700, '45 min'],
  [10_080, true, 90_000, 90_000, '1d 1h'],
] as const)(
  'period %i (communication: %s): %i seconds are stored as %s',
  (period, isCommunication, typed, rate, text) => {
    const entry = new FixRateEntry(period, isCommunication);
    expect(entry.rateOf(typed)).toBe(rate);
    expect(entry.textOf(rate)).toBe(text);
  },
);

// In a day, an end at 02:00 lies before the start at 08:00 and wraps: 1440 - 480 + 120 = 1080. An
// end equal to the start fills the whole day. In the period of 600 the end at 60 does not wrap and
// leaves 1 minute. Moving the start to 06:00 keeps the end at 540, hence 180.
test.each([
  [withEnd, 1440, [0, 2, 0], 480, 1080],
  [withEnd, 1440, [0, 24, 30], 480, 960],
  [withEnd, 1440, [0, 8, 0], 480, 1440],
  [withEnd, 10_080, [0, 0, 0], 480, 9600],
  [withEnd, 600, [0, 12, 0], 480, 120],
  [withEnd, 600, [0, 1, 0], 480, 1],
  [withStart, 1440, [0, 33, 20], 1439, 1],
  [withStart, 1440, [0, 6, 0], 360, 180],
])('%o in a period of %i with %j', (apply, period, [day, hour, minute], offset, duration) => {
  expect(apply({ offset: 480, duration: 60 }, { day, hour, minute }, period)).toEqual({ offset, duration });
});

// The wrapped handle at 360 gives 960 + 360 = 1320 minutes, and at 900 the sum is held to the
// period. The other two handles stop 1 minute short of the opposite end.
test.each([
  ['wrap', 360, 480, 1320],
  ['wrap', 900, 480, 1440],
  ['end', 0, 480, 1],
  ['start', 1440, 1079, 1],
] as const)('the %s handle moved to %i', (handle, value, offset, duration) => {
  expect(moveHandle({ offset: 480, duration: 600 }, handle, value, 1440)).toEqual({ offset, duration });
});

// 10 May 2024 is a Friday, so 1500 minutes into the repeated week is Saturday 01:00. Steps of 120
// from 1320 reach 1440, which wraps to 0, and a negative step gives no marks.
test("a week begins on the start date's weekday, and marks wrap around the period", () => {
  expect(periodTitles(10_080, '2024-05-10T00:00:00Z').join()).toBe('Fri,Sat,Sun,Mon,Tue,Wed,Thu');
  expect(periodLabel(10_080 + 1500, 10_080, '2024-05-10')).toBe('Sat 01:00');
  expect(stepPositions({ offset: 1320, duration: 240 }, 120, 1440)).toEqual([1320, 0]);
  expect(stepPositions({ offset: 0, duration: 240 }, -1, 1440)).toEqual([]);
});
