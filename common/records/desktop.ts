export interface PostgresConnectionDto {
  host: string;
  port: number;
  database: string;
  username: string;
  password: string;
}

/** The database choice as pages see it: never with the password. */
export interface DatabaseConnectionDto {
  type: 'sqlite' | 'postgres';
  sqlitePath: string;
  motionBinPath: string;
  defaultMotionPath: string;
  /** Whether the motion folder could be read and written at its last scan. */
  motionBinAccess?: boolean;
  postgresConnection?: Omit<PostgresConnectionDto, 'password'>;
}

export interface IssueFileDto {
  name: string;
  content: Uint8Array;
  /** The media type. */
  type?: string;
}

/** What the cloud has not taken over as its user entered it. */
export interface WorkNoticeDto {
  title: string;
  /** The reason, and the values line by line. */
  text: string;
}

export type PerformanceClass = 'LOW' | 'MEDIUM' | 'HIGH';

export type LogMessageType = 'success' | 'error' | 'info';

/** One step of a progress display that the page draws itself. */
export interface ProgressWindowEvent {
  type: 'create' | 'createIndeterminate' | 'progress' | 'text' | 'completed' | 'close';
  title?: string;
  text?: string;
  indeterminate?: boolean;
  /** The percentage, or the text of a "text" step. */
  value?: number | string;
}
