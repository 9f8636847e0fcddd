/*
 * Gives library code one object through which it reaches the windows, the dialogs, the login and
 * the app, by passing each call on to the service in charge. Login data and configuration are not
 * copied here but read from their services at the time of the call, so a change of user shows at
 * once.
 */
import type { EventSender } from '#common/channel/api';
import type { LogMessageType } from '#common/records/desktop';
import { providerDevices } from '#desktop/hardware/provider-devices';
import { Platform } from '#desktop/platform/platform';
import type { Provider } from '#desktop/support/provider';
import { providerApi } from '#desktop/sync/provider-api';
import { AuthService } from '../auth/auth.service';
import { DataService } from '../data/data.service';
import { WindowService } from '../windows/window.service';
import { AppService } from './app.service';

/** The hooks through which the libraries reach the shell. */
export class ProviderService implements Provider {
  readonly isAdmin = false;
  readonly isMobile = false;
  readonly isShareService = false;
  readonly secureStorage = Platform.secureStorage;
  readonly api = providerApi;
  readonly devices = providerDevices;
  readonly app = {
    quit: () => AppService.quit(),
    start: () => AppService.start(),
    restart: () => AppService.restart(),
    isWin: () => AppService.isWin(),
  };

  /**
   * A getter, so that the configuration is read on access and not when this object is built.
   */
  get driverPath(): string {
    return AppService.appConfig.driverPath;
  }

  switchToOffline(): void {
    AppService.switchToOffline();
  }

  /**
   * An arrow function in a field needs no receiver, so it can be handed on by itself.
   */
  readonly send: EventSender = (key, event, ...args) => AppService.send(key, event, ...args);

  /** Bypasses the send log, whose own line would be forwarded in turn. */
  onLog(message: string, type?: LogMessageType): void {
    WindowService.send('app.onLog', message, type);
  }

  selectDir(title?: string) {
    return DataService.selectDir(title);
  }

  selectFiles(extensions: string[], title?: string) {
    return DataService.selectFiles(extensions, title);
  }

  selectSavePath(fileName: string, title?: string) {
    return DataService.selectSavePath(fileName, title);
  }

  /**
   * Without a login this gives an empty string, while getLoginDto gives undefined.
   */
  getUserPassword(): string {
    return AuthService.loginDto?.password ?? '';
  }

  getLoginDto() {
    return AuthService.loginDto;
  }

  loadFetchWindow() {
    return WindowService.loadFetchWindow();
  }
}
