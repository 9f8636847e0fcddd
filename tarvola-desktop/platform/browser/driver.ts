import { spawnSync } from 'node:child_process';
import { setTimeout as delay } from 'node:timers/promises';
import type { Browser as Driver, CDPSession } from 'puppeteer-core';

export interface Tab {
  targetId: string;
  session: CDPSession;
  close(): Promise<void>;
}

const launchAttempts = 8;
const closeTimeLimit = 3000;
const refusalTimeLimit = 5000;

const messageOf = (cause: unknown) => (cause instanceof Error ? cause.message : String(cause));

/** What the browser says as it refuses to start, which the driver keeps to itself. It ends with our ends of its pipes. */
function refusalOf(program: string, args: string[]): string {
  const { stderr } = spawnSync(program, args, {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    encoding: 'utf8',
    timeout: refusalTimeLimit,
    killSignal: 'SIGKILL',
  });
  return stderr?.trim() ?? '';
}

export async function startDriver(executablePath: string, args: string[], onSpawn?: () => void): Promise<Driver> {
  const { launch } = await import('puppeteer-core');
  for (let attempt = 1; ; attempt++) {
    try {
      const launching = launch({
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
      // The driver spawns the process before it first waits for anything.
      if (onSpawn) setImmediate(onSpawn);
      return await launching;
    } catch (cause) {
      // The browser of a shell that was just killed may still hold the profile.
      if (attempt === launchAttempts) {
        const reasons = `${messageOf(cause)}\n${refusalOf(executablePath, args)}`.trim();
        throw new Error(`The browser ${executablePath} could not be started: ${reasons}`, { cause });
      }
      await delay(500 * attempt);
    }
  }
}

/**
 * Answers when the page has really gone, which is later than the browser's own answer. One that had gone counts too. The
 * browser forgets a request that a new page overtakes, so it is asked until then.
 */
export async function closeTab(browser: CDPSession, targetId: string): Promise<void> {
  const deadline = Date.now() + closeTimeLimit;
  try {
    while (Date.now() < deadline) {
      await browser.send('Target.closeTarget', { targetId });
      await delay(20);
    }
  } catch {
    // The browser knows the tab no longer.
  }
}

export async function attach(browser: CDPSession, targetId: string): Promise<Tab> {
  const { targetInfo } = await browser.send('Target.getTargetInfo', { targetId });
  const session = await browser.connection()?.createSession(targetInfo);
  if (!session) throw new Error('The browser has ended');
  return { targetId, session, close: () => closeTab(browser, targetId) };
}
