/*
 * Pins how typed id lists are read, including reversed and unfinished ranges; 1-5001 names 5001
 * ids, one over the limit.
 */
import { expect, test } from 'vitest';
import { parseDeviceIdList } from './device-ids';

test.each([
  ['1-3, 7;7', [1, 2, 3, 7, 7]],
  ['5 - 3', [3, 4, 5]],
  ['1-5001 9', [9]],
  ['12-', [12]],
  ['1-2-3', [1, 2, 3]],
  ['99999999999999999999', []],
])('"%s" names %j', (text, ids) => {
  expect(parseDeviceIdList(text)).toEqual(ids);
});
