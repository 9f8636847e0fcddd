/*
 * Serves the requests that come before a sign-in, so the handlers get a call without an account
 * and find or create one themselves. Login and refresh both end in a new pair of tokens, while the
 * mail requests only add a letter to the state.
 */
import type { LoginDto, RegistrationDto } from '#common/records/account/auth';
import { refuse } from '../refusal';
import type { OpenCall, Route } from '../route';
import type { Letter } from '../store/state';
import { accountOfLogin, addAccount, findAccount, toEmail } from './accounts';
import { accountOfToken, issueTokens } from './tokens';

function login(call: OpenCall) {
  const { username, password } = call.body<LoginDto>();
  const account = accountOfLogin(call.state, username, password) ?? refuse(401, 'Invalid user credentials');
  return issueTokens(call.state, account);
}

function refresh(call: OpenCall) {
  const { refreshToken } = call.body<{ refreshToken?: string }>();
  // Naming the use makes an access token fail here, even one that has not expired.
  return issueTokens(call.state, accountOfToken(call.state, refreshToken, 'refresh'));
}

/** No e-mail leaves this cloud, so a new account is active at once. */
function register(call: OpenCall): void {
  const { email, password, matchingPassword } = call.body<RegistrationDto>();
  // The status of the answer is 400; the 409 is only part of its text.
  if (findAccount(call.state, email)) refuse(400, 'Request failed with status code 409');
  if (!password || password !== matchingPassword) refuse(400, 'Passwords do not match');
  // The address is checked before addAccount runs, so a malformed one uses up no id and leaves no
  // account.
  addAccount(call.store, { email: toEmail(email) }, password);
}

/** Answers alike whether or not the account exists. */
const mail = (kind: Letter['kind']) => (call: OpenCall) => {
  // A malformed address is still refused with 400; only a well-formed but unknown one passes
  // silently.
  const account = findAccount(call.state, toEmail(call.body<{ username?: string }>().username));
  if (account) call.state.letters.push({ kind, email: account.user.email });
};

export const authRoutes: Route<OpenCall>[] = [
  ['POST', '/api/auth/login', login],
  ['POST', '/api/auth/refresh-token', refresh],
  ['POST', '/api/auth/registration', register],
  ['POST', '/api/auth/reset-password', mail('passwordReset')],
  ['POST', '/api/auth/resend-activation-link', mail('activationLink')],
];
