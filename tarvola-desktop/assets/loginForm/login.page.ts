import type { DesktopBridge } from '#common/channel/api';
import { ErrorEnum } from '#common/error.enum';
import { element } from '#desktop/platform/page/element';
import { failureMessage } from './failure-message';

declare const _desktop: DesktopBridge;

const bannerMs = 9000;
/** The web application reads and writes this key too. */
const lastUserKey = 'currentlyLoggedInUser';
const registeredKey = 'registeredEmail';
/** In the address of the page that a registration leads to. */
const registeredMark = '#registered';

const email = element('email', HTMLInputElement);
const stayLoggedIn = document.querySelector<HTMLInputElement>('#stayLoggedIn');
const fieldNamed = (id: string) => element(id, HTMLInputElement);

function showBanner(kind: 'error' | 'success', text: string): void {
  const banner = document.createElement('div');
  banner.className = `banner ${kind}`;
  banner.role = kind === 'error' ? 'alert' : 'status';
  banner.textContent = text;
  element('banners', HTMLDivElement).append(banner);
  setTimeout(() => banner.remove(), bannerMs);
}

/** After a success the shell replaces this window. A page without the box never stores the credentials. */
async function signIn(): Promise<void> {
  const username = email.value.toLowerCase();
  const field = fieldNamed('password');
  const password = field.value;
  localStorage.setItem(lastUserKey, username);
  try {
    await _desktop.auth.login({ username, password, stayLoggedIn: stayLoggedIn?.checked ?? false });
  } catch (failure) {
    // Another sign-in has taken its place, and tells its own outcome.
    if (String(failure).includes(ErrorEnum.LOGGED_OUT)) return;
    // The user may be correcting it already.
    if (field.value === password) field.value = '';
    throw failure;
  }
}

async function register(): Promise<void> {
  const [password, matching] = [fieldNamed('password'), fieldNamed('matchingPassword')];
  const registration = { email: email.value.toLowerCase(), password: password.value, matchingPassword: matching.value };
  password.value = '';
  matching.value = '';
  await _desktop.auth.register(registration);
  localStorage.setItem(registeredKey, registration.email);
  // Whoever gets no e-mail can ask for another one there.
  location.assign(`verifyEmail.html${registeredMark}`);
}

async function resetPassword(): Promise<void> {
  await _desktop.auth.resetPassword(email.value.toLowerCase());
  showBanner('success', 'Password reset email sent.');
}

async function resendActivation(): Promise<void> {
  await _desktop.auth.resendActivation(localStorage.getItem(registeredKey) ?? '');
  showBanner('success', 'Activation email sent.');
}

const running = (action: () => Promise<void>) => (event: Event) => {
  event.preventDefault();
  action().catch((failure: unknown) => showBanner('error', failureMessage(failure)));
};

for (const [name, action] of Object.entries({ signIn, register, resetPassword })) {
  document.querySelector(`form[data-action="${name}"]`)?.addEventListener('submit', running(action));
}
document.querySelector('#resend')?.addEventListener('click', running(resendActivation));

if (location.hash === registeredMark) {
  showBanner('success', 'Email sent. Verify your email address to activate your account.');
}
if (location.pathname.endsWith('/signIn.html')) email.value = localStorage.getItem(lastUserKey)?.toLowerCase() ?? '';
