/*
 * Checks the text shown for attribute values, including digit strings that are no real date, and
 * the text of a whole popup.
 */
import { expect, test } from 'vitest';
import { buildFeaturePopupHtml, formatAttributeValue } from './feature-popup';

test.each([
  ['CreationDate', 1_700_000_000_000, '2023-11-14 22:13:20 UTC'],
  ['GPSTime', 1_700_000_000_000, '2023-11-14 22:13:20 UTC'],
  ['updated', 1_700_000_000_000, '1700000000000'],
  ['ObservedDate', '202402291330', '2024-02-29 13:30'],
  ['ObservedDate', '20240230', '20240230'],
  ['ObservedDate', '202402282400', '202402282400'],
  ['open', true, 'Yes'],
  ['tags', ['a'], '["a"]'],
])('%s %j shows as %s', (name, value, expected) => {
  expect(formatAttributeValue(name, value)).toBe(expected);
});

test.each([
  [{ OBJECTID: 1, Shape__Area: 2, note: null }, '<i>No attribute data'],
  [{ '<b>': '<img src=x> & "co"' }, '<i><b><img src=x> & "co"'],
])('the popup of %j reads %s', (attributes, expected) => {
  // Parsing the HTML and reading back its text proves the escaping: a tag left unescaped would
  // become an element and vanish from the text.
  const popup = Object.assign(document.createElement('div'), { innerHTML: buildFeaturePopupHtml('<i>', attributes) });
  expect(popup.textContent).toBe(expected);
});
