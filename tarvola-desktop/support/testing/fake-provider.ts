/*
 * Implements the shell's interface with plain fields that a test sets before it runs the code.
 * Whatever would go to a page ends up in `notifications`, log messages and the offline switch
 * included, while application control ends up in `appCalls`. The cloud and device clients are the
 * real ones, so they are not simulated here.
 */
import type { LoginDto } from '#common/records/account/auth';
import type { LogMessageType } from '#common/records/desktop';
import { providerDevices } from '#desktop/hardware/provider-devices';
import { providerApi } from '#desktop/sync/provider-api';
import { Lib } from '../lib';
import type { FetchWindow, Provider } from '../provider';

/** Stands in for the shell: records what the libraries ask of it, and answers with what the test has set. */
export class FakeProvider implements Provider {
  isAdmin = false;
  isMobile = false;
  isShareService = false;
  driverPath = '';
  /** The real clients; `ApiService.set` points them at a server. */
  api = providerApi;
  devices = providerDevices;

  loginDto?: LoginDto;
  fetchWindow?: FetchWindow;
  isWindows = false;
  /** What the user picks in the dialogs; a dialog without an entry is cancelled. */
  choices: { dir?: string; files?: string[]; savePath?: string } = {};

  readonly notifications: { channel: string; args: unknown[] }[] = [];
  readonly appCalls: string[] = [];

  hasSecureStorage = true;
  readonly secureStorage = {
    // Read at each call, so a test can change the field at any time.
    isAvailable: async () => this.hasSecureStorage,
    // Makes recognizable bytes and no real encryption: "ab" becomes "sealed:6162".
    encrypt: async (text: string) => Buffer.from(`sealed:${Buffer.from(text).toString('hex')}`),
    decrypt: async (bytes: Uint8Array) => {
      // Hex digits contain no colon, so the split yields just the mark and the digits. Bytes
      // without the mark fail, as the interface demands.
      const [mark, digits] = Buffer.from(bytes).toString().split(':');
      if (mark !== 'sealed') throw new Error('not made by this storage');
      return Buffer.from(digits, 'hex').toString();
    },
  };

  readonly app = {
    quit: () => void this.appCalls.push('quit'),
    start: () => void this.appCalls.push('start'),
    restart: () => void this.appCalls.push('restart'),
    isWin: () => this.isWindows,
  };

  switchToOffline(): void {
    // `Lib.offline` is shared with the libraries, so a second call adds no notification.
    if (Lib.offline) return;
    Lib.offline = true;
    this.send('app', 'onSwitchToOffline');
  }

  send(key: string, channel: string, ...args: unknown[]): void {
    // Key and channel are joined, so a log message appears under "app.onLog".
    this.notifications.push({ channel: `${key}.${channel}`, args });
  }

  onLog(message: string, type?: LogMessageType): void {
    this.send('app', 'onLog', message, type);
  }

  async selectDir(): Promise<string | undefined> {
    return this.choices.dir;
  }

  async selectFiles(): Promise<string[]> {
    return this.choices.files ?? [];
  }

  async selectSavePath(): Promise<string | undefined> {
    return this.choices.savePath;
  }

  getUserPassword(): string {
    return this.loginDto?.password ?? '';
  }

  getLoginDto(): LoginDto | undefined {
    return this.loginDto;
  }

  async loadFetchWindow(): Promise<FetchWindow | undefined> {
    return this.fetchWindow;
  }
}
