import type { LogConfig } from '../config/config';
import { FileUtil } from '../file.util';
import { Lib } from '../lib';

/** In the order in which an issue report attaches them. */
const logKinds = ['interop', 'request', 'ipc', 'crash', 'all', 'deadReckoning'] as const;
export type LogKind = (typeof logKinds)[number];

export interface LogExcerpt {
  filename: string;
  content: Buffer;
  contentType: string;
}

const repeatWindow = 5000;
const excerptBytes = 512_000;
/** Pages poll this channel slowly but for hours, so its repeats collapse however far apart they are. */
const polledChannel = 'app.getMissingDrivers';

const currentName = (kind: LogKind) => `${kind}.log.txt`;
const oldName = (kind: LogKind) => `${kind}.log.old.txt`;

/** Two request lines count as the same when they name the same channel. */
const identity = (message: string) => (message.startsWith('invoke:') ? message.split(' ', 2).join(' ') : message);

/** The log folder: one current and one old file for each kind. */
export class LogFiles {
  private readonly lastLines = new Map<LogKind, { message: string; time: number }>();

  constructor(
    private readonly folder: string,
    private readonly settings: LogConfig['localLog'],
  ) {}

  append(kind: LogKind, message: string): void {
    if (!this.settings.enabled) return;
    const time = Date.now();
    const text = this.isRepeat(kind, message, time)
      ? '+'
      : `\n${new Date(time).toISOString()}-${Lib.userEmail}-${message}`;
    this.lastLines.set(kind, { message, time });
    try {
      FileUtil.append(this.folder, currentName(kind), text);
      if (FileUtil.size(this.folder, currentName(kind)) > this.settings.sizeLimitMB * 1_000_000) {
        FileUtil.rename(this.folder, currentName(kind), oldName(kind));
        this.lastLines.delete(kind);
      }
    } catch {
      // A full disk or a missing folder loses the line; it must never fail the caller.
    }
  }

  /** The newest part of every kind that has any content. */
  excerpts(): LogExcerpt[] {
    return logKinds.flatMap((kind) => {
      const current = this.tail(currentName(kind), excerptBytes);
      const content = Buffer.concat([this.tail(oldName(kind), excerptBytes - current.length), current]);
      return content.length > 0 ? [{ filename: currentName(kind), content, contentType: 'text/plain' }] : [];
    });
  }

  private isRepeat(kind: LogKind, message: string, time: number): boolean {
    const last = this.lastLines.get(kind);
    if (!last) return false;
    const isClose = time - last.time < repeatWindow || message.includes(polledChannel);
    return isClose && identity(message) === identity(last.message);
  }

  private tail(name: string, limit: number): Buffer {
    const size = FileUtil.size(this.folder, name);
    const count = Math.min(size, limit);
    return count > 0 ? FileUtil.read(this.folder, name, size - count, count) : Buffer.alloc(0);
  }
}
