import type { Dispatcher } from 'undici';
import { ErrorEnum } from '#common/error.enum';
import type { TokenDto } from '#common/records/account/auth';
import { CatchUtil } from '#desktop/support/catch.util';
import type { ApiConfig } from '#desktop/support/config/config';
import { isGatewayAnswer } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import type { FetchWindow } from '#desktop/support/provider';
import type { ApiRequest, ApiResponse, CompleteApiRequest, FailureMarker } from './api-request';
import { ApiResponseHelp } from './api-response.help';
import { ApiHelp } from './api.help';
import { createProxyAgent, sendDirectly, type Proxy } from './direct-road';
import { Ending } from './ending';
import { race, type Race } from './race';
import { TokenKeeper } from './token-keeper';
import { TransferQueue } from './transfer-queue';
import { sendThroughWindow } from './window-road';

type Outcome = ApiResponse | FailureMarker;

/** The status of a request whose token the cloud does not take. */
const UNAUTHENTICATED = 401;

const platformNames: Partial<Record<NodeJS.Platform, string>> = { darwin: 'macOS', win32: 'Windows' };

/** The one road from the shell to the cloud's REST API. Requests fail with a text; see `failureText`. */
export class ApiService {
  /** Present when the user has a proxy; downloads from other hosts go through it too. */
  static proxyAgent?: Dispatcher;

  private static config: ApiConfig;
  private static userAgent: string;
  private static tokens?: TokenKeeper;
  private static transfers = new TransferQueue();

  private static readonly cancelled = new Ending(ErrorEnum.CANCEL);
  private static readonly loggedOut = new Ending(ErrorEnum.LOGGED_OUT);
  private static readonly offline = new Ending(ErrorEnum.OFFLINE_CANCEL);

  /** Aborted when the user who is signed in, or signing in, leaves. */
  static get loginEnd(): AbortSignal {
    return ApiService.loggedOut.signal;
  }

  static get refreshToken(): string | undefined {
    return ApiService.tokens?.refreshToken;
  }

  static set(config: ApiConfig, version: string, proxy?: Proxy): void {
    ApiService.config = config;
    ApiService.userAgent = `Tarvola Desktop/${version} (${platformNames[process.platform] ?? process.platform})`;
    ApiService.proxyAgent = proxy && createProxyAgent(proxy);
    ApiService.tokens = new TokenKeeper(config);
    ApiService.transfers = new TransferQueue();
  }

  static setPath(homePath: string, authPath: string): void {
    Object.assign(ApiService.config, { homePath, authPath });
  }

  static setToken(token: TokenDto): void {
    ApiService.tokens?.set(token);
  }

  /** Ends the login: its tokens are forgotten, and none of its requests goes on. */
  static unset(): void {
    ApiService.tokens?.forget();
    ApiService.tokens?.release();
    ApiService.loggedOut.fire();
  }

  /** Keeps the tokens when only the cloud is out of reach. What has not been sent yet no longer will be. */
  static switchToOffline(hasNetwork: boolean): void {
    if (!hasNetwork) ApiService.tokens?.forget();
    ApiService.tokens?.release();
    ApiService.offline.fire();
  }

  /** Ends the cancellable requests that are running now. */
  static cancel(): void {
    ApiService.cancelled.fire();
  }

  /** Sends a request, at most twice. `Result` is what the cloud is known to answer; it is not checked. */
  static do<Result>(request: ApiRequest): Promise<Result>;
  static do(incomplete: ApiRequest): Promise<unknown> {
    const request = ApiHelp.setRequestDefaults(incomplete);
    return ApiService.send(request, ApiService.endingOf(request));
  }

  /** Taken once, when a request begins, so that both its attempts belong to the same login. */
  private static endingOf(request: CompleteApiRequest): AbortSignal {
    const { loggedOut, cancelled, offline } = ApiService;
    // Whether the cloud has made something is worth waiting for, as long as the wait has a limit.
    const seesItsAnswer = ApiHelp.mustArriveOnce(request) && request.abort;
    return AbortSignal.any([
      loggedOut.signal,
      ...(request.cancel ? [cancelled.signal] : []),
      ...(seesItsAnswer ? [] : [offline.signal]),
    ]);
  }

  private static async send(request: CompleteApiRequest, ending: AbortSignal): Promise<unknown> {
    const { tokens } = ApiService;
    const accessToken = request.checkToken ? tokens?.accessToken : undefined;
    let outcome = await ApiService.call(request, ending);
    if (accessToken && !ApiResponseHelp.isResponseError(outcome) && outcome.status === UNAUTHENTICATED) {
      tokens?.refused(accessToken);
      outcome = await ApiService.call(request, ending);
    }
    try {
      return await ApiResponseHelp.handle(request, outcome, ApiService.config.retryTime);
    } catch (failure) {
      const isRepeated = failure === ErrorEnum.RETRY;
      if (!isRepeated && !isGatewayAnswer(failure)) throw failure;
      // A login that has ended asks for nothing more.
      const made = ending.aborted ? undefined : await request.findMade?.();
      if (made) return made;
      // The cloud may still be working on it.
      if (!isRepeated) throw failure;
      LogUtil.do('Api.retry');
      return ApiService.send({ ...request, retry: false }, ending);
    }
  }

  private static async call(request: CompleteApiRequest, ending: AbortSignal): Promise<Outcome> {
    const offline = ApiService.offline.signal;
    // Requests in the queue may wait for a renewal of the token, which therefore passes it by.
    const turn = request.auth ? undefined : ApiService.transfers.join(request);
    const transfer = async (running: Race): Promise<Outcome> => {
      await turn?.started;
      if (offline.aborted) return ErrorEnum.OFFLINE_CANCEL;
      if (request.checkToken) await ApiService.tokens?.check(running.signal);
      return ApiService.transfer(request, running, turn?.singleUse ?? true);
    };
    try {
      return await race(transfer, ending, request.abort ? ApiService.config.abortTime : undefined);
    } finally {
      turn?.leave();
    }
  }

  private static async transfer(request: CompleteApiRequest, running: Race, singleUse: boolean): Promise<Outcome> {
    const { config, userAgent, tokens, proxyAgent } = ApiService;
    try {
      running.keepAlive();
      const window = config.useNodeFetch ? undefined : await ApiService.fetchWindow();
      running.signal.throwIfAborted();
      running.keepAlive();
      const transfer = ApiHelp.fetchParameter(request, { ...config, userAgent, accessToken: tokens?.accessToken });
      return await (window
        ? sendThroughWindow(window, transfer, { ...request, singleUse }, running.signal)
        : sendDirectly(transfer, running, proxyAgent));
    } catch (failure) {
      // A transfer that has lost its race fails because it was stopped, which is nothing to report.
      return running.signal.aborted ? ErrorEnum.REJECT : CatchUtil.fetch()(failure);
    }
  }

  private static async fetchWindow(): Promise<FetchWindow | undefined> {
    const window = await Lib.provider.loadFetchWindow().catch(CatchUtil.log('loadFetchWindow'));
    await window?.setUserAgent(ApiService.userAgent);
    return window;
  }
}
