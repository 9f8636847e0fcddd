import type { LoginDto, TokenDto } from '#common/records/account/auth';

/** The shell's built-in configuration. Times are milliseconds unless a name says otherwise. */
export interface Config {
  db: DbConfig;
  motion: MotionConfig;
  app: AppConfig;
  win: WinConfig;
  log: LogConfig;
  api: ApiConfig;
  sync: SyncConfig;
  connection: ConnectionConfig;
}

export interface DbConfig {
  /** Drops the database when it is opened; refused in production. */
  dropOnStart: boolean;
  synchronize: boolean;
  /** Rows per insert or upsert statement. */
  insertSliceSize: number;
  /** Values per relation statement, and sub-queries per event query. */
  maxSqlParameter: number;
  /** The default motion folder. Empty means `motionFiles` in the data folder. */
  motionBinPath: string;
  /** Empty means `database.sql` in the data folder. The stored credentials lie beside this file. */
  sqlitePath: string;
}

export interface MotionConfig {
  sessionThreads: number;
  /** Most samples that one data request returns. */
  sampleLimit: number;
  dataThreads: number;
  csvThreads: number;
  /** Shorter sessions are left out of lists unless they ended today. */
  hideSessionTimeInSecs: number;
  enableSessionGap: boolean;
  /** The gap in time that splits a session when `enableSessionGap` is set. */
  sessionGap: number;
  /** Degrees. Sessions whose fixes all lie inside, such as those of a test site, are not offered for dead reckoning. */
  exclusionWindow?: { south: number; north: number; west: number; east: number };
}

export interface AppConfig {
  /** Folder of the driver installers in unpackaged builds. */
  driverPath: string;
  version: string;
  /** Anything but "prod" names a development build; "local" loads the pages from a development server. */
  type: string;
  autoLogin: boolean;
  loginDto?: LoginDto;
  /** Development only: signs in with a ready token. The password is a placeholder that the cloud never accepts. */
  impersonate: { enabled: boolean; username: string; password: string; token: TokenDto };
  /** Folder of the generated marker icons. Empty means `markerIcons` in the data folder. */
  markerIcons: string;
  /** Bearer token of the update feed. */
  gitlabToken?: string;
}

export interface WindowConfig {
  path: string;
  /** Default size in percent of the primary work area. */
  size: number;
}

export interface WinConfig {
  /** Bridge script of the login and main windows. */
  preload: string;
  /** Bridge script of the hidden fetch window. */
  preloadFetch: string;
  devTools: boolean;
  tarvola: WindowConfig;
  loginForm: WindowConfig;
  /** Port of the development server. */
  rendererPort?: number;
}

export interface LogConfig {
  /** A megabyte is 1,000,000 bytes here. */
  localLog: { enabled: boolean; sizeLimitMB: number };
  /** Receiver of crash reports. */
  grayLog: { enabled: boolean; host: string; port: number };
  /** Forwards log lines to the main window. */
  sendLog: boolean;
}

export interface ApiConfig {
  /** Pause before the one retry. */
  retryTime: number;
  /** Time limit of a request. */
  abortTime: number;
  /** A token counts as expired this long before it really is. */
  tokenTimeBuffer: number;
  checkIsRefreshingInterval: number;
  /** Sends requests from the shell's own process instead of the hidden fetch window. */
  useNodeFetch: boolean;
  homePath: string;
  authPath: string;
}

export interface SyncConfig {
  maxDownloadRequests: number;
  uploadSliceSize: number;
  maxUploadRequests: number;
  downloadSliceSize: number;
}

export interface ConnectionConfig {
  /** `stability` is the number of scans merged into one device list; `eager` reads each device once it is found. */
  bluetooth: { pollingInterval: number; stability: number; lostDuration: number; eager: boolean; whiteList?: number[] };
  nativeBluetooth: { lostDuration: number; eager: boolean };
  /** `timeout` is in seconds. */
  rf: { timeout: number };
  downloadChunkInBlocks: number;
  binDownloadChunkInBlocks: number;
}
