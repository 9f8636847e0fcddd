import type { EventArguments, EventKey, EventName } from '#common/channel/api';
import { keyChannel } from '#common/channel/define-schema';
import { ErrorEnum } from '#common/error.enum';
import type { TokenDto } from '#common/records/account/auth';
import type { SuccessResult } from '#common/records/result';
import { EventDao } from '#desktop/database/dao/event.dao';
import { LibService } from '#desktop/database/lib.service';
import { ConnectionService } from '#desktop/hardware/connections/connection.service';
import { DeadReckoningDao } from '#desktop/motion/dead-reckoning/dead-reckoning.dao';
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { MotionHardware } from '#desktop/motion/store/motion.hardware';
import { Platform } from '#desktop/platform/platform';
import { CatchUtil } from '#desktop/support/catch.util';
import type { Config } from '#desktop/support/config/config';
import { ProgressTitleEnum } from '#desktop/support/enums/progress.enum';
import { isOutdatedLogin } from '#desktop/support/failures/online-test';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { ApiService } from '#desktop/sync/rest/api.service';
import { SyncService } from '#desktop/sync/sync.service';
import { ChangeOrder } from '#desktop/sync/upload/change-order';
import { AuthService } from '../auth/auth.service';
import { DataService } from '../data/data.service';
import { DatabaseSwitch } from '../data/database-switch';
import { DriverService } from '../drivers/driver.service';
import { HandleService } from '../handlers/handle.service';
import { ContextMenuHelp } from '../windows/context-menu.help';
import { WindowService } from '../windows/window.service';
import { AutoUpdateService } from './auto-update.service';
import { hasNetworkTo, isReachable } from './network-test';
import { ProviderService } from './provider.service';

/** How long a finished synchronisation stays on the screen. */
const completedDisplayMs = 200;

/** The life of the process: start-up, the login route, online and offline mode, shut-down, and the road of notifications to the main window. */
export class AppService {
  static appConfig: Config['app'];

  private static config: Config;
  private static isSet = false;
  private static isStarting = false;
  private static isUpdating = false;
  /** A login with stored credentials may be without any window for a moment, which must not end the process. */
  private static isCredentialLogin = false;

  /** The process entry. */
  static async boot(config: Config): Promise<void> {
    const { app } = Platform;
    AppService.config = config;
    AppService.appConfig = config.app;
    LogUtil.set(config.log, app.logFolder);
    LogUtil.do('App.boot');
    LogUtil.do(`version: ${config.app.version}`);
    Lib.provider = new ProviderService();

    if (!(await app.requestSingleInstanceLock())) {
      LogUtil.do('another instance is already running. Quitting...');
      return AppService.quit();
    }
    app.events.on('window-all-closed', AppService.endWithWindows);
    app.events.on('ready', () => (app.isPackaged ? AppService.update() : AppService.start()));
    app.events.on('second-instance', () => AppService.activate());
    app.events.on('awaited', () => LogUtil.do('another launch waits until this process has ended'));
    app.events.on('download-failed', (fileName, failure) => {
      const notice = `Failed to save ${fileName}. Error: ${CatchUtil.errorMessage(failure)}`;
      LogUtil.do(notice, false);
      AppService.send('app', 'onLog', notice, 'error');
    });
    app.events.on('crash', (failure) => LogUtil.crash(failure));
    app.events.on('failure', CatchUtil.log('platform'));
    app.beforeQuit(AppService.finish);
    await app.run().catch(AppService.crash);
  }

  @LogUtil.on
  static start(): void {
    AppService.isUpdating = false;
    if (AppService.isStarting) return LogUtil.do('app is already starting...');
    AppService.isStarting = true;
    void AppService._start()
      .catch(AppService.crash)
      .finally(() => (AppService.isStarting = false));
  }

  /** The user has launched the application again. Only on macOS does it live on without a window. */
  @LogUtil.on
  static activate(): void {
    if (WindowService.isTarvola()) {
      LogUtil.do('second-instance: focus tarvola window');
      WindowService.tarvola?.focus();
    } else if (WindowService.isLoginForm()) {
      LogUtil.do('second-instance: focus login window');
      WindowService.loginForm?.focus();
    } else if (ProgressWindowService.isOpen()) {
      ProgressWindowService.focus();
    } else {
      LogUtil.do('second-instance: no window to focus');
      if (AppService.isSet) AppService.start();
    }
  }

  /** Releases what belongs to the signed-in user. */
  static async unset(): Promise<void> {
    // The changes that are still on their way to the cloud are stored for the user's next synchronisation instead.
    Lib.offline = true;
    ApiService.unset();
    const devices = ConnectionService.unset();
    DriverService.unset();
    // A run that is between two jobs would start the workers again.
    DeadReckoningDao.cancel();
    DeadReckoningEndpoint.terminateWorkers().catch(CatchUtil.log('terminateWorkers'));
    // What a device has taken becomes a change that waits for the cloud.
    await devices;
    await Promise.all([ChangeOrder.settled(), EventDao.importsSettled(), SyncService.end(), DatabaseSwitch.settled()]);
    AuthService.unset();
    Lib.offline = false;
  }

  @LogUtil.on
  static quit(): void {
    Platform.app.quit();
  }

  @LogUtil.on
  static restart(): void {
    Platform.app.relaunch();
    AppService.quit();
  }

