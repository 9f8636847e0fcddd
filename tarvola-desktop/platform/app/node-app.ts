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
  closeWindows(): Promise<void>;
  stop(): Promise<void>;
}

const externalProtocols = ['http:', 'https:', 'mailto:', 'tel:'];
const quitPatienceMs = 5000;

const patiently = (work: Promise<unknown>, patienceMs = quitPatienceMs) => Promise.race([work, delay(patienceMs)]);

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

  /** With the patience that each deserves. */
  private readonly unfinished = new Map<Promise<unknown>, number | undefined>();
  private lastWork?: () => Promise<void>;
  private lock?: Server;
  private starting?: Promise<void>;
  private isQuitting = false;
  private isExiting = false;
  private shouldRelaunch = false;

  constructor(private readonly lifecycle: Lifecycle) {}

  async requestSingleInstanceLock(): Promise<boolean> {
    this.lock ??= await takeLock(this.userDataFolder, () => {
      // It may still have work to finish, and would leave the user without any window.
      if (this.isQuitting) this.relaunch();
      this.events.emit('second-instance');
      if (process.platform === 'darwin') this.events.emit('activate');
    });
    return this.lock !== undefined;
  }

  async prepare(): Promise<void> {
    if (!(await this.requestSingleInstanceLock())) return;
    const { promise: isUnderWay, resolve } = Promise.withResolvers<void>();
    this.starting = this.lifecycle.start(resolve);
    // Whoever calls `run` learns of a failure.
    await Promise.race([isUnderWay, this.starting]).catch(() => undefined);
  }

  async run(): Promise<void> {
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
      process.on(signal, () => this.events.emit('terminate') || this.quit());
    await (this.starting ??= this.lifecycle.start());
    if (!this.isQuitting) this.events.emit('ready');
  }

  quit(): void {
    if (this.isQuitting || this.isExiting) return;
    this.isQuitting = true;
    const finish = () => Promise.all([...this.unfinished].map(([work, patienceMs]) => patiently(work, patienceMs)));
    void patiently(this.lifecycle.closeWindows())
      .then(finish)
      .finally(() => this.exit(0));
  }

  exit(code: number): void {
    if (this.isExiting) return;
    this.isExiting = true;
    const reportFailure = (error: unknown) => void this.events.emit('failure', error);
    void patiently(this.lifecycle.stop())
      .catch(reportFailure)
      .then(() => this.lastWork && patiently(this.lastWork()))
      .catch(reportFailure)
      .finally(() => {
        this.lock?.close();
        if (this.shouldRelaunch) this.startAgain(() => process.exit(code));
        else process.exit(code);
      });
  }

  relaunch(): void {
    this.shouldRelaunch = true;
  }

  finishBeforeQuit(work: Promise<unknown>, patienceMs?: number): void {
    const settled = work
      .catch((error: unknown) => this.events.emit('failure', error))
      .finally(() => this.unfinished.delete(settled));
    this.unfinished.set(settled, patienceMs);
  }

  setLastWork(work: () => Promise<void>): void {
    this.lastWork = work;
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

  /** A launcher that is waiting for this process starts the next one itself, so that it can wait for that too. */
  private startAgain(done: () => void): void {
    if (process.connected && process.send) {
      process.send('relaunch', done);
      return;
    }
    spawn(process.execPath, [...process.execArgv, ...process.argv.slice(1)], {
      detached: true,
      stdio: 'ignore',
    }).unref();
    done();
  }
}
