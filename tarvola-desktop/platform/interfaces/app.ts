import type { EventEmitter } from 'node:events';

export interface AppEvents {
  /** The host is up and windows can be opened. */
  ready: [];
  /** macOS only: the user asked for the running application again. */
  activate: [];
  /** Another launch was refused the single-instance lock. */
  'second-instance': [];
  /** The last window, hidden ones included, has closed. */
  'window-all-closed': [];
  /** The system wants the process to end. Without a listener it quits by itself. */
  terminate: [];
  /** A file that a page offered could not be saved. The page does not learn of that by itself. */
  'download-failed': [fileName: string, error: unknown];
  /** Something went wrong in the background, where no caller can be told. */
  failure: [error: unknown];
}

export interface App {
  readonly events: EventEmitter<AppEvents>;
  readonly isPackaged: boolean;
  readonly userDataFolder: string;
  readonly logFolder: string;
  /** Answers false, and tells the holder, when another process runs on the same user-data folder. */
  requestSingleInstanceLock(): Promise<boolean>;
  /** Takes the lock and gets the host's start under way, which goes on while the caller loads the rest of the program. */
  prepare(): Promise<void>;
  /** Starts the host and raises `ready`. Call it once, after taking the lock and registering the events. */
  run(): Promise<void>;
  /** Closes every window, waits for the work handed to `finishBeforeQuit` and ends the process. */
  quit(): void;
  /** Ends the process without raising the windows' close events. */
  exit(code: number): void;
  /** Has the application start again once this process ends. */
  relaunch(): void;
  /** Quitting waits a few seconds for the work, unless it is known to take longer. */
  finishBeforeQuit(work: Promise<unknown>, patienceMs?: number): void;
  /** Names what runs last, after every window has gone, whichever way the process is asked to end. */
  setLastWork(work: () => Promise<void>): void;
  /** Whether the computer is attached to any network. */
  isOnline(): boolean;
  /** Opens a web or mail address in the user's default program; any other address is refused. */
  openExternal(address: string): Promise<void>;
  /** Opens a path in the file manager. Answers an error text, empty on success. */
  openPath(path: string): Promise<string>;
}
