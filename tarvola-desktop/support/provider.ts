import type { EventSender } from '#common/channel/api';
import type { FetchEndpointRequest, FetchEndpointResult } from '#common/channel/fetch-endpoint';
import type { LoginDto } from '#common/records/account/auth';
import type { LogMessageType } from '#common/records/desktop';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { EventType } from '#common/records/enumerations/event';

/** The loaded page of the hidden fetch window. */
export interface FetchWindow {
  setUserAgent(userAgent: string): Promise<void> | void;
  /** The signal stops the transfer itself. */
  fetch(request: FetchEndpointRequest, signal?: AbortSignal): Promise<FetchEndpointResult>;
}

/** What the folders below the cloud clients ask of them. */
export interface ProviderApi {
  readonly EventUpload: {
    /** Sends a collar's pending events of one kind. */
    doSingle(type: EventType, collarId: number): Promise<void>;
  };
  readonly Misc: {
    addJsonLog?(log: { applicationDescription: string; logDescription: string; logData: object }): Promise<unknown>;
  };
}

/** What the folders below the device sessions ask of them. */
export interface ProviderDevices {
  start(): Promise<void>;
  reloadDatabaseDevices(): Promise<void>;
  readonly read: {
    parameter(
      connection: DeviceConnection,
      parameter: { subsystemIdentifier: number; identifier: number },
    ): Promise<{ data?: string }>;
    motionSector(connection: DeviceConnection, dataType: MotionDataType, start: number, count: number): Promise<Buffer>;
  };
}

/** The hooks through which the libraries reach the shell. The shell stores its own as `Lib.provider` first of all. */
export interface Provider {
  readonly isAdmin: boolean;
  readonly isMobile: boolean;
  readonly isShareService: boolean;
  /** Folder of the driver installers in unpackaged builds. */
  readonly driverPath: string;
  readonly api: ProviderApi;
  readonly devices: ProviderDevices;
  /** The system's secure storage, which protects the stored PostgreSQL password. */
  readonly secureStorage: {
    isAvailable(): Promise<boolean>;
    encrypt(text: string): Promise<Buffer>;
    /** Fails for bytes that it did not make. */
    decrypt(bytes: Uint8Array): Promise<string>;
  };
  readonly app: {
    quit(): Promise<void> | void;
    start(): Promise<void> | void;
    restart(): Promise<void> | void;
    isWin(): boolean;
  };

  /** Enters offline mode and tells the pages; does nothing while already offline. */
  switchToOffline(): void;
  /** Notifies the main window; dropped while there is none. */
  readonly send: EventSender;
  onLog(message: string, type?: LogMessageType): void;

  /** The dialogs yield nothing, or an empty list, when the user cancels. */
  selectDir(title?: string): Promise<string | undefined>;
  selectFiles(extensions: string[], title?: string): Promise<string[]>;
  selectSavePath(fileName: string, title?: string): Promise<string | undefined>;

  /** The password of the current login, or "" when there is none. */
  getUserPassword(): string;
  /** The current login record, with which the cloud client signs in again when its tokens have run out. */
  getLoginDto(): LoginDto | undefined;
  /** Makes the hidden fetch window on demand. Yields nothing when none can be had. */
  loadFetchWindow(): Promise<FetchWindow | undefined>;

  /** Only the administration tool offers this: whether the token holds one of the scopes. */
  hasScopes?(scopes: string[]): boolean;
}
