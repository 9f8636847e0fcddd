import { expect, test } from 'vitest';
import { LoadService } from '../calibration/load.service';
import { ArrayUtil } from '../foundation/array.util';
import { attitudeIndex } from '../process/bins';
import { AttitudeCompactService } from './attitude-compact.service';
import { stepOffsets, type AttitudeIndex } from './attitude-records';
import { borderMove } from './border-moves';

test('angles fall into the bands round the borders, between them, or outside', () => {
  const angles = Float32Array.of(-12.5, -12, -10, -8.5, 0, 8, 9.5, 11.5, 12);
  const bins = attitudeIndex(angles, { min: -10, max: 10, step: { size: 2, count: 2 } }, 2);
  expect([...bins]).toEqual([255, 0, 2, 3, 4, 5, 6, 8, 255]);
});

test.each([
  ['normal', 11, 9, 'inc', 1],
  ['normal', 9, 11, 'dec', -1],
  ['normal', 9, 8, 'search', 0],
  ['dec', 9, 9, 'dec', -2],
  ['inc', 8, 9, 'normal', 1],
  ['search', 11, 9, 'normal', 2],
  ['search', 10, 10, 'normal', 0],
  ['dec', 9, undefined, 'inc', -1],
  ['normal', 11, NaN, 'dec', 0],
  ['normal', 0, 9, 'inc', 1],
  ['inc', 0, 9, 'inc', 0],
  ['dec', undefined, undefined, 'inc', 0],
] as const)(
  'at a cost of 10, status %s with candidates %d and %d becomes %s and moves by %d',
  (status, first, second, statusType, move) => {
    expect(borderMove(status, 10, first, second)).toEqual({ statusType, move });
  },
);

test("a step's slab is the difference between the two windows", () => {
  LoadService.bounds = { I: 2, J: 1, K: 9, L: 9 };
  const cells = Float64Array.from({ length: 2 * 81 }, (_, i) => (i * i) % 37);
  LoadService.result = [cells, cells];
  const axis = () => ({ min: { start: 0, current: 2, end: 4 }, max: { start: 4, current: 6, end: 8 } });
  const index: AttitudeIndex = { roll: axis(), pitch: axis() };
  const sums = (pattern: ReturnType<typeof AttitudeCompactService.readPattern>) => {
    const compact = ArrayUtil.BigXY(2);
    AttitudeCompactService.add(compact, pattern);
    return compact[0][1];
  };
  for (const attitude of ['roll', 'pitch'] as const) {
    for (const border of ['min', 'max'] as const) {
      for (const stepType of ['dec', 'inc', 'decdec', 'incinc'] as const) {
        const next = structuredClone(index);
        next[attitude][border].current += stepOffsets[stepType];
        const [before, after] = [index, next].map(AttitudeCompactService.readPattern).map(sums);
        const step = { attitude, border, stepType, statusType: 'normal' } as const;
        expect(sums(AttitudeCompactService.stepPattern(index, step))).toBe(Math.abs(after - before));
      }
    }
  }
});
