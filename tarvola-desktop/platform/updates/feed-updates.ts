/*
 * Asks a feed for a newer release, downloads its installer into the user data folder and starts it
 * when the process exits. A check has to come first, since it stores the feed and release that the
 * download reads. Failures of both steps reach listeners as events, not as rejections.
 * quitAndInstall only quits; the exit listener set after a complete download does the rest.
 */
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { createWriteStream } from 'node:fs';
import { chmod, mkdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { App } from '../interfaces/app';
import type { UpdateEvents, Updates } from '../interfaces/updates';
import { packageMarker } from '../program-files';
import { checkTrusted, isNewer, parseRelease, type Release } from './feed';

/** No window is open during the check, so a feed that hangs must not be waited for long. */
const checkTimeoutMs = 10_000;
/** The installed version starts when the download falls silent for so long. */
const silenceMs = 20_000;

async function feedAddress(): Promise<string> {
  // A variable that is unset or empty gives way to the marker file. If that cannot be read either,
  // the address is empty and the check finds no update.
  return process.env['TARVOLA_UPDATE_URL'] || (await readFile(packageMarker, 'utf8').catch(() => '')).trim();
}

export class FeedUpdates implements Updates {
  readonly events = new EventEmitter<UpdateEvents>();
  requestHeaders: Record<string, string> = {};

  private found?: { feed: URL; release: Release };

  constructor(private readonly app: Pick<App, 'userDataFolder' | 'quit'>) {}

  async checkForUpdates(installedVersion: string): Promise<void> {
    this.events.emit('checking-for-update');
    try {
      this.found = await this.findUpdate(installedVersion);
    } catch (failure) {
      return this.report(failure);
    }
    this.events.emit(this.found ? 'update-available' : 'update-not-available');
  }

  async downloadUpdate(cancellation: AbortSignal): Promise<void> {
    const folder = join(this.app.userDataFolder, 'update');
    const installer = join(folder, process.platform === 'win32' ? 'installer.exe' : 'installer');
    try {
      await mkdir(folder, { recursive: true });
      await this.fetchInstaller(installer, cancellation);
      // Written without the right to execute, the file gets it only after its checksum has
      // matched.
      await chmod(installer, 0o700);
      // Catches a cancellation that came after the last byte, before the exit listener is set.
      cancellation.throwIfAborted();
    } catch (failure) {
      // Removes a partial or mismatched installer. A failure to remove it must not hide the first
      // one.
      await rm(installer, { force: true }).catch(() => undefined);
      return cancellation.aborted ? void this.events.emit('update-cancelled') : this.report(failure);
    }
    // The installer replaces this program, so it starts at the very end.
    process.once('exit', () => spawn(installer, ['--start-application'], { detached: true, stdio: 'ignore' }).unref());
    this.events.emit('download-progress', { percent: 100 });
    this.events.emit('update-downloaded');
  }

  quitAndInstall(): void {
    this.app.quit();
  }

  private async findUpdate(installedVersion: string) {
    const address = await feedAddress();
    if (!address) return undefined;
    checkTrusted(address);
    const feed = new URL(address);
    const response = await this.get(feed, feed, AbortSignal.timeout(checkTimeoutMs));
    // Redirects may have led elsewhere, so the final address is checked as well.
    checkTrusted(response.url);
    // This status has no body, so parsing it as JSON would fail.
    if (response.status === 204) return undefined;
    const release = parseRelease(await response.json());
    return isNewer(release.version, installedVersion) ? { feed, release } : undefined;
  }

  private async fetchInstaller(path: string, cancellation: AbortSignal): Promise<void> {
    if (!this.found) throw new Error('No update has been found.');
    const { events } = this;
    const { feed, release } = this.found;
    const silence = new AbortController();
    // Starts before the request, so it also limits the wait for the first byte. Each chunk
    // restarts it, which lets a slow download take far longer than 20 seconds in all.
    const timer = setTimeout(() => silence.abort(new Error('The update has stopped arriving.')), silenceMs).unref();
    const signal = AbortSignal.any([cancellation, silence.signal]);
    // The release may name its installer relative to the feed's address.
    const { body, headers } = await this.get(new URL(release.url, feed), feed, signal);
    // A missing header becomes 0, and then no progress is reported along the way.
    const size = Number(headers.get('content-length'));
    const hash = createHash('sha256');

    async function* measuredChunks() {
      let received = 0;
      for await (const chunk of body ?? []) {
        timer.refresh();
        hash.update(chunk);
        received += chunk.length;
        // 512 of 1000 bytes give 51. The cap leaves 100 to downloadUpdate, which sends it once the
        // checksum has matched.
        if (size > 0) events.emit('download-progress', { percent: Math.min(99, Math.floor((received * 100) / size)) });
        yield chunk;
      }
    }

    await pipeline(measuredChunks, createWriteStream(path, { mode: 0o600 }));
    clearTimeout(timer);
    // The hash took in the same chunks that were written, so it is complete only when the pipeline
    // has ended.
    if (hash.digest('hex') !== release.sha256) throw new Error("The update does not match the feed's checksum.");
  }

  private async get(url: URL, feed: URL, signal: AbortSignal): Promise<Response> {
    // The request headers are meant for the feed's origin, so an installer kept on another one is
    // fetched without them.
    const response = await fetch(url, { headers: url.origin === feed.origin ? this.requestHeaders : {}, signal });
    if (!response.ok) throw new Error(`${url.pathname} was answered with status ${response.status}.`);
    return response;
  }

  private report(failure: unknown): void {
    this.events.emit('error', failure instanceof Error ? failure.message : String(failure));
  }
}
