/*
 * Checks that a failure survives being written into a text and read back, and that `inWords` swaps
 * it for a reason while the words before it stay.
 */
import { expect, test } from 'vitest';
import { inWords, readRequestFailure, type RequestFailure, writeRequestFailure } from './request-failure';

const request = { method: 'getAll', path: '/web/esri?url=https%3A%2F%2Fmaps.example%2Fserver' };

test.each<[RequestFailure & { statusText?: string }, words: string]>([
  [
    { ...request, kind: 'client', status: 409, statusText: 'Conflict', message: 'Taken. Try "B. 2".' },
    'Taken. Try "B. 2".',
  ],
  [{ ...request, kind: 'client', status: 400, statusText: '' }, 'Tarvola Web has refused the request'],
  [{ ...request, kind: 'server', status: 502, statusText: 'Bad Gateway' }, 'Tarvola Web could not process the request'],
  [{ ...request, kind: 'no response' }, 'Tarvola Web has not answered'],
])('%j is read as it was written, and told as "%s"', (failure, words) => {
  const { statusText, ...read } = failure;
  // The status text is written but not read back, so it is left out of the expected record.
  const text = writeRequestFailure(failure);
  // `toEqual` ignores undefined members, so the "no response" row matches although the reader
  // returns `status` and `message` as undefined.
  expect(readRequestFailure(`Error: stored, but not uploaded: ${text}`)).toEqual(read);
  expect(inWords(`Not sent. ${text}`)).toBe(`Not sent. ${words}`.trimEnd());
});

test('a text without a request stays as it is', () => expect(inWords('the server refused')).toBe('the server refused'));
