import type { EventEmitter } from 'node:events';

export interface AppEvents {
  /** The host is up and windows can be opened. */
  ready: [];
  /** The user has launched the running application again. */
  'second-instance': [];
  /** The user has launched it again while it ends. The new process waits for that, and then goes on. */
  awaited: [];
  /** The last window that the user sees is closing. */
  'window-all-closed': [];
  /** A file that a page offered could not be saved. The page does not learn of that by itself. */
  'download-failed': [fileName: string, error: unknown];
  /** An error that nobody has caught. The process quits. */
  crash: [error: unknown];
  /** Something went wrong in the background, where no caller can be told. */
  failure: [error: unknown];
}

export interface App {
  readonly events: EventEmitter<AppEvents>;
  readonly isPackaged: boolean;
  readonly userDataFolder: string;
  readonly logFolder: string;
  /** Answers false when another process on the same user-data folder has come to the front instead. Waits for one that is ending. */
  requestSingleInstanceLock(): Promise<boolean>;
  /** Takes the lock and gets the host's start under way, which goes on while the caller loads the rest of the program. */
  prepare(): Promise<void>;
  /** Starts the host and raises `ready`. Call it once, after taking the lock and registering the events. */
  run(): Promise<void>;
  /**
   * Closes every window, does the work named with `beforeQuit`, and ends the process. Signals, the end of the browser and
   * errors that nobody has caught lead here too.
   */
  quit(exitCode?: number): void;
  beforeQuit(work: () => Promise<unknown>): void;
  /** Starts the application again. The new process waits for the end of this one. */
  relaunch(): void;
  /** Whether the computer is attached to any network. */
  isOnline(): boolean;
  /** Opens a web or mail address in the user's default program; any other address is refused. */
  openExternal(address: string): Promise<void>;
  /** Opens a path in the file manager. Answers an error text, empty on success. */
  openPath(path: string): Promise<string>;
}
