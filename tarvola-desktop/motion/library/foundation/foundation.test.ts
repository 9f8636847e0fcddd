/*
 * Checks how lists, time spans and fixes are cut into parts, and how the log and the cancel flag
 * behave over time. The logger and the flag are static state, set through DeadReckoningEndpoint
 * and observed through the utilities.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DeadReckoningEndpoint } from '../dead-reckoning.endpoint';
import { PositionHelpService } from '../positions/position-help.service';
import { ArrayUtil } from './array.util';
import { CancelUtil } from './cancel.util';
import { LogUtil } from './log.util';
import { TimeUtil } from './time.util';

afterEach(() => vi.useRealTimers());

test.each([
  { length: 10, amount: 3, parts: ['0123', '3456', '6789'] },
  { length: 5, amount: 10, parts: ['01', '12', '23', '34'] },
  { length: 3, amount: 0, parts: ['012'] },
  { length: 1, amount: 2, parts: [] },
])('$length elements in $amount parts share their boundaries', ({ length, amount, parts }) => {
  expect(ArrayUtil.splitAmount(ArrayUtil.index(length), amount).map((part) => part.join(''))).toEqual(parts);
});

test('the last time window is stretched to the end of the span', () => {
  // Of the 100, 70 are movable; 70 / 20 = 3.5 rounds to 4, plus 1 makes 5 windows with a stride of
  // 70 / 5 = 14. The last would end at 86 and is stretched to 100.
  expect(TimeUtil.splitWindow(0, 100, 30, 20).join(' ')).toBe('0,30 14,44 28,58 42,72 56,100');
  expect(TimeUtil.splitWindow(0, 50, 40, 40)).toEqual([[0, 50]]);
});

test('fixes are sorted and split into calibration windows', () => {
  const fixes = ArrayUtil.index(10).map((i) => ({
    latitude: i,
    longitude: 0,
    acquisitionTime: TimeUtil.toIsoString(TimeUtil.hours(200 * i)),
  }));
  // The fixes lie 200 hours apart and 30 days are 720 hours, so four fixes, spanning 600 hours,
  // fit into a window.
  const windows = PositionHelpService.split(PositionHelpService.to_(fixes.toReversed()), TimeUtil.days(30));
  expect(windows.map((window) => window.map((fix) => fix.latitude).join(''))).toEqual(['0123', '3456', '6789']);
});

test('the log drops only a prompt repeat of its last line', () => {
  vi.useFakeTimers();
  const lines: string[] = [];
  DeadReckoningEndpoint.setLogger((message) => lines.push(message));
  // The second 'a' comes after 1000 ms and is dropped; the third comes 1600 ms after the first,
  // beyond the 1500 ms limit.
  for (const [message, wait] of [
    ['a', 1000],
    ['a', 600],
    ['a', 0],
    ['b', 0],
    ['a', 0],
  ] as const) {
    LogUtil.do(message);
    vi.advanceTimersByTime(wait);
  }
  expect(lines).toEqual(['a', 'a', 'b', 'a']);
});

test('a cancel holds until it is reset', () => {
  DeadReckoningEndpoint.cancel();
  expect(CancelUtil.check).toThrow('cancel');
  expect(CancelUtil.check).toThrow('cancel');
  DeadReckoningEndpoint.resetCancel();
  expect(CancelUtil.check).not.toThrow();
});
