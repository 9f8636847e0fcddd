import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Readings } from './readings';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function reading() {
  const ended = vi.fn();
  async function* portions() {
    try {
      yield [1, 2];
      yield [3];
    } finally {
      ended();
    }
  }
  return { portions: portions(), ended };
}

test('a reading gives its portions, then an empty one, and is gone', async () => {
  const readings = new Readings<number>();
  const id = readings.start(reading().portions);
  expect([await readings.next(id), await readings.next(id), await readings.next(id)]).toEqual([[1, 2], [3], []]);
  await expect(readings.next(id)).rejects.toBe('invalid input');
});

test('a reading that its page has left ends by itself', async () => {
  const readings = new Readings<number>();
  const { portions, ended } = reading();
  const id = readings.start(portions);
  await readings.next(id);
  await vi.advanceTimersByTimeAsync(200_000);
  expect(ended).toHaveBeenCalled();
  await expect(readings.next(id)).rejects.toBe('invalid input');
});
