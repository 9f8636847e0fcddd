import { setMaxListeners } from 'node:events';
import type { Dispatcher } from 'undici';
import { ErrorEnum } from '#common/error.enum';
import type { TokenDto } from '#common/records/account/auth';
import { CatchUtil } from '#desktop/support/catch.util';
import type { ApiConfig } from '#desktop/support/config/config';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import type { FetchWindow } from '#desktop/support/provider';
import type { ApiRequest, ApiResponse, CompleteApiRequest, FailureMarker } from './api-request';
import { ApiResponseHelp } from './api-response.help';
import { ApiHelp } from './api.help';
import { createProxyAgent, sendDirectly, type Proxy } from './direct-road';
import { race, type Race } from './race';
import { TokenKeeper } from './token-keeper';
import { sendThroughWindow } from './window-road';

type Outcome = ApiResponse | FailureMarker;

const platformNames: Partial<Record<NodeJS.Platform, string>> = { darwin: 'macOS', win32: 'Windows' };

/** The one road from the shell to the cloud's REST API. Requests fail with a text; see `failureText`. */
export class ApiService {
  /** Present when the user has a proxy; downloads from other hosts go through it too. */
  static proxyAgent?: Dispatcher;

  private static config: ApiConfig;
  private static userAgent: string;
  private static tokens?: TokenKeeper;
  private static canceller?: AbortController;

  static get refreshToken(): string | undefined {
    return ApiService.tokens?.refreshToken;
  }

  static set(config: ApiConfig, version: string, proxy?: Proxy): void {
    ApiService.config = config;
    ApiService.userAgent = `Tarvola Desktop/${version} (${platformNames[process.platform] ?? process.platform})`;
    ApiService.proxyAgent = proxy && createProxyAgent(proxy);
    ApiService.tokens = new TokenKeeper(config);
    ApiService.armCancel();
  }

  static setPath(homePath: string, authPath: string): void {
    Object.assign(ApiService.config, { homePath, authPath });
  }

  static setToken(token: TokenDto): void {
    ApiService.tokens?.set(token);
  }

  /** Forgets the tokens unless only the cloud is out of reach. Running requests go on, beyond the reach of `cancel`. */
  static unset(stillOnline = false): void {
    if (!stillOnline) ApiService.tokens?.forget();
    ApiService.tokens?.release();
    ApiService.armCancel();
  }

  /** Ends the cancellable requests that are running now. */
  static cancel(): void {
    ApiService.canceller?.abort();
    ApiService.armCancel();
  }

  /** Sends a request, at most twice. `Result` is what the cloud is known to answer; it is not checked. */
  static do<Result>(request: ApiRequest): Promise<Result>;
  static async do(incomplete: ApiRequest): Promise<unknown> {
    const request = ApiHelp.setRequestDefaults(incomplete);
    if (request.checkToken) await ApiService.tokens?.check();
    const outcome = await ApiService.call(request);
    try {
      return await ApiResponseHelp.handle(request, outcome, ApiService.config.retryTime);
    } catch (failure) {
      if (failure !== ErrorEnum.RETRY) throw failure;
      LogUtil.do('Api.retry');
      return ApiService.do({ ...request, retry: false });
    }
  }

  private static call(request: CompleteApiRequest): Promise<Outcome> {
    return race(
      (running) => ApiService.transfer(request, running),
      request.abort ? ApiService.config.abortTime : undefined,
      request.cancel ? ApiService.canceller?.signal : undefined,
    );
  }

  private static async transfer(request: CompleteApiRequest, running: Race): Promise<Outcome> {
    const { config, userAgent, tokens, proxyAgent } = ApiService;
    try {
      const transfer = ApiHelp.fetchParameter(request, { ...config, userAgent, accessToken: tokens?.accessToken });
      const window = config.useNodeFetch ? undefined : await ApiService.fetchWindow();
      running.signal.throwIfAborted();
      running.keepAlive();
      return await (window
        ? sendThroughWindow(window, transfer, request)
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

  private static armCancel(): void {
    ApiService.canceller = new AbortController();
    // Every running request listens, and their number has no bound.
    setMaxListeners(0, ApiService.canceller.signal);
  }
}
