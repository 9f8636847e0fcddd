/*
 * Translates the text of a failure into a message for the user. Text about missing user data is
 * passed on with its cause, a registration conflict has its own answer, and the rest goes through
 * the list of fragments.
 */
import { ErrorEnum } from '#common/error.enum';
import { readRequestFailure } from '#common/request-failure';

/** The first fragment that a failure's text holds decides, so the short words come last. */
const messages: [fragment: string, message: string][] = [
  [ErrorEnum.REJECT, 'Need to be online.'],
  [ErrorEnum.INVALID_LOGIN, 'Invalid username or password.'],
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
  const text = String(failure);
  const [, cause] = text.split(ErrorEnum.NO_USER_DATA);
  // Cuts off whatever precedes the marker, such as the "Error: " that `String` adds.
  if (cause !== undefined) return ErrorEnum.NO_USER_DATA + cause;

  // A text that is not a request failure is searched whole. For a request failure the path is left
  // out, since a word in it could match a fragment.
  const { path, kind = text, message = '' } = readRequestFailure(text) ?? {};
  if (path === '/api/auth/registration' && message.startsWith('{"message":"Request failed with status code 409'))
    return 'Username is already registered.';
  const isSaid = (fragment: string) => kind.includes(fragment) || message.includes(fragment);
  return messages.find(([fragment]) => isSaid(fragment))?.[1] ?? 'Something went wrong. Please try again.';
}
