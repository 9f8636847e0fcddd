/*
 * Runs the phone and e-mail rules over sample texts: first the mobile validator, by the message it
 * leaves on a form control, then the static helpers on plain strings. The helpers can go straight
 * into `map` because they name the class instead of using `this`.
 */
import { FormControl } from '@angular/forms';
import { expect, test } from 'vitest';
import { CustomValidators } from './custom-validators';

test.each([
  ['', undefined],
  ['+49 151 23456789', undefined],
  ['+49 abc', 'Allowed characters: digits, +, -, spaces, ()'],
  ['0151 23456789', 'Country code is missing (must start with +)'],
  ['+49 1', 'Invalid phone number'],
  ['+49 30 123456', 'Invalid mobile phone number'],
])('mobile number "%s": %s', (text, message) => {
  expect(new FormControl(text, CustomValidators.mobilePhone).errors?.['mobilePhone'].message).toBe(message);
});

test('tells addresses apart', () => {
  expect(['+49', '030', '1@a.de', 'abc', ''].map(CustomValidators.getAddressType)).toEqual([
    'SMS',
    'SMS',
    'EMAIL',
    'EMAIL',
    'EMAIL',
  ]);
  expect(['0049 30 123456', 'none'].map(CustomValidators.isValidPhone)).toEqual([true, false]);
  expect(['a@b.de', 'a@b.d'].map(CustomValidators.isValidEmail)).toEqual([true, false]);
});
