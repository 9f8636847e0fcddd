/*
 * Names the texts that classify events and what they report: type, origin, message type, activity
 * mode, quality of a fix, mortality, light and log. The event records and the event request take
 * their field types from here, so a member added here is at once allowed in both the answers and
 * the filters that use its type. Several enumerations cover similar ground with different
 * spellings, and their values cannot be exchanged.
 */
import type { ValueOf } from './value-of';

/**
 * The values, not the keys, name the members of EventDtoByType and build the field names of
 * EventDetailsDto: 'MortalityImplant' yields `mortalityImplantCount` and `lastMortalityImplant`.
 * Changing a value therefore changes those names, too. Position is left out of these details.
 */
export const EventType = {
  MORTALITY: 'Mortality',
  MORTALITY_IMPLANT: 'MortalityImplant',
  PROXIMITY: 'Proximity',
  SEPARATION: 'Separation',
  TRAP: 'Trap',
  VAGINAL_IMPLANT: 'VaginalImplant',
  VIRTUAL_FENCE: 'VirtualFence',
  POSITION: 'Position',
  ACTIVITY: 'Activity',
  COLLAR_LOG: 'CollarLog',
} as const;
export type EventType = ValueOf<typeof EventType>;

/** The road by which an event or a command travelled; "COLLAR" is a download from the device itself. */
export const OriginCode = {
  Globalstar: 'GLOBALSTAR',
  Iridium: 'IRIDIUM',
  GsmSms: 'GSM_SMS',
  GsmFtp: 'GSM_FTP',
  Terminal: 'TERMINAL',
  Collar: 'COLLAR',
  NbIot: 'NB_IOT',
  IridiumEmail: 'IRIDIUM_EMAIL',
} as const;
/**
 * Iridium and IridiumEmail are separate values, as are GsmSms and GsmFtp. A request that filters
 * by `originCodes` has to list both to name both.
 */
export type OriginCode = ValueOf<typeof OriginCode>;

export const DataUploadSource = {
  Provider: 'PROVIDER',
  Zod: 'ZOD',
  HttpUpload: 'HTTP_UPLOAD',
} as const;
export type DataUploadSource = ValueOf<typeof DataUploadSource>;

/** "NULL" is a value of its own, distinct from a missing field. */
export const ExtendedMessageType = {
  NoContact: 'NO_CONTACT',
  Mortality: 'MORTALITY',
  Status: 'STATUS',
  Null: 'NULL',
  Expelled: 'EXPELLED',
} as const;
/**
 * 'NULL' is a non-empty text and so truthy; neither `??` nor a check for a missing value catches
 * it.
 */
export type ExtendedMessageType = ValueOf<typeof ExtendedMessageType>;

/**
 * 'ACTIVITY_MEASUREMENT' is also the beginning of three other values, so a test by prefix would
 * mix up four modes.
 */
export const ActivityModeCode = {
  NoActivityAvailable: 'NO_ACTIVITY_AVAILABLE',
  ActivityMeasurement300S: 'ACTIVITY_MEASUREMENT_300S',
  ActivityMeasurement152S: 'ACTIVITY_MEASUREMENT_152S',
  ActivityMeasurement64: 'ACTIVITY_MEASUREMENT_64',
  ActivityMeasurement: 'ACTIVITY_MEASUREMENT',
  HeadAngleAccelerationThreshold: 'HEAD_ANGLE_ACCELERATION_THRESHOLD',
  AccelerationPeakThreshold: 'ACCELERATION_PEAK_THRESHOLD',
  AvgFortBackUpDownRawData: 'AVG_FORT_BACK_UP_DOWN_RAW_DATA',
  TestModeA: 'TEST_MODE_A',
  TestModeB: 'TEST_MODE_B',
  TestModeC: 'TEST_MODE_C',
} as const;
export type ActivityModeCode = ValueOf<typeof ActivityModeCode>;

export const ActivityChannel = {
  Channel1: 'CHANNEL_1',
  Channel2: 'CHANNEL_2',
  Channel3: 'CHANNEL_3',
} as const;
export type ActivityChannel = ValueOf<typeof ActivityChannel>;

/**
 * A request lists the fix types it wants in `fixTypeSearch`, as the texts have no usable order:
 * alphabetically, 'THREE_D_FIX_VALIDATED' comes before 'TWO_D_FIX'.
 */
export const FixType = {
  NoFix: 'NO_FIX',
  OneGpsSat: 'ONE_GPS_SAT',
  TwoGpsSat: 'TWO_GPS_SAT',
  TwoDFix: 'TWO_D_FIX',
  ThreeDFixNotValidated: 'THREE_D_FIX_NOT_VALIDATED',
  ThreeDFixValidated: 'THREE_D_FIX_VALIDATED',
} as const;
export type FixType = ValueOf<typeof FixType>;

/** The mortality state reported with a position. */
export const MortalityStatus = {
  NotAvailable: 'NOT_AVAILABLE',
  NothingDetected: 'NOTHING_DETECTED',
  LowActivityNoRadius: 'LOW_ACTIVITY_NO_RADIUS',
  LowActivityInsideRadius: 'LOW_ACTIVITY_INSIDE_RADIUS',
  LowActivityOutsideRadius: 'LOW_ACTIVITY_OUTSIDE_RADIUS',
  MortalityNoRadius: 'MORTALITY_NO_RADIUS',
  MortalityInsideRadius: 'MORTALITY_INSIDE_RADIUS',
  MortalityOutsideRadius: 'MORTALITY_OUTSIDE_RADIUS',
} as const;
/**
 * No value here occurs in MortalityEventStatus, which belongs to mortality events: low activity is
 * one text there and three here, split by radius.
 */
export type MortalityStatus = ValueOf<typeof MortalityStatus>;

/**
 * Undefined and Unknown are two different texts, and neither is the same as an absent field.
 */
export const LightCondition = {
  Undefined: 'UNDEFINED',
  Bright: 'BRIGHT',
  Dark: 'DARK',
  Twilight: 'TWILIGHT',
  Unknown: 'UNKNOWN',
} as const;
export type LightCondition = ValueOf<typeof LightCondition>;

export const MortalityEventStatus = {
  Mortality: 'MORTALITY',
  LowActivity: 'LOW_ACTIVITY',
  Lateral: 'LATERAL',
} as const;
export type MortalityEventStatus = ValueOf<typeof MortalityEventStatus>;

export const LogType = {
  TransmissionLog: 'TRANSMISSION_LOG',
  SystemLog: 'SYSTEM_LOG',
} as const;
export type LogType = ValueOf<typeof LogType>;

/**
 * The spelling differs from EventType and does not follow from it by a change of case: 'Trap' is
 * 'TRAP_EVENT' here, and 'Position' is 'GPS_POSITION'. GsmQuality and Unknown have no counterpart
 * there.
 */
export const LastReceptionDataEventType = {
  Unknown: 'UNKNOWN',
  GpsPosition: 'GPS_POSITION',
  Separation: 'SEPARATION',
  TrapEvent: 'TRAP_EVENT',
  Proximity: 'PROXIMITY',
  Mortality: 'MORTALITY',
  MortalityImplant: 'MORTALITY_IMPLANT',
  VaginalImplant: 'VAGINAL_IMPLANT',
  Activity: 'ACTIVITY',
  GsmQuality: 'GSM_QUALITY',
  VirtualFence: 'VIRTUAL_FENCE',
  CollarLog: 'COLLAR_LOG',
} as const;
export type LastReceptionDataEventType = ValueOf<typeof LastReceptionDataEventType>;
