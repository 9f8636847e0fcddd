import { ErrorEnum } from '#common/error.enum';

const registrationConflict =
  '/api/auth/registration failed with error: client. Status: 400 Bad Request. Message: ' +
  '{"message":"Request failed with status code 409';

/** The first fragment that a failure's text holds decides, so the short words come last. */
const messages: [fragment: string, message: string][] = [
  [ErrorEnum.REJECT, 'Need to be online.'],
  [ErrorEnum.INVALID_LOGIN, 'Invalid username or password.'],
  [registrationConflict, 'Username is already registered.'],
  ['There is no account with this email in our system', 'There is no account with this email in our system.'],
  ['Email already exists', 'Email already exists.'],
  ['Username already exists', 'Username already exists.'],
  ['Passwords do not match', 'Password confirmation does not match.'],
  ['password', 'Invalid password.'],
  ['username', 'Unknown username.'],
  [ErrorEnum.CLIENT, 'Invalid input.'],
];

/** What the user is told about a failed request. */
export function failureMessage(failure: unknown): string {
  // The path of the reset request would make each of its failures look like a wrong password.
  const text = String(failure).replace('/reset-password', '');
  const [, cause] = text.split(ErrorEnum.NO_USER_DATA);
  if (cause !== undefined) return ErrorEnum.NO_USER_DATA + cause;
  return messages.find(([fragment]) => text.includes(fragment))?.[1] ?? 'Something went wrong. Please try again.';
}
