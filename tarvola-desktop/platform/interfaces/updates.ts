import type { EventEmitter } from 'node:events';

export interface UpdateEvents {
  'checking-for-update': [];
  'update-available': [];
  'update-not-available': [];
  'download-progress': [progress: { percent: number }];
  /** The installer is complete and matches the feed's checksum. */
  'update-downloaded': [];
  'update-cancelled': [];
  error: [message: string];
}

/**
 * The client of the update feed. It downloads only when asked to. A downloaded update is installed when the process
 * ends, and the installer then starts the new version. Failures are reported as the `error` event.
 */
export interface Updates {
  readonly events: EventEmitter<UpdateEvents>;
  /** Sent to the feed's own server only. */
  requestHeaders: Record<string, string>;
  checkForUpdates(installedVersion: string): Promise<void>;
  downloadUpdate(cancellation: AbortSignal): Promise<void>;
  quitAndInstall(): void;
}
