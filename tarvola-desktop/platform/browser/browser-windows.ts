/*
 * Keeps the set of open windows and matches it with the browser's own pages by target id. A window
 * stays in the set from its creation until `closed`, so one that is closing can still be found.
 * The browser has to be launched before `watch`, which needs its session.
 */
import { once } from 'node:events';
import type { Protocol } from 'puppeteer-core';
import type { AppWindow, Rectangle, WindowOptions, Windows } from '../interfaces/windows';
import { applicationOrigin } from '../origin';
import { BrowserWindow, type WindowContext } from './browser-window';
import { closeTab } from './driver';
import { readWorkAreas } from './work-areas';

export class BrowserWindows implements Windows {
  private readonly open = new Set<BrowserWindow>();

  constructor(private readonly context: WindowContext) {}

  /** Follows what the user and the pages do to the browser's windows. */
  async watch(): Promise<void> {
    const { session } = this.context.browser;
    // This also fires for pages we closed ourselves; `close` does nothing the second time.
    session.on('Target.targetDestroyed', ({ targetId }) => this.byTarget(targetId)?.close());
    session.on('Target.targetCreated', ({ targetInfo }) => this.refusePopup(targetInfo));
    await session.send('Browser.grantPermissions', {
      origin: applicationOrigin,
      permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite', 'notifications', 'geolocation'],
    });
  }

  create(options: WindowOptions): AppWindow {
    const window = new BrowserWindow(this.context, options);
    this.open.add(window);
    window.events.once('closed', () => this.open.delete(window));
    window.events.once('close', () => {
      // The window's other listeners come first: one of them may open the next window.
      queueMicrotask(() => {
        // By now `close` has run to its end and the window no longer counts as visible. If a
        // listener opened another visible window, the count is 1 and nothing is emitted.
        if (!options.hidden && this.visible.length === 0) this.context.app.events.emit('window-all-closed');
      });
    });
    return window;
  }

  workAreas(): Promise<[Rectangle, ...Rectangle[]]> {
    return readWorkAreas(this.context.browser);
  }

  byTarget(targetId: string | undefined): BrowserWindow | undefined {
    return targetId ? [...this.open].find((window) => window.tab?.targetId === targetId) : undefined;
  }

  async closeVisible(): Promise<void> {
    await Promise.all(
      this.visible.map((window) => {
        // Listening starts before the close. A child that went with its parent a moment ago is
        // still caught, because `closed` follows asynchronously.
        const closed = once(window.events, 'closed');
        window.close();
        return closed;
      }),
    );
  }

  /** Without those that are closing. */
  private get visible(): BrowserWindow[] {
    return [...this.open].filter(({ options, isDestroyed }) => !options.hidden && !isDestroyed);
  }

  private refusePopup({ type, targetId, openerId, url }: Protocol.Target.TargetInfo): void {
    // Windows we open ourselves have no opener in the set, so they pass.
    const opener = this.byTarget(openerId);
    if (type !== 'page' || !opener || opener.options.popups || url.startsWith('devtools:')) return;
    void closeTab(this.context.browser.session, targetId);
  }
}
