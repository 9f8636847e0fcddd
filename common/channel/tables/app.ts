import type { MapKeyDto } from '../../records/account/map-identity';
import type {
  DatabaseConnectionDto,
  IssueFileDto,
  LogMessageType,
  PerformanceClass,
  PostgresConnectionDto,
  ProgressWindowEvent,
  WorkNoticeDto,
} from '../../records/desktop';
import type { DriverRequestType } from '../../records/enumerations/connection';
import type { IdMapping } from '../../records/items/id-mapping';
import type { SuccessResult } from '../../records/result';
import { type } from '../placeholder';

export const sharedApp = () => ({
  openUrlInDefaultBrowserTab: type<(url: string) => void>(),
  netIsOnline: type<() => boolean>(),
  saveFile: type<(content: string | Uint8Array, fileName?: string, title?: string) => SuccessResult>(),
  quit: type<() => void>(),
  getDatabaseConnection: type<() => DatabaseConnectionDto>(),
  connectToPostgres: type<(pg: PostgresConnectionDto) => SuccessResult>(),
  connectToSqlite: type<() => SuccessResult>(),
  setMotionBinPath: type<() => SuccessResult>(),
  resetMotionBinPath: type<() => SuccessResult>(),
  openPath: type<(path?: string) => SuccessResult>(),
  getMissingDrivers: type<() => DriverRequestType[]>(),
  installDriver: type<(type: DriverRequestType) => SuccessResult>(),
  reportIssue:
    type<(subject: string, description: string, files?: IssueFileDto[], doSendLogs?: boolean) => SuccessResult>(),
  performance: type<() => PerformanceClass>(),
  /** Answers the chosen label, or nothing when the menu closes without a choice. */
  contextMenu: type<(labels: string[]) => string | undefined>(),
});

export const app = () => ({
  ...sharedApp(),
  isOfflineMode: type<() => boolean>(),
  sync: type<() => SuccessResult>(),
  getLatestSyncTimestamp: type<() => string | undefined>(),
  /** What a run has not brought to the cloud, in words for the user. It is answered once. */
  getLatestSyncLeftovers: type<() => string | undefined>(),
  getLatestSyncUploadLimitReachedCollarIds: type<() => number[]>(),
  /** What the signed-in user still has to read. */
  getWorkNotices: type<() => WorkNoticeDto[]>(),
  removeWorkNotices: type<(read: WorkNoticeDto[]) => void>(),
  createMarkerIconFile: type<(id: number, color: string) => SuccessResult>(),
  gmak: type<() => MapKeyDto>(),
  /** Served by the phone shell only. */
  cancelProgressWindow: type<() => void>(),
});

export const onSharedApp = () => ({
  onLog: type<(message: string, type?: LogMessageType) => void>(),
  onReload: type<() => void>(),
  onTessaryXWarning: type<() => void>(),
  /** Sent by the phone shell only. */
  onProgressWindow: type<(event: ProgressWindowEvent) => void>(),
});

export const onApp = () => ({
  ...onSharedApp(),
  onSwitchToOffline: type<() => void>(),
  onSwitchToOnline: type<() => void>(),
  onWorkNotice: type<() => void>(),
  /** What was made offline has got the cloud's numbers, in the database and so in every later answer. */
  onNumbersGiven: type<(given: IdMapping[]) => void>(),
});
