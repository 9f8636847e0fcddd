import { DEMO_EMAIL, DEMO_PASSWORD } from '../demo/accounts';
import { STATUS_COOKIE } from './realm';

const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

export const page = (title: string, content: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<link rel="icon" href="data:,">
<style>
  body { display: grid; place-items: center; min-height: 100vh; margin: 0; background: #263c5d; font: 15px system-ui, sans-serif }
  main { width: 320px; padding: 32px; border-radius: 8px; background: white }
  h1 { margin: 0 0 20px; color: #263c5d; font-size: 22px; font-weight: 500 }
  form, label { display: grid; gap: 6px }
  input { margin-bottom: 10px; padding: 10px; border: 1px solid #777; border-radius: 4px; font: inherit }
  button { padding: 11px; border: 0; border-radius: 4px; background: #00796b; color: white; font: inherit; cursor: pointer }
  [role=alert] { margin: 0 0 10px; color: #d8303e }
  small { display: block; margin-top: 18px; color: #555 }
</style>
<main><h1>${title}</h1>${content}</main>
</html>`;

export const messagePage = (message: string) => page('Tarvola', `<p>${escapeHtml(message)}</p>`);

/** With an address, the page tells that the sign-in with it was refused. */
export function signInPage(refusedEmail?: string): string {
  return page(
    'Sign in to Tarvola',
    `<form method="post">
      ${refusedEmail === undefined ? '' : '<p role="alert">Invalid email or password.</p>'}
      <label>Email <input name="username" type="email" value="${escapeHtml(refusedEmail ?? '')}" autocomplete="username" required autofocus></label>
      <label>Password <input name="password" type="password" autocomplete="current-password" required></label>
      <button>Sign in</button>
    </form>
    <small>Demo account: ${DEMO_EMAIL}, password ${DEMO_PASSWORD}</small>`,
  );
}

export function logoutPage(form: string): string {
  return page(
    'Signing out',
    `${form}<button form="op.logoutForm" name="logout" value="yes">Sign out</button>
    <script>document.querySelector('button').click()</script>`,
  );
}

/** The application and this server share a host, so the browser never holds their cookies back. */
export const cookieCheckFrame = `<!doctype html><script>parent.postMessage('supported', '*')</script>`;

/** Is asked "<client> <session>" every few seconds. */
export const statusFrame = `<!doctype html><script>
addEventListener('message', ({ data, origin, source }) => {
  if (typeof data !== 'string') return;
  const session = data.split(' ')[1];
  const isCurrent = session && document.cookie.split('; ').includes('${STATUS_COOKIE}=' + session);
  source.postMessage(isCurrent ? 'unchanged' : 'changed', origin);
});
</script>`;
