import { isDeepStrictEqual } from 'node:util';
import { ErrorEnum } from '#common/error.enum';
import type { LoginDto, RegistrationDto, TokenDto } from '#common/records/account/auth';
import { CryptService } from '#desktop/database/crypt.service';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { ConnectionService } from '#desktop/hardware/connections/connection.service';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import { CatchUtil } from '#desktop/support/catch.util';
import { ProgressTextEnum } from '#desktop/support/enums/progress.enum';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { AuthApi } from '#desktop/sync/rest/auth.api';
import { ApiService } from '#desktop/sync/rest/api.service';
import { SyncService } from '#desktop/sync/sync.service';
import { redoAfterOtherUsers } from '#desktop/sync/upload/redo-waiting-changes';
import { AppService } from '../app/app.service';
import { DriverService } from '../drivers/driver.service';
import { WindowService } from '../windows/window.service';
import { AuthHelp } from './auth.help';
import { deleteCredentials, readCredentials, storeCredentials } from './stored-credentials';

/** Signs users in: with the cloud when it can be reached, else against the hash of their last online login. */
export class AuthService {
  /** The current login. The cloud client signs in with it again when its tokens have run out. */
  static loginDto?: LoginDto;

  private static running?: { loginDto: LoginDto; outcome: Promise<void> };
  private static leaving?: Promise<void>;

  /** The same login again, as after a double click, shares the outcome. Another one takes the place of the first. */
  static login(loginDto: LoginDto): Promise<void> {
    // The login window still takes clicks while it gives way to the main window.
    if (WindowService.isTarvola()) return Promise.resolve();
    const { running } = AuthService;
    if (running && isDeepStrictEqual(running.loginDto, loginDto)) return running.outcome;
    if (running) ApiService.unset();
    const begin = () => AuthService._login(loginDto);
    const attempt = { loginDto, outcome: running ? running.outcome.catch(begin) : begin() };
    AuthService.running = attempt;
    return attempt.outcome.finally(() => {
      if (AuthService.running === attempt) AuthService.running = undefined;
    });
  }

  /** The cloud may be slow to answer. Whoever closes this window works offline. The caller closes it after a failure. */
  static signIn(): Promise<TokenDto> {
    ProgressWindowService.sync({ text: ProgressTextEnum.SIGN_IN, onCancel: ApiService.cancel });
    return AuthApi.login();
  }

  static logout(): Promise<void> {
    return (AuthService.leaving ??= AuthService._logout().finally(() => (AuthService.leaving = undefined)));
  }

  static register(registration: RegistrationDto): Promise<string> {
    return AuthApi.register(registration);
  }

  static resetPassword(username: string): Promise<string> {
    return AuthApi.resetPassword(username);
  }

  static resendActivation(username: string): Promise<string> {
    return AuthApi.resendActivation(username);
  }

  /** Development only: signs in with a ready token. */
  static async tokenLogin(username: string, token: TokenDto): Promise<void> {
    const loginDto = { username, password: AppService.appConfig.impersonate.password, stayLoggedIn: false };
    await AuthService.setUser(loginDto);
    await AuthService.complete(loginDto, ApiService.loginEnd, token);
  }

  @LogUtil.on
  static loadCredentials(): Promise<LoginDto | undefined> {
    return readCredentials();
  }

  static clearCredentials(): Promise<void> {
    return deleteCredentials();
  }

  static unset(): void {
    Lib.userEmail = '';
    AuthService.loginDto = undefined;
  }

  private static async _logout(): Promise<void> {
    await WindowService.logout();
    await AuthService.clearCredentials();
    await AppService.unset();
  }

  private static async _login(loginDto: LoginDto): Promise<void> {
    // The login window opens before the user who leaves has been dealt with.
    await AuthService.leaving?.catch(CatchUtil.ignore());
    // Another login may have taken its place already.
    if (AuthService.running?.loginDto !== loginDto) throw ErrorEnum.LOGGED_OUT;
    const earlier = { email: Lib.userEmail, loginDto: AuthService.loginDto };
    const { loginEnd } = ApiService;
    try {
      await AuthService.setUser(loginDto);
      if (await AuthService.tryOnlineLogin(loginDto, loginEnd)) return;
      loginEnd.throwIfAborted();
      await AuthService.tryOfflineLogin(loginDto, loginEnd);
    } catch (failure) {
      // The requests that follow must not run in the name of a user who was refused.
      Lib.userEmail = earlier.email;
      AuthService.loginDto = earlier.loginDto;
      // A stored login has no login window yet, which has to open before this one closes.
      if (WindowService.isLoginForm()) ProgressWindowService.silentClose();
      // The steps of a login that has ended may fail in any way, which says nothing about the password.
      CatchUtil.online()(loginEnd.aborted ? loginEnd.reason : failure);
    }
  }

  private static async setUser(loginDto: LoginDto): Promise<void> {
    Lib.userEmail = await AuthHelp.findUsername(loginDto.username);
    AuthService.loginDto = loginDto;
  }

  @LogUtil.on
  private static async tryOnlineLogin(loginDto: LoginDto, loginEnd: AbortSignal): Promise<boolean> {
    const token = await AuthService.signIn().catch(CatchUtil.login());
    return token ? AuthService.complete(loginDto, loginEnd, token) : false;
  }

  @LogUtil.on
  private static async tryOfflineLogin(loginDto: LoginDto, loginEnd: AbortSignal): Promise<void> {
    await CryptService.validatePassword(loginDto.password);
    await AuthService.complete(loginDto, loginEnd);
  }

  /** False when the synchronisation has taken the shell offline, so that the login has to go on without the cloud. */
  private static async complete(loginDto: LoginDto, loginEnd: AbortSignal, token?: TokenDto): Promise<boolean> {
    await storeCredentials(loginDto);
    await redoAfterOtherUsers();
    if (token) {
      ApiService.setToken(token);
      const run = SyncService.do(true);
      await run.catch(CatchUtil.sync());
      if (Lib.offline) {
        // The cloud has accepted the password. Only who has no data here yet cannot go on, and is told what failed. Such
        // a user has no hash, but may have a row, because a colleague shares something with them.
        if ((await SelectQuery.own(UserEntity))?.passwordHash) {
          await UpdateQuery.own(UserEntity, { passwordHash: await CryptService.createHash(loginDto.password) });
        }
        await CryptService.validatePassword(loginDto.password).catch(() => run.catch(CatchUtil.firstSync()));
        return false;
      }
    } else {
      // An unreadable motion folder is no reason to keep the user out.
      await MotionDao.scanFiles().catch(CatchUtil.log('scanFiles'));
      SyncService.setLatest().catch(CatchUtil.log('setLatest'));
    }
    // The start has logged its own failure, and all but the device pages work without devices.
    await ConnectionService.start().catch(CatchUtil.ignore());
    await DriverService.checkTessaryX();
    // Whoever has closed the login window meanwhile wants no other one.
    loginEnd.throwIfAborted();
    await WindowService.login();
    return true;
  }
}
