import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { existsSync } from 'node:fs';
import { access } from 'node:fs/promises';
import type { Server } from 'node:net';
import { networkInterfaces } from 'node:os';
import { join, resolve, sep } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import type { App, AppEvents } from '../interfaces/app';
import { packageMarker } from '../program-files';
import { takeLock } from './single-instance';
import { folders } from './folders';

export interface Lifecycle {
  /** `onUnderWay` is called when only other processes have work to do. */
  start(onUnderWay?: () => void): Promise<void>;
  /** Those that the user sees. The work that quitting has to finish may need the hidden ones. */
  closeWindows(): Promise<void>;
  stop(): Promise<void>;
}

const externalProtocols = ['http:', 'https:', 'mailto:', 'tel:'];
/** The browser may have stopped answering. */
const browserPatienceMs = 5000;
/** Storing a million events takes about a minute. Only what no longer makes headway takes this long. */
const workPatienceMs = 600_000;

/** Loaded with its first use, because no start needs it. */
async function openOutside(target: string): Promise<void> {
  const { default: open } = await import('open');
  await open(target);
}

export class NodeApp implements App {
  readonly events = new EventEmitter<AppEvents>();
  /** Only a working copy runs from `dist/shell` without the marker. */
  readonly isPackaged =
    existsSync(packageMarker) ||
    (import.meta.filename.endsWith('.js') && !import.meta.dirname.endsWith(sep + join('dist', 'shell')));
  readonly userDataFolder = folders().data;
  readonly logFolder = folders().log;

  private readonly lastWork: (() => Promise<unknown>)[] = [];
  private lock?: Promise<Server | undefined>;
  private starting?: Promise<void>;
  private ending?: Promise<void>;

  constructor(private readonly lifecycle: Lifecycle) {}

  async requestSingleInstanceLock(): Promise<boolean> {
    this.lock ??= takeLock(this.userDataFolder, () => {
      this.events.emit(this.ending ? 'awaited' : 'second-instance');
      return !this.ending;
    });
    return (await this.lock) !== undefined;
  }

  async prepare(): Promise<void> {
    if (!(await this.requestSingleInstanceLock())) return;
    const { promise: isUnderWay, resolve } = Promise.withResolvers<void>();
    this.starting = this.lifecycle.start(resolve);
    // Whoever calls `run` learns of a failure.
    await Promise.race([isUnderWay, this.starting]).catch(() => undefined);
  }

  async run(): Promise<void> {
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => this.quit());
    process.on('uncaughtException', (error) => {
      this.events.emit('crash', error);
      this.quit(1);
    });
    await (this.starting ??= this.lifecycle.start());
    if (!this.ending) this.events.emit('ready');
  }

  quit(exitCode = 0): void {
    this.ending ??= this.end(exitCode);
  }

  beforeQuit(work: () => Promise<unknown>): void {
    this.lastWork.push(work);
  }

  relaunch(): void {
    // A launcher that is waiting for this process starts the next one itself, so that it can wait for that too.
    if (process.connected && process.send) return void process.send('relaunch');
    const options = { detached: true, stdio: 'ignore' } as const;
    spawn(process.execPath, [...process.execArgv, ...process.argv.slice(1)], options).unref();
  }

  isOnline(): boolean {
    return Object.values(networkInterfaces()).some((addresses) => addresses?.some(({ internal }) => !internal));
  }

  async openExternal(address: string): Promise<void> {
    const url = URL.parse(address);
    if (!url || !externalProtocols.includes(url.protocol)) throw new Error(`Not a web or mail address: ${address}`);
    await openOutside(url.href);
  }

  async openPath(path: string): Promise<string> {
    try {
      await access(path);
      await openOutside(resolve(path));
      return '';
    } catch (error) {
      return error instanceof Error ? error.message : String(error);
    }
  }

  private async end(exitCode: number): Promise<void> {
    await this.attempt(this.lifecycle.closeWindows(), browserPatienceMs);
    await Promise.all(this.lastWork.map((work) => this.attempt(work(), workPatienceMs)));
    await this.attempt(this.lifecycle.stop(), browserPatienceMs);
    process.exit(exitCode);
  }

  private async attempt(work: Promise<unknown>, patienceMs: number): Promise<void> {
    const givenUp = delay(patienceMs).then(() => Promise.reject(new Error(`Left unfinished after ${patienceMs} ms`)));
    await Promise.race([work, givenUp]).catch((error: unknown) => this.events.emit('failure', error));
  }
}
