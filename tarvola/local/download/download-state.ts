import type { DeviceConnection } from '#common/records/devices/connection';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { readDataWarning } from '#web/core/bridge/error-texts';
import { failureText } from '#web/core/requests/failure-message';

export interface CurrentDownload<Type = DeviceDataType> {
  dataType: Type;
  /** Percent. */
  progress: number;
  /** The read goes over Bluetooth to its end, also when the device gets a cable meanwhile. */
  isBluetooth?: boolean;
  estimatedTimeLeftInSecs?: number;
  /** Received in this attempt: records, or bytes of motion data. */
  amount?: number;
}

export interface FinishedDownload<Type = DeviceDataType> {
  dataType: Type;
  /** Only after a success. */
  latestRead?: string;
  /** Milliseconds. */
  latestReadDuration?: number;
  amount?: number;
  error?: string;
  /** The records are stored on this computer; only their upload failed. */
  warn?: string;
}

/** The data types of one source, on their way from waiting to finished. */
export interface DownloadWork<Type = DeviceDataType> {
  queue: readonly Type[];
  current?: CurrentDownload<Type>;
  done: readonly FinishedDownload<Type>[];
}

export interface DeviceDownloadState extends DownloadWork {
  deviceConnection: DeviceConnection;
  /** Motion data was asked for, so the motion sessions may have changed when a batch ends. */
  isMotion?: boolean;
  overallProgress?: number;
}

/** The running type, then the waiting ones. */
export function pendingTypes<Type>(work: DownloadWork<Type> | undefined): Type[] {
  return [...(work?.current ? [work.current.dataType] : []), ...(work?.queue ?? [])];
}

/** Appends the types to the queue and forgets how they ended before. */
export function withQueued<Type>({ queue, done }: DownloadWork<Type>, types: readonly Type[]) {
  return { queue: [...queue, ...types], done: done.filter(({ dataType }) => !types.includes(dataType)) };
}

export function withProgress<Type>(
  current: CurrentDownload<Type>,
  progress: number,
  amount = 0,
  estimatedTimeLeftInSecs?: number,
): CurrentDownload<Type> {
  return { ...current, progress, estimatedTimeLeftInSecs, amount: (current.amount ?? 0) + amount };
}

export function failedDownload<Type>(dataType: Type, failure: unknown): FinishedDownload<Type> & { error: string } {
  const error = failureText(failure) || String(failure);
  return { dataType, error, warn: readDataWarning(error) };
}

export function overallProgress({ queue, current, done }: DownloadWork): number {
  const count = done.length + queue.length + (current ? 1 : 0);
  return count === 0 ? 0 : Math.round((done.length * 100 + (current?.progress ?? 0)) / count);
}
