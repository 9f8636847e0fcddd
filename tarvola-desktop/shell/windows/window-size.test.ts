import { expect, test } from 'vitest';
import { defaultSize, restoredBounds } from './window-size';

test.each([
  { area: [1280, 1000], percent: 50, isLoginType: true, size: [720, 720] },
  { area: [1921, 1081], percent: 65, isLoginType: true, size: [1249, 720] },
  { area: [1281, 600], percent: 50, isLoginType: false, size: [640.5, 300] },
])('$percent % of $area is $size', ({ area: [width, height], percent, isLoginType, size }) => {
  expect(Object.values(defaultSize({ width, height }, percent, isLoginType))).toEqual(size);
});

const fallback = { width: 1280, height: 1000 };
const displays = [0, 1280].map((x) => ({ x, y: 0, ...fallback }));
const size = { width: 800, height: 600 };

test.each([
  { stored: undefined, bounds: fallback },
  { stored: size, bounds: fallback },
  { stored: { x: 2000, y: 100, ...size }, bounds: { x: 2000, y: 100, ...size } },
  { stored: { x: 2560, y: 100, ...size }, bounds: fallback },
  { stored: { x: 0, y: 100, ...size }, bounds: size },
  { stored: { x: 5, y: 5, width: 0 }, bounds: { x: 5, y: 5, ...fallback } },
])('stored $stored opens as $bounds', ({ stored, bounds }) => {
  expect(restoredBounds(stored, fallback, displays)).toEqual(bounds);
});
