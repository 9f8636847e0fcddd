import type { EventSender } from '#common/channel/api';
import type { LogMessageType } from '#common/records/desktop';
import { filterFor } from '#desktop/platform/dialogs/file-filter';
import { Platform } from '#desktop/platform/platform';
import type { Provider } from '#desktop/support/provider';
import { providerApi } from '#desktop/sync/provider-api';
import { WindowService } from '../windows/window.service';
import { AppService } from './app.service';

/** The hooks through which the libraries reach the shell. */
export class ProviderService implements Provider {
  readonly isAdmin = false;
  readonly isMobile = false;
  readonly isShareService = false;
  readonly secureStorage = Platform.secureStorage;
  readonly api = providerApi;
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

  readonly send: EventSender = (key, event, ...args) => AppService.send(key, event, ...args);

  /** Bypasses the send log, whose own line would be forwarded in turn. */
  onLog(message: string, type?: LogMessageType): void {
    WindowService.send('app.onLog', message, type);
  }

  selectDir(title = 'Select Directory') {
    return Platform.dialogs.openFolder({ title, parent: WindowService.tarvola });
  }

  selectFiles(extensions: string[], title = 'Select Files') {
    return Platform.dialogs.openFiles({
      title,
      parent: WindowService.tarvola,
      filter: { name: 'Allowed Files', extensions },
    });
  }

  selectSavePath(fileName: string, title = 'Save File') {
    return Platform.dialogs.save({
      title,
      parent: WindowService.tarvola,
      defaultPath: fileName,
      filter: filterFor(fileName),
    });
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
