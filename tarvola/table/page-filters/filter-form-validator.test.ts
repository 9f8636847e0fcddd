/*
 * Runs the validator on real form groups, one per row, and compares the names of the errors it
 * reports.
 */
import { FormBuilder } from '@angular/forms';
import { expect, test } from 'vitest';
import { filterFormValidator } from './filter-form-validator';

/**
 * Used once as a Date and once as its ISO text: both must read as the same instant, and equal
 * bounds must fail.
 */
const day = new Date('2024-05-03');

test.each([
  [{ filterMode: 'recent', recentFilterAmount: 0 }, ['recentLastFieldEmpty', 'unitFieldEmpty']],
  [{ filterMode: 'recent', recentFilterAmount: 2, recentFilterUnit: 'd' }, []],
  [{ filterMode: 'time-span' }, ['timeSpanBothEmpty']],
  [{ filterMode: 'time-span', timeSpanFilterTo: day }, []],
  [{ filterMode: 'time-span', timeSpanFilterFrom: day, timeSpanFilterTo: day.toISOString() }, ['fromGreaterThanTo']],
  [{ filterMode: 'last-x', lastXRecords: '' }, ['lastXEmpty']],
])('%o', (value, errors) => {
  // A valid form gives null, which counts as an empty list here. The order of the names matters
  // too.
  expect(Object.keys(filterFormValidator(new FormBuilder().group(value)) ?? {})).toEqual(errors);
});
