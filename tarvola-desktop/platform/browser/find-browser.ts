import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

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

/** The browser's program file. Fails with one sentence that tells the user what to do. */
export function findBrowser(): string {
  const named = process.env['TARVOLA_BROWSER'];
  const found = (named ? [named, ...onPath([named])] : usualPlaces()).find((file) => existsSync(file));
  if (found) return found;
  throw new Error(
    named
      ? `There is no browser at "${named}": point TARVOLA_BROWSER at an installed Google Chrome, Microsoft Edge or Chromium.`
      : 'No browser was found: install Google Chrome, Microsoft Edge or Chromium, or name one in TARVOLA_BROWSER.',
  );
}
