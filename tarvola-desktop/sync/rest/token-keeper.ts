import type { TokenDto } from '#common/records/account/auth';
import type { ApiConfig } from '#desktop/support/config/config';
import { isRefusedLogin } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import { AuthApi } from './auth.api';

/** The cloud may end a session before its time. The login that began it is still there. */
function loginWhenRefused(failure: unknown): Promise<TokenDto> {
  if (!isRefusedLogin(failure)) throw failure;
  return AuthApi.login();
}

/** Holds the tokens and renews them, one renewal at a time. */
export class TokenKeeper {
  accessToken?: string;
  refreshToken?: string;

  /** Before the first token there is nothing to renew. */
  private accessTokenExpirationTime = Infinity;
  private refreshTokenExpirationTime = Infinity;
  /** Marks the renewal that other requests wait for. */
  private renewal?: symbol;
  private timesForgotten = 0;

  constructor(private readonly config: ApiConfig) {}

  set(token: TokenDto): void {
    this.accessToken = token.access_token;
    this.refreshToken = token.refresh_token;
    this.accessTokenExpirationTime = TimeUtil.inSeconds(token.expires_in);
    this.refreshTokenExpirationTime = TimeUtil.inSeconds(token.refresh_expires_in);
  }

  /** Both tokens then count as long expired, so the next check signs in anew. */
  forget(): void {
    this.accessToken = undefined;
    this.refreshToken = undefined;
    this.accessTokenExpirationTime = 0;
    this.refreshTokenExpirationTime = 0;
    this.timesForgotten++;
  }

  /** The cloud has ended the session early. The next check signs in anew, unless another request has done so since. */
  refused(accessToken: string): void {
    if (accessToken === this.accessToken) this.accessTokenExpirationTime = this.refreshTokenExpirationTime = 0;
  }

  /** Lets the requests go on that wait for a renewal. */
  release(): void {
    this.renewal = undefined;
  }

  /** Completes once the access token is good for a while. Offline, it is left as it is. */
  async check(request: AbortSignal): Promise<void> {
    while (this.renewal) await TimeUtil.wait(this.config.checkIsRefreshingInterval);
    // A request that has ended meanwhile must not sign anybody in.
    request.throwIfAborted();
    const deadline = TimeUtil.now() + this.config.tokenTimeBuffer;
    if (!Lib.offline && this.accessTokenExpirationTime < deadline)
      await this.renew(this.refreshTokenExpirationTime < deadline);
  }

  private async renew(needsLogin: boolean): Promise<void> {
    const renewal = Symbol('renewal');
    const timesForgotten = this.timesForgotten;
    this.renewal = renewal;
    LogUtil.do('Api.tokenRefresh');
    try {
      const token = await (needsLogin ? AuthApi.login() : AuthApi.refreshToken().catch(loginWhenRefused));
      // A late answer must not bring back the tokens of a user who has signed out meanwhile.
      if (timesForgotten === this.timesForgotten) this.set(token);
    } finally {
      if (this.renewal === renewal) this.release();
    }
  }
}
