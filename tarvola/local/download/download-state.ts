import type { DeviceConnection } from '#common/records/devices/connection';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { readDataWarning } from '#web/core/bridge/error-texts';
import { failureText } from '#web/core/requests/failure-message';

/** What one read brings: data of the device itself, or what a terminal holds of a collar. */
export type DataPart = (
  { dataType: DeviceDataType; collarId?: number } | { dataType: 'TELEMETRY'; collarId: number }
) & {
  /** Percent that the failed attempt had reached which this one goes on from. */
  earlierProgress?: number;
};

export type CurrentDownload = DataPart & {
  /** Percent. */
  progress: number;
  /** The read goes over Bluetooth to its end, also when the device gets a cable meanwhile. */
  isBluetooth?: boolean;
  estimatedTimeLeftInSecs?: number;
  /** Received in this attempt: records, or bytes of motion data. */
  amount?: number;
};

export type FinishedDownload = DataPart & {
  /** Only after a success. */
  latestRead?: string;
  /** Milliseconds. */
  latestReadDuration?: number;
  amount?: number;
  error?: string;
  /** The records are stored on this computer; only their upload failed. */
  warn?: string;
};

export type DataState = DataPart &
  Partial<Pick<CurrentDownload, 'progress' | 'estimatedTimeLeftInSecs'> & FinishedDownload>;

/** The data of one device, on its way from waiting to finished. */
export interface DeviceDownloadState {
  deviceConnection: DeviceConnection;
  queue: readonly DataPart[];
  current?: CurrentDownload;
  done: readonly FinishedDownload[];
  /** Motion data was asked for, so the motion sessions may have changed when a batch ends. */
  isMotion?: boolean;
  overallProgress?: number;
}

export function isSamePart(first: DataPart, second: DataPart): boolean {
  return first.dataType === second.dataType && first.collarId === second.collarId;
}

export function failedDownload(part: DataPart, failure: unknown): FinishedDownload & { error: string } {
  const error = failureText(failure) || String(failure);
  return { ...part, error, warn: readDataWarning(error) };
}

export function overallProgress({ queue, current, done }: DeviceDownloadState): number {
  const count = done.length + queue.length + (current ? 1 : 0);
  return count === 0 ? 0 : Math.round((done.length * 100 + (current?.progress ?? 0)) / count);
}
