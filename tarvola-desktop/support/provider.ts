import type { EventSender } from '#common/channel/api';
import type { FetchEndpointRequest, FetchEndpointResult } from '#common/channel/fetch-endpoint';
import type { LoginDto } from '#common/records/account/auth';
import type { LogMessageType } from '#common/records/desktop';
import type { ProviderDevices } from '#desktop/hardware/provider-devices';
import type { ProviderApi } from '#desktop/sync/provider-api';

/** The loaded page of the hidden fetch window. */
export interface FetchWindow {
  setUserAgent(userAgent: string): Promise<void> | void;
  /** The signal stops the transfer itself. */
  fetch(request: FetchEndpointRequest, signal?: AbortSignal): Promise<FetchEndpointResult>;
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
