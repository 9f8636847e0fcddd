/**
 * The messages of all expected failures. They are raised as plain texts, alone or with context around them, and the
 * pages recognise them by substring, so a message must never be reworded.
 */
export const ErrorEnum = {
  // General, cloud requests and online state
  UNKNOWN: 'unknown error',
  OFFLINE_START: 'ERR_INTERNET_DISCONNECTED',
  ABORT: 'abort',
  CANCEL: 'cancel',
  REJECT: 'reject',
  NO_RESPONSE: 'no response',
  INVALID_JSON: 'invalid json',
  OTHER_STATUS: 'other status',
  OFFLINE_CANCEL: 'offline cancel',
  LOGGED_OUT: 'logged out',
  SERVER: 'server',
  CLIENT: 'client',
  RETRY: 'retry',
  NEED_TO_BE_ONLINE: 'need to be online',
  ALREADY_SYNCHRONIZING: 'already synchronizing',
  NO_MESSAGE: 'no error message',

  // Login
  USERNAME: 'unknown username',
  PASSWORD: 'wrong password',
  INVALID_LOGIN: 'invalid login data',

  // Access and input
  UNAUTHORIZED: 'unauthorized',
  NOT_FOUND: 'not found',
  INVALID_INPUT: 'invalid input',
  NO_ACCESS: 'no access',
  ROLE_NOT_AVAILABLE: 'role device manager is not available for this item',

  // Items, deployments and device registration. The tags are fragments of cloud messages.
  DEPLOYMENT_OVERLAPPING: 'deployment overlapping',
  LAST_DEPLOYMENT: 'please confirm the deletion of animal',
  NEED_ACTIVE_DEPLOYMENT: 'animal needs one active deployment',
  ADD_DEVICE_EXCEPTION: 'cannot add device at this time',
  PERMISSION_REQUEST_TAG: 'You may request permission from',
  NOT_YET_REGISTERED_TAG: 'is not yet registered by any user',
  TOO_MANY_EVENTS_TAG: 'too many events',
  ALREADY_REGISTERED: 'You already registered this',
  NOT_A_COLLAR: 'This is not a collar',
  NOT_A_TRAP: 'This is not a trap transmitter',

  // Parameter values and device parameters
  INVALID_BUFFER_LENGTH: 'invalid byteArray length',
  UNKNOWN_VALUETYPE: 'unknown valueType',
  NOT_IMPLEMENTED: 'not yet implemented',
  NO_VALUETYPE: 'no valueType',
  NOT_WRITEABLE: 'not writeable',
  VALUE_OUT_OF_RANGE: 'value out of range',
  INVALID_PHONENUMBER: 'invalid phone number',
  NAN: 'not a number',
  NOT_A_INT: 'not a integer',
  DEVICE_HAS_NO_FIRMWARE_VERSION: 'device has no firmware version',
  FIRMWARE_VERSION_TOO_SMALL: 'firmware version on device is too small',
  INVALID_RANGE: 'valid value range needs to be undefined or have a min and a max value',
  RANGE_VALUETYPE_EXCEPTION: 'parsing range for this value type is not implemented',
  UNKNOWN_DEVICETYPE: 'unknown device type',
  UNKNOWN_USERSUBSYSTEM: 'user subsystem identifier is < 128',
  UNKNOWN_FACTORYSUBSYSTEM: 'factory subsystem identifier is > 128',
  CANNOT_WRITE_FACTORYPARAMETER: 'cannot write factory parameter',
  CANNOT_WRITE_PARAMETER: 'parameter is not writeable',
  NOT_AVAILABLE_AS_USERPARAMETER: 'not available as user parameter',
  CANNOT_WRITE_INTERNALPARAMETER: 'cannot write internal parameter',
  UNKNOWN_PARAMETERTYPE: 'unknown parameter type',
  PARAMETER_WRITE_UNEXPECTED_RETURN: 'unexpected return during write parameter',

  // Devices, sticks and drivers
  HARDWARE_INTEROP: 'Device error',
  STICK_MISSING: 'stick not found',
  BLE_DEVICE_MISSING: 'bluetooth device not found on bluetooth stick',
  RF_STICK_MISSING: 'rf stick not found',
  ALREADY_IN_USE: 'already in use',
  BOOTLOADER_MISSING: 'bootloader is missing',
  DEVICE_LOST: 'lost connection to the device',
  RELOAD_FAILED: 'reload failed',
  DRIVER_NOT_AVAILABLE: 'driver is not available',

  // Schedules
  SCHEDULE_UNKNOWN_TYPE: 'unknown schedule type',
  SCHEDULE_NO_RESET: 'cannot reset this schedule type',
  SCHEDULE_NOT_YET_SUPPORTED: 'duvrin/high activity schedule not yet supported',
  SCHEDULE_ONLY_ON_COLLAR: 'only collars have schedules',
  SCHEDULE_START_AFTER_END: 'end date must be after start date',
  SCHEDULE_MAX_END: 'end date must be before 2100',
  SCHEDULE_CYCLE_DURATION: 'at least one cycle must fit between start and end date',
  SCHEDULE_CYCLE_TIME: 'invalid cycle time (1 min -> 100 days)',
  SCHEDULE_CYCLE_ACTIVE: 'cycle time must be at least as long as the active time',
  SCHEDULE_ON_TIME: 'invalid active duration (1 min -> 100 days)',
  SCHEDULE_INVALID_PHOTO_COUNT: 'invalid photo count',
  SCHEDULE_INVALID_VIDEO_SIZE: 'invalid video size',
  SCHEDULE_UNEXPECTED_VIDEO_RECORD_MODE: 'video record mode is not expected in photo mode',
  SCHEDULE_PICTURE_INTERVAL: 'invalid picture interval',
  SCHEDULE_INVALID_VIDEO_LENGTH: 'invalid video length',
  SCHEDULE_INVALID_RECORD_MODE: 'invalid video record mode',
  SCHEDULE_UNKNOWN_CAMERA_TYPE: 'unknown camera schedule type',
  SCHEDULE_CAMERA_TYPE_NOT_FOUND: 'camera type not found',
  SCHEDULE_INVALID_TRIGGER: 'invalid camera trigger',
  SCHEDULE_INVALID_CAMERA_FORMAT: 'invalid camera format',
  SCHEDULE_NO_RULES: 'no rules in schedule',
  SCHEDULE_INVALID_PERIOD_LENGTH: 'invalid period length',
  SCHEDULE_NOT_DEFINED_FOR_THREE_YEARS: 'schedule needs to last at least from now until 3 years',
  SCHEDULE_RULES_NEED_ALL_OR_NONE_SKIPCOUNT: 'schedule rules must either all have a skip count or none',
  SCHEDULE_NO_SEQUENCE: 'no sequence in rule',
  SCHEDULE_INVALID_OFFSET: 'invalid offset',
  SCHEDULE_INVALID_DURATION: 'invalid duration',
  SCHEDULE_INVALID_FIXRATE: 'invalid fixrate',
  SCHEDULE_INVALID_SKIPCOUNT: 'invalid skipcount',

  // Virtual fences
  FENCE_NO_RULES: 'no virtual fence rules',
  FENCE_NO_INSIDE_POINT: 'no inside point',
  FENCE_TOO_MANY_POINTS: 'max 660 points allowed in virtual fence',
  FENCE_NO_FENCE_POINTS: 'not at least 3 fence points',
  FENCE_EVENT_IMPORT: 'virtual fence events come from Tarvola Web only and cannot be imported',
  FENCE_OFF_GLOBE: 'a point of the virtual fence is not on the globe',

  // Motion files, motion sessions and dead reckoning
  WRONG_FILENAME: 'wrong filename',
  WRONG_FILESIZE: 'wrong filesize',
  FILE_ALREADY_EXISTS: 'file already exists',
  SESSION_ALREADY_EXISTS: 'session already exists',
  NO_SESSIONS_FOUND: 'no sessions found',
  INVALID_SESSION_GROUP: 'invalid session group',
  THREAD: 'thread error',
  DEAD_RECKONING_BLOCKED: 'dead reckoning backend is currently in use',
  NOT_ENOUGH_POSITIONS: 'not enough positions',
  UNEXPECTED_POSITION_COUNT: 'unexpected position count',
  OTHER_CALIBRATION_PERIOD: 'the session already has calibrations for another period, clear them first',

  // Database, folders and issue reports
  DB_ALREADY_CONNECTED: 'already connected to the database',
  DUPLICATE_INSERT: 'ON CONFLICT DO UPDATE command cannot affect row a second time',
  PATH_ALREADY_SET: 'this path is already set',
  CANNOT_DROP_IN_PROD: 'cannot drop database in production',
  FILES_TOO_LARGE: 'files too large',

  // Administration mode
  NO_NFC_READER: 'no nfc reader connected',
  NO_NFC_TAG: 'no nfc tag connected',
  NFC_PASSWORD_ENABLED: 'password already enabled',
  NFC_PASSWORD_DISABLED: 'password already disabled',
} as const;

/**
 * The union of all messages above, under the same name as the object, so one import gives both the
 * values and the type. It depends on `as const`: without that, each message would widen to
 * `string` and the type would accept any text. New entries join by themselves. A message with
 * context around it is a plain `string` and does not fit this type. As pages search by substring,
 * a message that contains another matches both: 'offline cancel' also contains 'cancel', and 'rf
 * stick not found' contains 'stick not found', so the longer one has to be tested first.
 */
export type ErrorEnum = (typeof ErrorEnum)[keyof typeof ErrorEnum];
