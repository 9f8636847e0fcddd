/*
 * Takes each download from the browser's first notice to the file the user chose. The browser
 * writes into a private folder under the download's guid while the dialog is open; both must
 * finish before the file is copied to its place. Progress events settle a promise per download,
 * found by guid.
 */
import { copyFile, mkdir, rm } from 'node:fs/promises';
import { basename, join } from 'node:path';
import type { Protocol } from 'puppeteer-core';
import { filterFor } from '../dialogs/file-filter';
import type { App } from '../interfaces/app';
import type { Dialogs } from '../interfaces/dialogs';
import { replaceFile } from '../system/whole-file';
import type { Browser } from './browser';
import type { BrowserWindows } from './browser-windows';
import { profileFolder } from './profile';

interface DownloadContext {
  app: App;
  browser: Browser;
  windows: BrowserWindows;
  dialogs: Dialogs;
}

/** A download runs into a folder of ours while the save dialog asks where it belongs. */
export async function saveDownloads({ app, browser, windows, dialogs }: DownloadContext): Promise<void> {
  const folder = join(profileFolder(app.userDataFolder), 'incoming');
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { recursive: true });
  const running = new Map<string, (isComplete: boolean) => void>();
  const saving = new Set<Promise<void>>();

  async function save({ guid, frameId, suggestedFilename }: Protocol.Browser.DownloadWillBeginEvent): Promise<void> {
    // Made before the dialog opens, since the download may end first; the promise keeps the result
    // until it is asked for.
    const ended = new Promise<boolean>((resolve) => running.set(guid, resolve));
    try {
      const path = await dialogs.save({
        title: 'Save File',
        parent: windows.byTarget(frameId),
        defaultPath: basename(suggestedFilename),
        filter: filterFor(suggestedFilename),
      });
      // Without a path the user has declined, so the download is cancelled and no failure is
      // reported.
      if (!path) await browser.session.send('Browser.cancelDownload', { guid }).catch(() => undefined);
      else if (await ended) await replaceFile(path, (temporary) => copyFile(join(folder, guid), temporary));
      else throw new Error(`The download of ${suggestedFilename} failed`);
    } catch (failure) {
      app.events.emit('download-failed', suggestedFilename, failure);
    } finally {
      running.delete(guid);
      await rm(join(folder, guid), { force: true });
    }
  }

  browser.session.on('Browser.downloadWillBegin', (download) => {
    // `saved` is read only after the save has settled, when it has long been assigned.
    const saved = save(download).finally(() => saving.delete(saved));
    saving.add(saved);
  });
  app.beforeQuit(() => Promise.all(saving));
  browser.session.on('Browser.downloadProgress', ({ guid, state }) => {
    if (state !== 'inProgress') running.get(guid)?.(state === 'completed');
  });
  // No progress events come after the browser ends. Settling the rest as failed keeps the wait
  // before quitting from hanging on them.
  browser.onEnd(() => running.forEach((end) => end(false)));
  await browser.session.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folder,
    eventsEnabled: true,
  });
}
