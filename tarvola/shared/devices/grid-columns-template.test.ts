/*
 * Checks the choice of width: 2 devices use the step for 3, 12 exceed the steps and use the last,
 * and 0 counts as 1.
 */
import { expect, test } from 'vitest';
import { gridColumnsTemplate } from './grid-columns-template';

const widths = { 1: '300px', 3: '200px', 10: '150px' };

test.each([
  [0, widths, '300px 300px'],
  [2, widths, '200px repeat(2, 200px)'],
  [12, widths, '150px repeat(12, 150px)'],
  [3, undefined, '180px repeat(3, 180px)'],
])('%i devices with %j', (count, table, template) => {
  expect(gridColumnsTemplate(count, '180px', table)).toBe(template);
});
