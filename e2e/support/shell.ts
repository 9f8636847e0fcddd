import { chromium, type Browser, type Page } from '@playwright/test';
import { fork, spawn, type ChildProcess } from 'node:child_process';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { WAIT_LIMIT } from '#common/testing/limits';
import { isOwnAddress } from '#desktop/platform/origin';
import { root, shellFolder } from '../../scripts/build/paths';
import { freePort } from '../../scripts/launch/free-port';
import { hasEnded, processesMentioning, stopProcess, waitFor } from './processes';
import type { Session } from './session';

export interface ShellOptions {
  /** A main script in the program folder. */
  script?: string;
  /** A command for a terminal, in which it then runs instead of the script. `stop('SIGKILL')` closes that terminal. */
  terminal?: string;
  environment?: Record<string, string>;
}

/** The shell as a process of its own, with Playwright attached to its browser. */
export class Shell {
  /** Everything that the process has printed. */
  output = '';
  /** Console errors and uncaught exceptions of its pages. */
  readonly pageErrors: string[] = [];
  readonly process: ChildProcess;
  /** Of the browser to which Playwright is attached. */
  debugPort?: number;
  private browser?: Browser;

  constructor(
    private readonly session: Session,
    { script = 'main.js', terminal, environment }: ShellOptions = {},
  ) {
    const env = { ...session.environment, ...environment };
    this.process = terminal
      ? spawn('script', ['--quiet', '--flush', '--command', terminal, '/dev/null'], { cwd: root, env })
      : fork(join(shellFolder, script), {
          execArgv: ['--enable-source-maps'],
          env,
          silent: true,
          serialization: 'advanced',
        });
    for (const stream of [this.process.stdout, this.process.stderr])
      stream?.on('data', (text) => (this.output += text));
  }

  static async start(session: Session, options: ShellOptions = {}): Promise<Shell> {
    const port = await freePort();
    const shell = new Shell(session, {
      ...options,
      environment: { ...options.environment, TARVOLA_DEBUG_PORT: `${port}` },
    });
    try {
      await shell.attach(port);
      return shell;
    } catch (error) {
      await shell.stop();
      throw error;
    }
  }

  get pages(): Page[] {
    return this.browser?.contexts()[0]?.pages() ?? [];
  }

  /** Waits for a window whose address holds the text, or passes the test. */
  async window(address: string | ((url: string) => boolean)): Promise<Page> {
    const matches = typeof address === 'string' ? (url: string) => url.includes(address) : address;
    const page = await this.whileRunning(`the window ${address}`, () => this.pages.find((open) => matches(open.url())));
    await page.waitForLoadState();
    return page;
  }

  /** The window with the web application; the shell's own pages have paths that begin with "_". */
  mainWindow(): Promise<Page> {
    return this.window((url) => isOwnAddress(url) && !new URL(url).pathname.startsWith('/_'));
  }

  /** Answers the open, folder or save dialog with absolute paths, or cancels it when given none. */
  async answerFileDialog(...paths: string[]): Promise<{ title: string; suggestedName: string }> {
    const dialog = await this.window('/fileDialog/');
    const name = dialog.getByLabel('Name');
    await name.click();
    const shown = { title: await dialog.title(), suggestedName: await name.inputValue() };
    await name.fill(paths.length > 1 ? paths.map((path) => `"${path}"`).join(' ') : paths.join());
    const closed = dialog.waitForEvent('close');
    // The window may be gone before the click is acknowledged.
    await Promise.all([closed, dialog.click(paths.length > 0 ? '#confirm' : '#cancel').catch(() => closed)]);
    return shown;
  }

  /** The browser that holds the hidden Bluetooth page; a simulated adapter belongs in this one. */
  async bluetoothBrowser(): Promise<Browser> {
    const port = await this.whileRunning('the Bluetooth browser', async () => {
      const file = join(this.session.home, 'tarvola', 'browser-headless', 'DevToolsActivePort');
      return Number.parseInt(await readFile(file, 'utf8').catch(() => ''));
    });
    return chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
  }

  /** Ends the browser as its crash would, or the end of the desktop session. The shell is left to notice that. */
  killBrowser(): void {
    const folder = join(this.session.home, 'tarvola', 'browser');
    for (const id of processesMentioning(`--user-data-dir=${folder}`)) process.kill(Number(id), 'SIGKILL');
  }

  /** What the shell notices of the end of its terminal: nothing takes its output any more, and it is asked to end. */
  hangUp(): void {
    for (const stream of [this.process.stdout, this.process.stderr]) stream?.destroy();
    this.process.kill('SIGHUP');
  }

  /** Quits as a user would, or with "SIGKILL" as a crash would. */
  stop(signal?: NodeJS.Signals): Promise<void> {
    return stopProcess(this.process, signal);
  }

  /** Connects to the browser, whose debugging port the shell was told to open. */
  async attach(port: number): Promise<void> {
    this.debugPort = port;
    const address = `http://127.0.0.1:${port}`;
    await this.whileRunning('the browser', () => fetch(`${address}/json/version`).catch(() => undefined));
    // With its defaults Playwright would take the downloads away from the shell.
    this.browser = await chromium.connectOverCDP(address, { noDefaults: true });
    const [context] = this.browser.contexts();
    context?.setDefaultTimeout(WAIT_LIMIT);
    context?.on('weberror', (error) => this.pageErrors.push(error.error().stack ?? String(error.error())));
    context?.on('console', (message) => {
      if (message.type() === 'error') this.pageErrors.push(`${message.text()} (${message.location().url})`);
    });
  }

  private async whileRunning<Value>(
    what: string,
    ask: () => Value | undefined | Promise<Value | undefined>,
  ): Promise<Value> {
    try {
      return await waitFor<Value>(what, () => {
        if (hasEnded(this.process)) throw new Error(`The shell ended while waiting for ${what}`);
        return ask();
      });
    } catch (cause) {
      const windows = this.pages.map((page) => page.url()).join(', ');
      throw new Error(`${String(cause)}\nOpen windows: ${windows}\n${this.output}`, { cause });
    }
  }
}
