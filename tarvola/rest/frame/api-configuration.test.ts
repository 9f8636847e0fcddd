/*
 * Checks which media types count as JSON by listing an XML type first, which is also the fallback
 * when no JSON type is found.
 */
import { expect, test } from 'vitest';
import { ApiConfiguration } from './api-configuration';

test.each([
  ['APPLICATION/JSON', true],
  ['application/json ; charset=utf-8', true],
  ['application/problem+json', true],
  ['application/json-patch+json', true],
  ['text/json', false],
  ['application/jsonp', false],
  ['application/json/x', false],
])('%s is preferred to XML: %s', (mediaType, isJson) => {
  expect(new ApiConfiguration().selectHeaderAccept(['application/xml', mediaType])).toBe(
    isJson ? mediaType : 'application/xml',
  );
});
