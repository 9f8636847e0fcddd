/*
 * Asks the user for paths, first through a system dialog and, where that gives undefined, in a
 * modal window of its own. The three public methods share `show`, which returns a list of paths.
 * An empty list means that nothing was chosen, so saving and choosing a folder then yield
 * undefined. The folder of the last choice is remembered as the start of later dialogs.
 */
import { homedir } from 'node:os';
import { basename, dirname, isAbsolute } from 'node:path';
import type { DialogOptions, Dialogs } from '../interfaces/dialogs';
import type { Pages } from '../interfaces/pages';
import type { Commands } from '../interfaces/system';
import type { AppWindow, Windows } from '../interfaces/windows';
import type { DialogKind, DialogRequest } from './dialog-request';
import { decide, listFolder } from './folder-browser';
import { showSystemDialog } from './system-dialogs';

/** The system's own dialogs where a helper program offers them, else a window of ours. */
export class FileDialogs implements Dialogs {
  private lastFolder = homedir();

  constructor(
    private readonly commands: Commands,
    private readonly windows: Windows,
    private readonly pages: Pages,
  ) {}

  async save(options: DialogOptions): Promise<string | undefined> {
    return (await this.show('save', options))[0];
  }

  openFiles(options: DialogOptions): Promise<string[]> {
    return this.show('files', options);
  }

  async openFolder(options: DialogOptions): Promise<string | undefined> {
    return (await this.show('folder', options))[0];
  }

  private async show(kind: DialogKind, { title, filter, parent, defaultPath = '' }: DialogOptions): Promise<string[]> {
    // "/data/report.csv" starts in "/data" and suggests "report.csv". A bare "report.csv" suggests
    // the same name in the last folder used.
    const folder = isAbsolute(defaultPath) ? dirname(defaultPath) : this.lastFolder;
    const request: DialogRequest = { kind, title, filter, folder, name: basename(defaultPath) };
    // Only undefined opens our own window: an empty list is already an answer.
    const paths = (await showSystemDialog(this.commands, request)) ?? (await this.showOwnDialog(request, parent));
    // A chosen folder is treated like a file: after "/data/reports" the next dialog starts in
    // "/data", beside it.
    if (paths[0]) this.lastFolder = dirname(paths[0]);
    return paths;
  }

  private showOwnDialog(request: DialogRequest, parent: AppWindow | undefined): Promise<string[]> {
    const window = this.windows.create({
      name: 'File dialog',
      bounds: { width: 680, height: 500 },
      parent,
      modal: true,
      pageMessages: true,
    });
    return new Promise((resolve, reject) => {
      // The first outcome wins, so this empty result counts only if the window closes before a
      // choice is complete.
      window.events.once('close', () => resolve([]));
      window.messages.on('cancel', () => window.close());
      window.messages.handle('request', () => request);
      window.messages.handle('list', (folder: string) => listFolder(request, folder));
      window.messages.handle('confirm', async (folder: string, names: string[], mayReplace: boolean) => {
        const step = await decide(request, folder, names, mayReplace);
        // The paths must be resolved before the window closes, or the close would count as a
        // cancellation. The other steps leave the window open and tell the page what to do.
        if (step.type === 'done') {
          resolve(step.paths);
          window.close();
        }
        return step;
      });
      // The handlers are in place before the page loads, as it sends its first request while
      // starting. A failed load rejects before closing, for the same reason as above.
      window.load(this.pages.addressOf('fileDialog/index.html')).catch((error: unknown) => {
        reject(error);
        window.close();
      });
    });
  }
}
