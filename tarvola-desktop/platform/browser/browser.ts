import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { realpath } from 'node:fs/promises';
import type { Browser as Driver, CDPSession, Protocol } from 'puppeteer-core';
import type { App } from '../interfaces/app';
import { applicationHost } from '../origin';
import { attach, closeTab, startDriver, type Tab } from './driver';
import { findBrowser, isSnap } from './find-browser';
import { launchArguments, prepareProfile, profileArguments, profileFolder } from './profile';

const windowPatienceMs = 60_000;

/** The browser process. It ends by itself when our end of its pipe closes, however this process ended. */
export class Browser {
  /** An empty hidden page that lasts as long as the browser. */
  anchor?: Tab;
  /** The first page for `openHidden`, whose process takes long to start. */
  private ahead?: Promise<Tab>;
  private running?: {
    driver: Driver;
    session: CDPSession;
    program: string;
    profile: string;
    hostRule: string;
    debugPort?: string;
  };

  /** The session of the browser as a whole. */
  get session(): CDPSession {
    return this.started.session;
  }

  private get started() {
    if (!this.running) throw new Error('The browser has not been started');
    return this.running;
  }

  async launch({ userDataFolder, isPackaged }: App, pagePort: number, onSpawn?: () => void): Promise<void> {
    const program = findBrowser();
    const profile = profileFolder(userDataFolder);
    await prepareProfile(profile);
    const debugPort = isPackaged ? undefined : process.env['TARVOLA_DEBUG_PORT'];
    const hostRule = `MAP ${applicationHost} 127.0.0.1:${pagePort}`;
    const driver = await startDriver(program, launchArguments(profile, hostRule, debugPort), onSpawn);
    this.running = { driver, session: await driver.target().createCDPSession(), program, profile, hostRule, debugPort };
    await this.session.send('Target.setDiscoverTargets', { discover: true });

    // The browser makes a hidden page only while it has some other page. A minimised window serves for the first one,
    // which then stays for all later ones.
    const { targetId } = await this.session.send('Target.createTarget', {
      url: 'about:blank',
      newWindow: true,
      background: true,
      windowState: 'minimized',
    });
    this.ahead = this.createPrivate();
    this.ahead.catch(() => undefined);
    this.anchor = await this.createHidden();
    void closeTab(this.session, targetId);
  }

  onEnd(listener: () => void): void {
    this.started.driver.once('disconnected', listener);
  }

  async close(): Promise<void> {
    await this.running?.driver.close().catch(() => undefined);
  }

  openHidden(): Promise<Tab> {
    const tab = this.ahead ?? this.createPrivate();
    this.ahead = undefined;
    return tab;
  }

  /**
   * A hidden page gets no device chooser, and in a window the chooser would be seen. So such a page gets a headless
   * browser of its own. Its debugging port, if any, is a free one, named in the profile's `DevToolsActivePort`.
   */
  async openHeadless(onEnd: () => void): Promise<Tab> {
    const { program, profile, hostRule, debugPort } = this.started;
    const driver = await startDriver(program, [
      '--headless',
      ...launchArguments(`${profile}-headless`, hostRule, debugPort && '0'),
    ]);
    driver.once('disconnected', onEnd);
    const session = await driver.target().createCDPSession();
    const { targetId } = await session.send('Target.createTarget', { url: 'about:blank' });
    return { ...(await attach(session, targetId)), close: () => driver.close().catch(() => undefined) };
  }

  /**
   * The protocol cannot open a window without tabs; a second start of the browser hands one to the first. What a private
   * window stores is gone once it has closed.
   */
  async openWindow(address: string, isPrivate = false): Promise<Tab> {
    const program = await this.ownProgram();
    const marked = `${address}?${randomUUID()}`;
    const found = Promise.withResolvers<Protocol.Target.TargetInfo>();
    const look = ({ targetInfo }: Protocol.Target.TargetCreatedEvent) => {
      if (targetInfo.type === 'page' && targetInfo.url === marked) found.resolve(targetInfo);
    };
    const timer = setTimeout(() => found.reject(new Error('The browser opened no window')), windowPatienceMs);
    this.session.on('Target.targetCreated', look).on('Target.targetInfoChanged', look);
    // Should we be killed just now, this start would find no browser, become one, and keep every later start from the
    // profile. With a pipe of its own it ends with us, like the first.
    const mode = isPrivate ? ['--incognito', '--inprivate'] : [];
    const args = [...profileArguments(this.started.profile), '--remote-debugging-pipe', ...mode, `--app=${marked}`];
    spawn(program, args, {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    }).on('error', found.reject);
    try {
      return await attach(this.session, (await found.promise).targetId);
    } finally {
      clearTimeout(timer);
      this.session.off('Target.targetCreated', look).off('Target.targetInfoChanged', look);
    }
  }

  /**
   * The file that runs as the browser. Linux packages put a script before it, which takes as long as the hand-over itself.
   * A snap starts only by its own.
   */
  private async ownProgram(): Promise<string> {
    const { driver, program } = this.started;
    if (process.platform !== 'linux' || isSnap(program)) return program;
    const { processInfo } = await this.session.send('SystemInfo.getProcessInfo');
    const pid = driver.process()?.pid;
    const isOurs = processInfo.some(({ type, id }) => type === 'browser' && id === pid);
    return isOurs ? realpath(`/proc/${pid}/exe`).catch(() => program) : program;
  }

  /** The page shares no connection with any other page (see `onSingleUseConnection`). */
  private async createPrivate(): Promise<Tab> {
    const { browserContextId } = await this.session.send('Target.createBrowserContext');
    const tab = await this.createHidden(browserContextId);
    const close = async () => {
      await tab.close();
      await this.session.send('Target.disposeBrowserContext', { browserContextId }).catch(() => undefined);
    };
    return { ...tab, close };
  }

  private async createHidden(browserContextId?: string): Promise<Tab> {
    const { targetId } = await this.session.send('Target.createTarget', {
      url: 'about:blank',
      browserContextId,
      hidden: true,
      background: true,
    });
    return attach(this.session, targetId);
  }
}
