/*
 * Checks where errorHttpStatus finds a status: an outer number wins over a nested one, and text
 * needs exactly three digits.
 */
import { expect, test } from 'vitest';
import { errorHttpStatus } from './esri-sign-in';

test.each([
  [{ status: 401, error: { status: 500 } }, 401],
  [{ error: { status: 500 } }, 500],
  [new Error('failed. Status: 502 Bad Gateway'), 502],
  ['Status:404', 404],
  ['Status: 5021', undefined],
  [null, undefined],
])('the status of %j is %s', (error, status) => {
  expect(errorHttpStatus(error)).toBe(status);
});
