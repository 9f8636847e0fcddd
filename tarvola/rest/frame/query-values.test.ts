/*
 * Pins down how values turn into query text: nulls vanish, dates take ISO form, records spread
 * into their properties and lists are walked element by element. The last test covers the values
 * that end up without a key and therefore throw.
 */
import { HttpParams } from '@angular/common/http';
import { expect, test } from 'vitest';
import { addToHttpParams } from './query-values';

const date = new Date('2024-05-01T06:30:00Z');

test.each([
  { value: null, query: '' },
  { value: false, query: 'key=false' },
  { value: date, query: 'key=2024-05-01T06:30:00.000Z' },
  { value: { a: 1, b: { c: 2 }, d: null, e: date }, query: 'a=1&b={"c":2}&e=2024-05-01T06:30:00.000Z' },
  { value: [{ a: 1 }, null, { a: 2 }], query: 'a=1&a=2' },
  { value: ['x', 'y'], deep: true, query: 'key[0]=x&key[1]=y' },
])('$value becomes "$query"', ({ value, deep, query }) => {
  // The query is decoded before the comparison, so that the table can show brackets, braces and
  // quotes in plain form.
  expect(decodeURIComponent(addToHttpParams(new HttpParams(), value, 'key', deep).toString())).toBe(query);
});

// The key is dropped because the list itself is structured. Its elements are then visited without
// a key, which suits records, as they bring their own names, but not numbers or dates.
test('a whole list loses its key, so its plain elements cannot be placed', () => {
  expect(() => addToHttpParams(new HttpParams(), [1], 'key')).toThrow(
    'key may not be null if value is not object or array',
  );
  expect(() => addToHttpParams(new HttpParams(), [date], 'key')).toThrow('key may not be null if value is Date');
});
