import { createHash } from 'node:crypto';
import { mkdir, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { findBrowser, isSnap } from './find-browser';

/** Keeps the browser's own offers (saving passwords, translating, restoring pages) out of the application's windows. */
const preferences = {
  credentials_enable_service: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
  download_bubble: { partial_view_enabled: false },
  profile: {
    password_manager_leak_detection: false,
    // The cloud knows its users by their tokens: a cookie would outlast the login that it came with.
    cookie_controls_mode: 1,
    default_content_setting_values: { automatic_downloads: 1 },
  },
};

const disabledFeatures = [
  'Translate',
  'MediaRouter',
  'OptimizationHints',
  // A page brought back from the back-forward cache would have lost its sockets.
  'BackForwardCache',
  // Each window would load the pages of an address bar that it does not have.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'PreloadTopChromeWebUI',
  // It would compile the scripts of our pages at each start, although it has stored their compiled code.
  'BackgroundResourceFetch',
  // On a slow link the browser opens a second connection beside the first one. The next request would find it ready, and
  // the browser would repeat that request by itself when the connection breaks (see `onSingleUseConnection`).
  'PermitTcpSocketPoolConnectBackupJobs',
];

const switches = [
  '--remote-debugging-pipe',
  '--no-startup-window',
  // Without this the browser would end with its last window, between two of ours.
  '--keep-alive-for-test',
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--disable-search-engine-choice-screen',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-extensions',
  '--disable-sync',
  '--disable-breakpad',
  // The hidden pages do real work and must not be slowed down.
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  // Only HTTP/1.1 lets a request have a connection of its own (see `onSingleUseConnection`).
  '--disable-http2',
  '--disable-quic',
  '--password-store=basic',
  '--use-mock-keychain',
  '--enable-features=WebBluetooth',
  `--disable-features=${disabledFeatures.join()}`,
];

/** Where the browser keeps our profile and its downloads. */
export function profileFolder(userDataFolder: string): string {
  if (!isSnap(findBrowser())) return join(userDataFolder, 'browser');
  // A snap may not write to the hidden folders of the home, where the user's data lie.
  const name = createHash('sha256').update(userDataFolder).digest('hex').slice(0, 24);
  return join(homedir(), 'snap', 'chromium', 'common', `tarvola-${name}`);
}

export async function prepareProfile(folder: string): Promise<void> {
  await mkdir(join(folder, 'Default'), { recursive: true, mode: 0o700 });
  await writeFile(join(folder, 'Default', 'Preferences'), JSON.stringify(preferences), { flag: 'wx' }).catch(
    (error: NodeJS.ErrnoException) => {
      if (error.code !== 'EEXIST') throw error;
    },
  );
}

/** What every start of the browser needs, also one that only hands a new window to the running browser. */
export function profileArguments(folder: string): string[] {
  // The sandbox cannot run as root.
  const asRoot = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  // Without `--test-type` the first window would carry a warning bar about the host rule or the missing sandbox.
  return [`--user-data-dir=${folder}`, '--test-type', ...asRoot];
}

export function launchArguments(folder: string, hostRule: string, debugPort?: string): string[] {
  return [
    ...profileArguments(folder),
    ...switches,
    `--host-resolver-rules=${hostRule}`,
    ...(debugPort ? [`--remote-debugging-port=${Number(debugPort)}`, '--enable-unsafe-swiftshader'] : []),
  ];
}
