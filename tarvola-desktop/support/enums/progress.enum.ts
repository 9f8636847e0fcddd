/** The percentage shown once a synchronisation step has finished. */
export const SyncProgressEnum = {
  PARAMETER: 5,
  USER_UPLOAD: 10,
  USER_DOWNLOAD: 15,
  USER_INSERT: 20,
  EVENT_UPLOAD: 25,
  POSITION_DATA: 98,
} as const;

export type SyncStep = keyof typeof SyncProgressEnum;

/** A step's text is shown once that step has finished, so it describes the work that comes next. */
export const ProgressTextEnum = {
  UPDATE: 'Downloading update...',
  SIGN_IN: 'Signing in...',
  START: 'Downloading meta data...',
  PARAMETER: 'Uploading user data...',
  USER_UPLOAD: 'Downloading user data...',
  USER_DOWNLOAD: 'Inserting user data...',
  USER_INSERT: 'Uploading event data...',
  EVENT_UPLOAD: 'Downloading new event data...',
  POSITION_DOWNLOAD: 'Downloading new position data...',
  POSITION_DATA: 'Scanning motion data...',
  COMPLETE: 'Completed.',
} as const;

export type ProgressTextEnum = (typeof ProgressTextEnum)[keyof typeof ProgressTextEnum];

export const ProgressTitleEnum = {
  SYNC: 'Synchronizing',
  UPDATE: 'Updating App',
  RF_CONNECTION: 'Connecting',
  MOTION_EXPORT: 'Export',
  MOTION_IMPORT: 'Import',
  MOTION_SHARE_UPLOAD: 'Uploading to Share',
  MOTION_SHARE_DOWNLOAD: 'Downloading from Share',
} as const;

export type ProgressTitleEnum = (typeof ProgressTitleEnum)[keyof typeof ProgressTitleEnum];
