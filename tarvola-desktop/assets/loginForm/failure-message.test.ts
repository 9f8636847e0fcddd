/*
 * Checks which message the user sees for a failure text, covering request failures as well as
 * plain errors.
 */
import { expect, test } from 'vitest';
import { failureMessage } from './failure-message';

/**
 * The path is part of the text but must not decide the message: `reset-password` contains
 * "password", yet a rejected request has to give "Need to be online." and a bad one "Invalid
 * input."
 */
const failed = (path: string, rest: string) => `api post to /api/auth/${path} failed with error: ${rest}`;

test.each([
  [failed('reset-password', 'reject.  '), 'Need to be online.'],
  [failed('reset-password', 'client. Status: 400 Bad Request. '), 'Invalid input.'],
  [
    failed(
      'registration',
      'client. Status: 400 Bad Request. Message: {"message":"Request failed with status code 409"}.',
    ),
    'Username is already registered.',
  ],
  [
    failed('registration', 'client. Status: 400 Bad Request. Message: Passwords do not match.'),
    'Password confirmation does not match.',
  ],
  ['invalid login data', 'Invalid username or password.'],
  [failed('registration', 'server. Status: 500 Internal Server Error. '), 'Something went wrong. Please try again.'],
  [
    'Your data could not be fetched from Tarvola Web. Cause: client',
    'Your data could not be fetched from Tarvola Web. Cause: client',
  ],
  ['disk full', 'Something went wrong. Please try again.'],
])('%s', (text, message) => expect(failureMessage(new Error(text))).toBe(message));
