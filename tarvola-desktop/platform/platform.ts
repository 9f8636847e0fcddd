/*
 * Builds the parts of the host and wires them together, once, when the module is first loaded. The
 * app drives the rest through three callbacks: starting the page server and browser, closing the
 * windows, and stopping the browser. The other parts share the same browser, server, windows and
 * commands objects.
 */
import { NodeApp } from './app/node-app';
import { outliveOutput } from './app/output';
import { Browser } from './browser/browser';
import { BrowserWindows } from './browser/browser-windows';
import { saveDownloads } from './browser/downloads';
import { PageMenus } from './browser/page-menus';
import { RequestRouter } from './channel/request-router';
import { FileDialogs } from './dialogs/file-dialogs';
import type { App } from './interfaces/app';
import type { Channel } from './interfaces/channel';
import type { Dialogs } from './interfaces/dialogs';
import type { Menus } from './interfaces/menus';
import type { Pages } from './interfaces/pages';
import type { Commands, PowerSave, SecureStorage } from './interfaces/system';
import type { Updates } from './interfaces/updates';
import type { Windows } from './interfaces/windows';
import { assetsFolder } from './program-files';
import { PageServer } from './server/page-server';
import { HelperPowerSave } from './system/helper-power-save';
import { KeychainStorage } from './system/keychain-storage';
import { ProcessCommands } from './system/process-commands';
import { FeedUpdates } from './updates/feed-updates';

export interface Host {
  app: App;
  windows: Windows;
  pages: Pages;
  channel: Channel;
  dialogs: Dialogs;
  menus: Menus;
  secureStorage: SecureStorage;
  powerSave: PowerSave;
  commands: Commands;
  updates: Updates;
}

/** A Node.js process whose windows are application windows of an installed browser. Nothing starts before `app.prepare` or `app.run`. */
function browserHost(): Host {
  outliveOutput();
  // The callbacks use constants that are declared further down. They must not run before those are
  // assigned, or they would throw a ReferenceError.
  const app: App = new NodeApp({
    async start(onUnderWay) {
      // The server has to listen first, because the browser is launched with what `listen`
      // answers.
      await browser.launch(app, await server.listen(), onUnderWay);
      browser.onEnd(() => app.quit());
      // Both are set up side by side, and starting fails if either does.
      await Promise.all([windows.watch(), saveDownloads({ app, browser, windows, dialogs })]);
    },
    closeWindows: () => windows.closeVisible(),
    stop: () => browser.close(),
  });
  const server = new PageServer(assetsFolder);
  const browser = new Browser();
  const channel = new RequestRouter();
  const commands = new ProcessCommands();
  const windows = new BrowserWindows({ app, browser, channel, server });
  // Each part is built after those it is handed, so the dialogs come after the commands, windows
  // and server.
  const dialogs = new FileDialogs(commands, windows, server);
  return {
    app,
    windows,
    pages: server,
    channel,
    dialogs,
    menus: new PageMenus(),
    secureStorage: new KeychainStorage(),
    powerSave: new HelperPowerSave(),
    commands,
    updates: new FeedUpdates(app),
  };
}

/** Everything that the shell knows of its host. */
export const Platform = browserHost();
