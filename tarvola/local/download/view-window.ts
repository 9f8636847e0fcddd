import type { FinishedDownload } from './download-state';

const hourMilliseconds = 3_600_000;

/** The whole hours that reach back to the beginning of a read; at least one. */
export function hoursSinceRead(
  { latestRead, latestReadDuration = 0 }: Pick<FinishedDownload, 'latestRead' | 'latestReadDuration'>,
  marginMilliseconds = 0,
): number {
  const sinceEnd = latestRead ? Date.now() - Date.parse(latestRead) : 0;
  return Math.max(1, Math.ceil((sinceEnd + latestReadDuration + marginMilliseconds) / hourMilliseconds));
}
