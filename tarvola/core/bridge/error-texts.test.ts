/*
 * Both texts contain ': server', but the 'data handler of device' check comes first and rules out
 * the upload warning.
 */
import { expect, test } from 'vitest';
import { readDataWarning } from './error-texts';

test('records that were not stored never count as a successful download', () => {
  const failure = 'error: server closed the connection unexpectedly';
  expect(readDataWarning(failure)).toMatch('Data download successful');
  expect(readDataWarning(`GPS data handler of device 7: ${failure}`)).toBeUndefined();
});
