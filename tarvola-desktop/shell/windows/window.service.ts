import { dirname, join } from 'node:path';
import type { FetchEndpointResult } from '#common/channel/fetch-endpoint';
import type { AppWindow, Size, WindowOptions } from '#desktop/platform/interfaces/windows';
import { Platform } from '#desktop/platform/platform';
import { CatchUtil } from '#desktop/support/catch.util';
import type { WinConfig } from '#desktop/support/config/config';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import type { FetchWindow } from '#desktop/support/provider';
import { TimeUtil } from '#desktop/support/time.util';
import { ContextMenuHelp } from './context-menu.help';
import { loadApplication } from './load-application';
import { ShortcutHelp } from './shortcut.help';
import { loadBounds, saveBounds } from './stored-bounds';
import { defaultSize, restoredBounds, type StoredBounds } from './window-size';

const loginPages = ['resetPassword', 'signIn', 'signUp', 'verifyEmail'];
const esriSizePercent = 65;
const handOverMs = 350;

const existing = (window?: AppWindow) => (window?.isDestroyed ? undefined : window);

/** Owns every window of the shell but the progress window. */
export class WindowService {
  static loginForm?: AppWindow;
  /** The main window. */
  static tarvola?: AppWindow;
  static fetchWindow?: AppWindow;
  static bleWindow?: AppWindow;
  static esriAuthWindow?: AppWindow;
  static boundsSaved?: Promise<void>;

  private static config: WinConfig;
  private static fetchPage: Promise<FetchWindow>;

  static async set(config: WinConfig): Promise<void> {
    WindowService.config = config;
    ProgressWindowService.getParent = WindowService.getParent;
    await WindowService.loadFetchWindow();
    // It starts a browser of its own, which must not hold up the sign-in.
    WindowService.loadBleWindow();
  }

  static isLoginForm(): boolean {
    return existing(WindowService.loginForm) !== undefined;
  }

  static isTarvola(): boolean {
    return existing(WindowService.tarvola) !== undefined;
  }

  static isFetchWindow(): boolean {
    return existing(WindowService.fetchWindow) !== undefined;
  }

  static isBleWindow(): boolean {
    return existing(WindowService.bleWindow) !== undefined;
  }

  static getParent(): AppWindow | undefined {
    return existing(WindowService.loginForm) ?? existing(WindowService.tarvola);
  }

  /** Opens the login window. */
  static async start(): Promise<void> {
    const { size, path } = WindowService.config.loginForm;
    const window = await WindowService.create('Sign in', size, true);
    WindowService.loginForm = window;
    window.load(Platform.pages.addressOf(path)).catch(CatchUtil.log('loginWindow'));
  }

  /** Opens the main window in place of the login window. */
  static async login(): Promise<void> {
    const { config } = WindowService;
    const window = await WindowService.create('Tarvola Desktop', config.tarvola.size, false, await loadBounds());
    WindowService.tarvola = window;
    window.events.once('close', () => {
      const bounds = { ...window.normalBounds, isMaximized: window.isMaximized };
      WindowService.boundsSaved = saveBounds(bounds).catch(CatchUtil.log('saveBounds'));
    });

    const loginForm = existing(WindowService.loginForm);
    if (loginForm) setTimeout(() => loginForm.close(), handOverMs);
    else ProgressWindowService.close(handOverMs);

    ShortcutHelp.tarvolaShortcuts(window);
    loadApplication(window, config).catch(CatchUtil.log('mainWindow'));
  }

  /** The login window comes first, so that the application is never without a window. */
  static async logout(): Promise<void> {
    await WindowService.start();
    WindowService.tarvola?.close();
    await TimeUtil.wait(200);
  }

  static send(channel: string, ...args: unknown[]): void {
    existing(WindowService.tarvola)?.messages.send(channel, ...args);
  }

