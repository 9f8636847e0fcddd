import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import type { Browser as Driver, CDPSession, Protocol } from 'puppeteer-core';
import type { App } from '../interfaces/app';
import { applicationHost } from '../origin';
import { findBrowser } from './find-browser';
import { launchArguments, prepareProfile, profileArguments } from './profile';

export interface Tab {
  targetId: string;
  session: CDPSession;
}

const launchAttempts = 5;
const windowPatienceMs = 60_000;

/** The browser process. It ends by itself when our end of its pipe closes, however this process ended. */
export class Browser {
  /** An empty hidden page that lasts as long as the browser. */
  anchor?: Tab;
  private running?: { driver: Driver; session: CDPSession; program: string; profile: string };

  /** The session of the browser as a whole. */
  get session(): CDPSession {
    return this.started.session;
  }

  private get started() {
    if (!this.running) throw new Error('The browser has not been started');
    return this.running;
  }

  async launch({ userDataFolder, isPackaged }: App, pagePort: number): Promise<void> {
    const program = findBrowser();
    const profile = join(userDataFolder, 'browser');
    await prepareProfile(profile);
    const debugPort = isPackaged ? undefined : process.env['TARVOLA_DEBUG_PORT'];
    const driver = await this.startDriver(
      program,
      launchArguments(profile, `MAP ${applicationHost} 127.0.0.1:${pagePort}`, debugPort),
    );
    this.running = { driver, session: await driver.target().createCDPSession(), program, profile };
    await this.session.send('Target.setDiscoverTargets', { discover: true });

    // The browser makes a hidden page only while it has some other page. A minimised window serves for the first one,
    // which then stays for all later ones.
    const { targetId } = await this.session.send('Target.createTarget', {
      url: 'about:blank',
      newWindow: true,
      background: true,
      windowState: 'minimized',
    });
    this.anchor = await this.openHidden();
    await this.closeTab(targetId);
  }

  onEnd(listener: () => void): void {
    this.started.driver.once('disconnected', listener);
  }

  async close(): Promise<void> {
    await this.running?.driver.close().catch(() => undefined);
  }

  async openHidden(): Promise<Tab> {
    const { targetId } = await this.session.send('Target.createTarget', {
      url: 'about:blank',
      hidden: true,
      background: true,
    });
    const { targetInfo } = await this.session.send('Target.getTargetInfo', { targetId });
    return this.attach(targetInfo);
  }

  /** The protocol cannot open a window without tabs; a second start of the browser hands one to the first. */
  async openWindow(address: string): Promise<Tab> {
    const { program, profile } = this.started;
    const marked = `${address}?${randomUUID()}`;
    const found = Promise.withResolvers<Protocol.Target.TargetInfo>();
    const look = ({ targetInfo }: Protocol.Target.TargetCreatedEvent) => {
      if (targetInfo.type === 'page' && targetInfo.url === marked) found.resolve(targetInfo);
    };
    const timer = setTimeout(() => found.reject(new Error('The browser opened no window')), windowPatienceMs);
    this.session.on('Target.targetCreated', look).on('Target.targetInfoChanged', look);
    spawn(program, [...profileArguments(profile), `--app=${marked}`], { stdio: 'ignore' }).on('error', found.reject);
    try {
      return await this.attach(await found.promise);
    } finally {
      clearTimeout(timer);
      this.session.off('Target.targetCreated', look).off('Target.targetInfoChanged', look);
    }
  }

  /** A tab that has gone already counts as closed. */
  async closeTab(targetId: string): Promise<void> {
    await this.session.send('Target.closeTarget', { targetId }).catch(() => undefined);
  }

  private async attach(target: Protocol.Target.TargetInfo): Promise<Tab> {
    const session = await this.session.connection()?.createSession(target);
    if (!session) throw new Error('The browser has ended');
    return { targetId: target.targetId, session };
  }

  private async startDriver(executablePath: string, args: string[]): Promise<Driver> {
    const { launch } = await import('puppeteer-core');
    for (let attempt = 1; ; attempt++) {
      try {
        return await launch({
          executablePath,
          args,
          ignoreDefaultArgs: true,
          headless: false,
          pipe: true,
          waitForInitialPage: false,
          defaultViewport: null,
          handleSIGINT: false,
          handleSIGTERM: false,
          handleSIGHUP: false,
          // Each window attaches a session of its own and enables only what it needs.
          targetFilter: (target) => target.type() === 'browser',
        });
      } catch (error) {
        // The browser of a shell that was just killed may still hold the profile.
        if (attempt === launchAttempts)
          throw new Error(`The browser ${executablePath} could not be started.`, { cause: error });
        await delay(500 * attempt);
      }
    }
  }
}
