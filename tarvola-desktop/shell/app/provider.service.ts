import { filterFor } from '#desktop/platform/dialogs/file-filter';
import { Platform } from '#desktop/platform/platform';
import type { LogLevel, Provider } from '#desktop/support/provider';
import { WindowService } from '../windows/window.service';
import { AppService } from './app.service';

/** The hooks through which the libraries reach the shell. */
export class ProviderService implements Provider {
  readonly isAdmin = false;
  readonly isMobile = false;
  readonly isShareService = false;
  readonly secureStorage = Platform.secureStorage;
  readonly api = { cancel: () => undefined, Misc: {} };
  readonly app = {
    quit: () => AppService.quit(),
    start: () => AppService.start(),
    restart: () => AppService.restart(),
    isWin: () => AppService.isWin(),
  };

  get driverPath(): string {
    return AppService.appConfig.driverPath;
  }

  switchToOffline(): void {
    AppService.switchToOffline();
  }

  send(key: string, channel: string, ...args: unknown[]): void {
    AppService.send(key, channel, ...args);
  }

  /** Bypasses the send log, whose own line would be forwarded in turn. */
  onLog(message: string, level?: LogLevel): void {
    WindowService.send('app.onLog', message, level);
  }

  selectDir(title = 'Select Directory') {
    return Platform.dialogs.openFolder({ title, parent: WindowService.tarvola });
  }

  selectFiles(extensions: string[], title = 'Select Files') {
    return Platform.dialogs.openFiles({ title, parent: WindowService.tarvola, filter: { name: 'Allowed Files', extensions } });
  }

  selectSavePath(fileName: string, title = 'Save File') {
    return Platform.dialogs.save({ title, parent: WindowService.tarvola, defaultPath: fileName, filter: filterFor(fileName) });
  }

  getUserPassword(): string {
    return '';
  }

  getLoginDto(): undefined {
    return undefined;
  }

  loadFetchWindow() {
    return WindowService.loadFetchWindow();
  }
}