  static switchToOffline(): void {
    // What a user who has signed out left behind may still fail.
    if (Lib.offline || !Lib.userEmail) return;
    Lib.offline = true;
    // Closing the window of a device call or an export would cancel what needs no cloud.
    if (ProgressWindowService.isOpen(ProgressTitleEnum.SYNC)) ProgressWindowService.close();
    ApiService.switchToOffline(hasNetworkTo(AppService.config.api.authPath));
    AppService.send('app', 'onSwitchToOffline');
  }

  static switchToOnline(token: TokenDto): void {
    if (!Lib.offline) return;
    ApiService.setToken(token);
    Lib.offline = false;
    AppService.send('app', 'onSwitchToOnline');
  }

  @CatchUtil.success
  static async sync(doReload = true): Promise<SuccessResult> {
    if (Lib.synchronizing) throw ErrorEnum.ALREADY_SYNCHRONIZING;
    // The run sets the flag too, but offline only after a login, during which a second request would get past the test.
    Lib.synchronizing = true;
    const result = await AppService.trySync(doReload);
    if (!result.success) {
      CatchUtil.sync()(result.error);
      // Going offline has closed it, unless the shell already was.
      if (ProgressWindowService.isOpen(ProgressTitleEnum.SYNC)) ProgressWindowService.silentClose();
      return isOutdatedLogin(result.error) ? { success: false, error: ErrorEnum.OUTDATED_LOGIN } : result;
    }
    const error = SyncService.getLatestSyncLeftovers();
    return error ? { success: false, error } : result;
  }

  @CatchUtil.success
  static async trySync(doReload = false): Promise<SuccessResult> {
    if (Lib.offline) AppService.switchToOnline(await AuthService.signIn());
    await SyncService.do();
    if (doReload) await ConnectionService.reloadSync();
    if (ProgressWindowService.isOpen(ProgressTitleEnum.SYNC)) ProgressWindowService.close(completedDisplayMs);
    return { success: true };
  }

  static netIsOnline(): Promise<boolean> {
    return isReachable(AppService.config.api.authPath);
  }

  static send<Key extends EventKey, Event extends EventName<Key>>(
    key: Key,
    channel: Event,
    ...args: EventArguments<Key, Event>
  ): void {
    const name = keyChannel(key, channel);
    if (channel !== 'onProgress') LogUtil.send(name);
    WindowService.send(name, ...args);
  }

  static isOfflineMode(): boolean {
    return Lib.offline;
  }

  static contextMenu(labels: string[]): Promise<string | undefined> {
    return ContextMenuHelp.open(labels, WindowService.getParent());
  }

  static openUrlInDefaultBrowserTab(url: string): Promise<void> {
    return Platform.app.openExternal(url);
  }

  static isMacOs(): boolean {
    return process.platform === 'darwin';
  }

  static isWin(): boolean {
    return process.platform === 'win32';
  }

  private static endWithWindows(): void {
    // The update decides what follows its window, and a login with stored credentials opens the main window.
    if (!AppService.isSet || AppService.isCredentialLogin) return;
    WindowService.closeHiddenWindows();
    if (!AppService.isMacOs()) AppService.quit();
  }

  private static async update(): Promise<void> {
    AppService.isUpdating = true;
    try {
      await AutoUpdateService.do(AppService.appConfig.version, AppService.appConfig.gitlabToken);
    } catch (failure) {
      CatchUtil.log('autoUpdate')(failure);
      if (AppService.isUpdating) AppService.start();
    }
  }

  private static async _start(): Promise<void> {
    await AppService.set();
    const { loginEnd } = ApiService;
    const { autoLogin, loginDto, impersonate } = AppService.appConfig;
    if (impersonate.enabled && !Platform.app.isPackaged)
      return AuthService.tokenLogin(impersonate.username, impersonate.token);
    if (autoLogin && loginDto) return AuthService.login(loginDto);

    const credentials = await AuthService.loadCredentials();
    if (!credentials) return WindowService.start();
    AppService.isCredentialLogin = true;
    try {
      await AuthService.login(credentials);
    } catch (failure) {
      CatchUtil.log('credentialLogin')(failure);
      // The application ends, which says nothing about the credentials.
      if (loginEnd.aborted) return;
      await AuthService.clearCredentials();
      await WindowService.start();
      ProgressWindowService.silentClose();
    } finally {
      AppService.isCredentialLogin = false;
    }
  }

  private static async set(): Promise<void> {
    if (AppService.isSet) {
      WindowService.loadBleWindow();
      await WindowService.loadFetchWindow();
      return;
    }
    const { userDataFolder, isPackaged } = Platform.app;
    const config = FileUtil.setPathConfig(AppService.config, userDataFolder, isPackaged);
    DataService.set(config.app, config.db);
    await Promise.all([LibService.set(config), WindowService.set(config.win)]);
    ApiService.set(config.api, config.app.version, await DriverService.getWindowsProxy());
    SyncService.set(config.sync);
    HandleService.set();
    DeadReckoningEndpoint.setLogger(LogUtil.dr);
    MotionHardware.removeLeftovers();
    ConnectionService.set(config.connection, WindowService.loadBleWindow);
    AppService.isSet = true;
  }

  /** Whatever ends the application: what is under way is stored, or waits for the user's next synchronisation. */
  private static async finish(): Promise<void> {
    await Promise.all([AppService.unset(), WindowService.boundsSaved]);
    // Only a closed SQLite file is whole without its write-ahead log, and users back up or move that one file.
    await LibService.close();
  }

  private static async crash(failure: unknown): Promise<void> {
    await LogUtil.crash(failure);
    Platform.app.quit(1);
  }
}
