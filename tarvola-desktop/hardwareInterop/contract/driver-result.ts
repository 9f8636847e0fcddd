import type { ValueOf } from '#common/records/enumerations/value-of';

/** The module chooses every kind but `Shell`. */
export const ErrorKind = {
  FirmwareJump: 'FirmwareJump',
  NoBootloader: 'NoBootloader',
  ControlDeviceMissing: 'ControlDeviceMissing',
  ConnectError: 'ConnectError',
  FirmwareValidation: 'FirmwareValidation',
  DeviceLost: 'DeviceLost',
  Validation: 'Validation',
  ScheduleLimit: 'ScheduleLimit',
  Serialization: 'Serialization',
  DataSplitter: 'DataSplitter',
  WriteValidation: 'WriteValidation',
  DeviceResponseError: 'DeviceResponseError',
  Shell: 'Shell',
  NotSupported: 'NotSupported',
  EmptyData: 'EmptyData',
  NoDevice: 'NoDevice',
  DeviceInUse: 'DeviceInUse',
  Runtime: 'Runtime',
  Canceled: 'Canceled',
  PageSizing: 'PageSizing',
  Unclassified: 'Unclassified',
} as const;
export type ErrorKind = ValueOf<typeof ErrorKind>;

export interface DriverError {
  kind?: ErrorKind;
  name?: string;
  message?: string;
  userMessage?: string;
  stack?: string;
}

/** How every driver call ends; none of them throws. */
export type DriverResult<Data = unknown> =
  { failed?: false; error?: DriverError; data: Data } | { failed: true; error?: DriverError; data?: unknown };

/** The module may put more into a token, and gets all of it back. */
export interface CallToken {
  callID: number;
}

export type Topic =
  | 'DeviceList'
  | 'ConnectionState'
  | 'DataDownload'
  | 'UploadProgress'
  | 'DataDeletion'
  | 'DataMonitor'
  | 'ListenHelloPackets';

export interface DriverEvent {
  topic: Topic;
  /** Absent or 0 for an event that concerns no single call. */
  callID?: number;
  /** A record or its JSON text. */
  message: unknown;
}