  /** Every caller waits for the same load. A window that fails to load is closed, so the next call starts afresh. */
  static loadFetchWindow(): Promise<FetchWindow> {
    if (WindowService.isFetchWindow()) return WindowService.fetchPage;
    LogUtil.do('loading fetch window');
    const bridge = WindowService.config.preloadFetch;
    const window = WindowService.createLogged({
      name: 'Fetch Handler',
      hidden: true,
      bridge,
      crossOriginRequests: true,
    });
    WindowService.fetchWindow = window;
    WindowService.fetchPage = window.load(Platform.pages.addressOf('fetch/index.html')).then(
      () => WindowService.fetchPageOf(window),
      (failure: unknown) => {
        window.close();
        throw failure;
      },
    );
    return WindowService.fetchPage;
  }

  private static fetchPageOf(window: AppWindow): FetchWindow {
    let lastId = 0;
    return {
      setUserAgent: (userAgent) => window.setUserAgent(userAgent),
      fetch(request, signal) {
        const id = ++lastId;
        signal?.addEventListener('abort', () => window.messages.send('stop', id), { once: true });
        return window.messages.invoke<FetchEndpointResult>('fetch', request, id);
      },
    };
  }

  /** The window starts out empty; the Bluetooth bridge loads its page into it. */
  static loadBleWindow(): AppWindow {
    const open = existing(WindowService.bleWindow);
    if (open) return open;
    LogUtil.do('loading ble window');
    WindowService.bleWindow = Platform.windows.create({
      name: 'Bluetooth',
      hidden: true,
      pageMessages: true,
      bluetooth: true,
    });
    return WindowService.bleWindow;
  }

  static closeHiddenWindows(): void {
    WindowService.fetchWindow?.close();
    WindowService.bleWindow?.close();
  }

  /** Answers the address that the sign-in was sent back to, or nothing when it was given up. */
  static async authorizeEsri(authorizeUrl: string, redirectUri: string): Promise<string | undefined> {
    if (!/^https?:\/\//i.test(authorizeUrl)) return undefined;
    const bounds = await WindowService.defaultSize(esriSizePercent, true);
    WindowService.esriAuthWindow?.close();

    const { promise, resolve } = Promise.withResolvers<string | undefined>();
    const window = Platform.windows.create({
      name: 'ArcGIS sign-in',
      bounds,
      parent: existing(WindowService.tarvola),
      popups: true,
      // The portal must not take the next user for this one.
      isPrivate: true,
      allowNavigation(target) {
        if (!target.startsWith(redirectUri)) return true;
        resolve(target);
        return false;
      },
    });
    WindowService.esriAuthWindow = window;
    window.events.once('close', () => resolve(undefined));
    window.load(authorizeUrl).catch(() => resolve(undefined));
    return promise.finally(() => window.close());
  }

  static async defaultSize(percent: number, isLoginType = false): Promise<Size> {
    const [primary] = await Platform.windows.workAreas();
    return defaultSize(primary, percent, isLoginType);
  }

  @LogUtil.on
  private static async create(
    name: string,
    percent: number,
    isLoginType: boolean,
    stored?: StoredBounds,
  ): Promise<AppWindow> {
    const { preload, devTools } = WindowService.config;
    const workAreas = await Platform.windows.workAreas();
    const window = WindowService.createLogged({
      name,
      bounds: restoredBounds(stored, defaultSize(workAreas[0], percent, isLoginType), workAreas),
      maximized: stored?.isMaximized,
      bridge: preload,
      requestChannel: true,
      devTools,
      allowNavigation: (target, current) => target === current || WindowService.isLoginPage(target),
    });
    window.focus();
    ContextMenuHelp.do(window);
    if (Lib.appType !== 'prod') {
      window.events.on('console', (message) => {
        // The pages print the shell's own log lines with this prefix.
        if (message && !message.startsWith('desktop:')) LogUtil.do(`[FE] ${message.slice(0, 200)}`, false);
      });
    }
    return window;
  }

  private static createLogged(options: WindowOptions): AppWindow {
    const window = Platform.windows.create(options);
    window.events.once('close', () => LogUtil.do(`closing window ${window.title}`));
    return window;
  }

  /** The login pages hand values to each other in the query, so that is not compared. */
  private static isLoginPage(address: string): boolean {
    const folder = dirname(WindowService.config.loginForm.path);
    const [page] = address.split(/[?#]/);
    return loginPages.some((name) => page === Platform.pages.addressOf(join(folder, `${name}.html`)));
  }
}
