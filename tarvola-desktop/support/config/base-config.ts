/*
 * Supplies the literal defaults on which `productionConfig` lays its own values. That function
 * spreads only the top level and the groups it changes, so the `db`, `motion`, `sync` and
 * `connection` objects made here end up in its result. `setPathConfig` later fills `markerIcons`,
 * `sqlitePath` and `motionBinPath` if they are still empty, and joins relative names such as
 * `drivers` to the program folder.
 */
import type { Config } from './config';

/** All defaults, as a development build has them. Each call makes a new object, since paths are resolved in place. */
export function baseConfig(): Config {
  // The literal has to stay inside the function. If it were a shared constant, the `sqlitePath`
  // filled in for one data folder would still be set at the next call, and `||=` would then keep
  // the old folder.
  return {
    db: {
      dropOnStart: false,
      synchronize: false,
      insertSliceSize: 999,
      maxSqlParameter: 400,
      motionBinPath: '',
      sqlitePath: '',
    },
    motion: {
      sessionThreads: 6,
      sampleLimit: 500_000,
      dataThreads: 2,
      csvThreads: 6,
      hideSessionTimeInSecs: 60,
      enableSessionGap: false,
      sessionGap: 86_400_000,
    },
    app: {
      driverPath: 'drivers',
      version: '2.368.8',
      type: 'dev',
      autoLogin: false,
      impersonate: {
        enabled: false,
        username: '',
        password: 'quimbrol',
        token: {
          access_token: '',
          expires_in: 0,
          refresh_expires_in: 0,
          refresh_token: '',
          token_type: '',
          id_token: '',
          'not-before-policy': 0,
          session_state: '',
          scope: '',
        },
      },
      markerIcons: '',
    },
    win: {
      preload: 'page-bridge.js',
      preloadFetch: 'fetch-bridge.js',
      devTools: true,
      tarvola: { path: '', size: 100 },
      loginForm: { path: 'assets/loginForm/signIn.html', size: 50 },
    },
    log: {
      localLog: { enabled: true, sizeLimitMB: 2 },
      grayLog: { enabled: false, host: 'logs.tarvola.example', port: 12201 },
      sendLog: true,
    },
    api: {
      retryTime: 2000,
      abortTime: 40_000,
      tokenTimeBuffer: 60_000,
      checkIsRefreshingInterval: 100,
      useNodeFetch: false,
      homePath: '',
      authPath: '',
    },
    sync: { maxDownloadRequests: 10, uploadSliceSize: 1000, maxUploadRequests: 4, downloadSliceSize: 100_000 },
    connection: {
      bluetooth: { pollingInterval: 1000, stability: 2, lostDuration: 10_000, eager: true },
      nativeBluetooth: { lostDuration: 15_000, eager: true },
      rf: { timeout: 999_999_999 },
      downloadChunkInBlocks: 30,
      binDownloadChunkInBlocks: 50,
    },
  };
}
