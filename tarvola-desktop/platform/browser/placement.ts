import type { CDPSession, Protocol } from 'puppeteer-core';
import type { Rectangle, Size } from '../interfaces/windows';

const samplingMs = 200;

/** On Linux the window manager draws the title bar above a window's bounds, where it must not leave the screen. */
const titleBarHeight = process.platform === 'linux' ? 36 : 0;

export function centred(size: Size, area: Rectangle): Rectangle {
  const width = Math.min(size.width, area.width);
  const height = Math.min(size.height, area.height - titleBarHeight);
  return {
    x: area.x + (area.width - width) / 2,
    y: area.y + (area.height + titleBarHeight - height) / 2,
    width,
    height,
  };
}

/** Such a window is maximised: only the window manager knows how high its title bar is. */
export const isWhole = ({ width, height }: Size, area: Size) =>
  width >= area.width && height >= area.height - titleBarHeight;

/** Where a visible window is. The browser reports no moves and forgets a closed window, so the bounds are sampled. */
export class Placement {
  normalBounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  isMaximized = false;
  private window?: { session: CDPSession; windowId: number };
  private timer?: NodeJS.Timeout;
  private isStopped = false;

  async start(session: CDPSession, targetId: string, bounds: Rectangle | undefined, maximized = false): Promise<void> {
    const found = await session.send('Browser.getWindowForTarget', { targetId });
    this.window = { session, windowId: found.windowId };
    if (bounds) {
      this.normalBounds = bounds;
      const { x, y, width, height } = bounds;
      if (found.bounds.windowState !== 'normal') await this.set({ windowState: 'normal' });
      await this.set({ left: Math.round(x), top: Math.round(y), width: Math.round(width), height: Math.round(height) });
    }
    this.isMaximized = maximized;
    if (maximized) await this.set({ windowState: 'maximized' });
    if (!this.isStopped) this.timer = setInterval(() => this.sample().catch(() => undefined), samplingMs).unref();
  }

  stop(): void {
    this.isStopped = true;
    clearInterval(this.timer);
  }

  async restore(): Promise<void> {
    if ((await this.get())?.windowState === 'minimized') await this.set({ windowState: 'normal' });
  }

  async resize({ width, height }: Size): Promise<void> {
    await this.set({ width: Math.round(width), height: Math.round(height) });
  }

  private async sample(): Promise<void> {
    const { windowState, left: x = 0, top: y = 0, width = 0, height = 0 } = (await this.get()) ?? {};
    if (windowState === 'normal') this.normalBounds = { x, y, width, height };
    if (windowState === 'normal' || windowState === 'maximized') this.isMaximized = windowState === 'maximized';
  }

  private async get(): Promise<Protocol.Browser.Bounds | undefined> {
    return (await this.window?.session.send('Browser.getWindowBounds', { windowId: this.window.windowId }))?.bounds;
  }

  private async set(bounds: Protocol.Browser.Bounds): Promise<void> {
    await this.window?.session.send('Browser.setWindowBounds', { windowId: this.window.windowId, bounds });
  }
}
