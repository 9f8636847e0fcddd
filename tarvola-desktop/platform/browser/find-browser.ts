import { existsSync, readFileSync, realpathSync, statSync } from 'node:fs';
import { basename, delimiter, join } from 'node:path';

const within = (folders: (string | undefined)[], files: string[]) =>
  files.flatMap((file) => folders.flatMap((folder) => (folder ? [join(folder, file)] : [])));

const onPath = (names: string[]) => within(process.env['PATH']?.split(delimiter) ?? [], names);

function usualPlaces(): string[] {
  const { env } = process;
  switch (process.platform) {
    case 'win32':
      return within(
        [env['PROGRAMFILES'], env['PROGRAMFILES(X86)'], env['LOCALAPPDATA']],
        [
          'Google/Chrome/Application/chrome.exe',
          'Microsoft/Edge/Application/msedge.exe',
          'Chromium/Application/chrome.exe',
        ],
      );
    case 'darwin':
      return within(
        ['/Applications', env['HOME'] && join(env['HOME'], 'Applications')],
        ['Google Chrome', 'Microsoft Edge', 'Chromium'].map((name) => `${name}.app/Contents/MacOS/${name}`),
      );
    default:
      return onPath(['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge']);
  }
}

const largestScript = 100_000;

/** Whether the program is a snap, or a script that starts one, as Ubuntu's packages of Chromium are. */
export function isSnap(file: string): boolean {
  if (process.platform !== 'linux') return false;
  const program = realpathSync(file);
  if (basename(program) === 'snap') return true;
  return statSync(program).size < largestScript && readFileSync(program, 'latin1').includes('/snap/bin/');
}

/**
 * The browser's program file; a snap, which may write to few places, only for want of another. Fails with one sentence
 * that tells the user what to do.
 */
export function findBrowser(): string {
  const named = process.env['TARVOLA_BROWSER'];
  const installed = (named ? [named, ...onPath([named])] : usualPlaces()).filter((file) => existsSync(file));
  const found = installed.find((file) => !isSnap(file)) ?? installed[0];
  if (found) return found;
  throw new Error(
    named
      ? `There is no browser at "${named}": point TARVOLA_BROWSER at an installed Google Chrome, Microsoft Edge or Chromium.`
      : 'No browser was found: install Google Chrome, Microsoft Edge or Chromium, or name one in TARVOLA_BROWSER.',
  );
}
