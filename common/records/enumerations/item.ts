/*
 * Names the texts for items and what is attached to them: kinds, sharing roles, animal data, ends
 * of deployments, drop-off releases, forwarding and notification addresses.
 */
import type { ValueOf } from './value-of';

/** The kinds of item, as they cross the request channel and as they begin an item id ("collar_12"). */
export const ItemTarget = {
  ANIMAL: 'animal',
  COLLAR: 'collar',
  TRAP: 'trap',
  DROP_OFF: 'dropOff',
  EXTERNAL_SENSOR: 'externalSensor',
  CAMERA: 'camera',
  CONFIGURATION_DEVICE: 'configurationDevice',
  DATA_LOGGER: 'dataLogger',
  KX9_SENSOR: 'kx9Sensor',
  ANIMAL_GROUP: 'animalGroup',
  COLLAR_GROUP: 'collarGroup',
  TRAP_GROUP: 'trapGroup',
} as const;
/**
 * 'collar' is also the beginning of 'collarGroup', so the kind in an item id has to be compared up
 * to the underscore.
 */
export type ItemTarget = ValueOf<typeof ItemTarget>;

/** The roles that the cloud knows. The declaration order is no rank order. */
export const ShareRole = {
  Reader: 'READER',
  DataManager: 'DATA_MANAGER',
  Owner: 'OWNER',
  DeviceManager: 'DEVICE_MANAGER',
} as const;
export type ShareRole = ValueOf<typeof ShareRole>;

/**
 * Unknown counts as empty when edits are compared: going from a missing sex to 'UNKNOWN' is no
 * change, and a new record's 'UNKNOWN' is not taken as entered.
 */
export const AnimalSex = {
  Male: 'MALE',
  Female: 'FEMALE',
  Unknown: 'UNKNOWN',
} as const;
export type AnimalSex = ValueOf<typeof AnimalSex>;

export const AgeClass = {
  SixMonths: 'SIX_MONTHS',
  Yearling: 'YEARLING',
  TwoToNineYears: 'TWO_TO_NINE_YEARS',
  TenToFifteenYears: 'TEN_TO_FIFTEEN_YEARS',
  OverFifteenYears: 'OVER_FIFTEEN_YEARS',
} as const;
export type AgeClass = ValueOf<typeof AgeClass>;

export const DeploymentEndType = {
  FallOff: 'FALL_OFF',
  Dead: 'DEAD',
  Removed: 'REMOVED',
  DropOffActivated: 'DROP_OFF_ACTIVATED',
  Redeployed: 'REDEPLOYED',
} as const;
export type DeploymentEndType = ValueOf<typeof DeploymentEndType>;

/**
 * Both texts also occur in BatchDropOffType, so a value of this type fits there. The reverse fails
 * to compile because of 'BOTH'.
 */
export const DropOffKind = {
  Internal: 'INTERNAL',
  External: 'EXTERNAL',
} as const;
export type DropOffKind = ValueOf<typeof DropOffKind>;

/** "ABSOLUTE" counts seconds since 2000-01-01T00:00:00Z; "RELATIVE" is a span in milliseconds. */
export const ReleaseTimeMode = {
  Absolute: 'ABSOLUTE',
  Relative: 'RELATIVE',
} as const;
/**
 * The number beside the mode changes its unit as well as its origin: 86400 is 2000-01-02T00:00:00Z
 * when absolute, but a span of 86.4 seconds when relative.
 */
export type ReleaseTimeMode = ValueOf<typeof ReleaseTimeMode>;

/**
 * Off and NotAvailable are truthy texts, so a check for forwarding has to compare with On.
 */
export const ForwardingStatus = {
  On: 'ON',
  Off: 'OFF',
  NotAvailable: 'NOT_AVAILABLE',
} as const;
export type ForwardingStatus = ValueOf<typeof ForwardingStatus>;

export const DataForwardingRuleType = {
  All: 'ALL',
  DataOnly: 'DATA_ONLY',
  AcknowledgesOnly: 'ACKNOWLEDGES_ONLY',
  None: 'NONE',
} as const;
export type DataForwardingRuleType = ValueOf<typeof DataForwardingRuleType>;

export const NotificationAddressType = {
  Email: 'EMAIL',
  FirebaseToken: 'FIREBASE_TOKEN',
  Sms: 'SMS',
  Telegram: 'TELEGRAM',
  Whatsapp: 'WHATSAPP',
  Webhook: 'WEBHOOK',
} as const;
export type NotificationAddressType = ValueOf<typeof NotificationAddressType>;
