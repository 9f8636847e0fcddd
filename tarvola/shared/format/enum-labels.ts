/*
 * Turns enumeration codes into the labels that users read. Most entries pair a table of labels
 * with one of three policies for codes outside the table: pass the code on with missing values as
 * empty text, pass both on unchanged, or give a fixed fallback. Labels come either from a general
 * rule or from a handwritten text. The tables in exportedLabels serve the CSV files as well as the
 * display, so an edit there reaches both.
 */
import { capitalizeFirstLetter } from '#common/text';

type Value = string | null | undefined;
type Labels = Readonly<Record<string, string>>;

/** `LOW_ACTIVITY_NO_RADIUS` becomes "Low Activity No Radius". */
export function enumToLabel(value: Value): string {
  // Lower-casing has to come before capitalizing, or it would undo the capitals. A missing value
  // is treated as the empty text.
  return (value ?? '').toLowerCase().split('_').map(capitalizeFirstLetter).join(' ');
}

/**
 * Builds a table whose labels follow enumToLabel, in the order of the arguments. Abbreviations do
 * not suit the rule, since GSM would become "Gsm"; write such labels out by hand.
 */
function byRule(...values: string[]): Labels {
  return Object.fromEntries(values.map((value) => [value, enumToLabel(value)]));
}

function labelIn(labels: Labels, value: Value): string | undefined {
  // The own-property check keeps inherited names out: without it, the value "constructor" would
  // find a function on the object's prototype instead of counting as unknown. Undefined tells the
  // callers to apply their own fallback.
  return value != null && Object.hasOwn(labels, value) ? labels[value] : undefined;
}

/** Other values pass unchanged; a missing one gives the empty text. */
const labelled = (labels: Labels) => (value: Value) => labelIn(labels, value) ?? value ?? '';

/** Other values and missing ones pass unchanged. */
const labelledIfPresent = (labels: Labels) => (value: Value) => labelIn(labels, value) ?? value;

/** Other values and missing ones give the fallback. */
const labelledOr = (fallback: string, labels: Labels) => (value: Value) => labelIn(labels, value) ?? fallback;

/**
 * The labels that exported CSV files hold. The import reads them back, and lists them in this order: a changed one would
 * shut out the files of earlier versions.
 */
export const exportedLabels = {
  fixType: {
    NO_FIX: 'No Fix',
    ONE_GPS_SAT: '1 GPS Sat',
    TWO_GPS_SAT: '2 GPS Sats',
    TWO_D_FIX: '2D',
    THREE_D_FIX_NOT_VALIDATED: '3D',
    THREE_D_FIX_VALIDATED: '3D Valid',
  },
  originCode: {
    GLOBALSTAR: 'Globalstar',
    IRIDIUM: 'Iridium',
    GSM_FTP: 'GSM-FTP',
    GSM_SMS: 'GSM-SMS',
    TERMINAL: 'Terminal',
    COLLAR: 'Collar',
    NB_IOT: 'IoT',
  },
  mortalityStatus: {
    NOT_AVAILABLE: 'N/A',
    NOTHING_DETECTED: 'Nothing Detected',
    ...byRule('LOW_ACTIVITY_NO_RADIUS', 'LOW_ACTIVITY_INSIDE_RADIUS', 'LOW_ACTIVITY_OUTSIDE_RADIUS'),
    MORTALITY_NO_RADIUS: 'Mortality',
    ...byRule('MORTALITY_INSIDE_RADIUS', 'MORTALITY_OUTSIDE_RADIUS'),
  },
  messageType: byRule('NO_CONTACT', 'MORTALITY', 'STATUS', 'NULL', 'EXPELLED'),
  mortalityKind: byRule('MORTALITY', 'LOW_ACTIVITY', 'LATERAL'),
  logType: byRule('SYSTEM_LOG', 'TRANSMISSION_LOG'),
};

/**
 * Every status except these two reads as dead, including low activity: LOW_ACTIVITY_NO_RADIUS
 * gives "Dead". A code added to the enumeration later would do the same until it is listed here.
 */
const aliveStatus = labelledOr('Dead', { NOTHING_DETECTED: 'Alive', NOT_AVAILABLE: 'N/A' });

/**
 * Only these two requests have a label of their own. Any other requested status leaves the current
 * status in charge.
 */
const requestedNetworkStatuses = { ACTIVATED: 'Activation Requested', DEACTIVATED: 'Deactivation Requested' };
const currentNetworkStatus = labelledIfPresent(
  byRule('ACTIVATING', 'ACTIVATED', 'DEACTIVATING', 'DEACTIVATED', 'SUSPENDING', 'RESUMING', 'CHANGING', 'INVALID'),
);

/**
 * Codes needed only for display, such as IRIDIUM_EMAIL, are added to a copy here, so they stay out
 * of exportedLabels and of what the import lists. When choosing a policy for a new entry, check
 * what callers get for a missing value: labelled gives empty text, labelledIfPresent gives back
 * null or undefined, and labelledOr gives its fallback.
 */
export const enumLabels = {
  enumToLabel,
  fixType: labelled(exportedLabels.fixType),
  originCode: labelled({ ...exportedLabels.originCode, IRIDIUM_EMAIL: 'Iridium' }),
  originWithEmail: labelled({ ...exportedLabels.originCode, IRIDIUM_EMAIL: 'Iridium Email' }),
  comType: labelled({
    IRIDIUM: 'Iridium',
    GLOBALSTAR: 'Globalstar',
    GSM: 'GSM',
    NB_IOT: 'IoT',
    NO_COMMUNICATION: 'No Communication',
  }),
  comTypeShort: labelled({ IRIDIUM: 'IR', GLOBALSTAR: 'GL', GSM: 'GSM', NB_IOT: 'IoT', NO_COMMUNICATION: 'SOB' }),
  mortalityStatus: labelled(exportedLabels.mortalityStatus),
  // The missing case is caught first because aliveStatus would report it as "Dead".
  mortalityStatusShort: (status: Value) => (status == null ? '' : aliveStatus(status)),
  dataUploadSource: labelled(byRule('HTTP_UPLOAD', 'PROVIDER')),
  comProvider: labelledIfPresent({
    MET_OCEAN: 'metOcean',
    ...byRule('GROUND_CONTROL', 'GLOBALSTAR', 'ORBCOMM', 'IRIDIUM_JAPAN'),
  }),
  dataPlan: labelledIfPresent({
    UNLIMITED: 'Unlimited',
    THREE_KBYTE: '3 kB',
    BRACKWELL_SPECIAL: 'Brackwell',
    POOLED_THREE_KBYTE: 'Economy',
    POOLED_TWELVE_KBYTE: 'Premium',
    TEST_2_5_KBYTE: '2.5 kB Test',
    TEST_4_KBYTE: '4 kB Test',
  }),
  antena: labelledOr('', { VHF: 'VHF', UHF: 'UHF', VHF_AND_UHF: 'VHF + UHF' }),
  animalSex: labelledOr('Undefined', byRule('FEMALE', 'MALE', 'UNKNOWN')),
  deploymentAge: labelledOr('', {
    SIX_MONTHS: '6 months',
    YEARLING: '1 year',
    TWO_TO_NINE_YEARS: '2–9 years',
    TEN_TO_FIFTEEN_YEARS: '10–15 years',
    OVER_FIFTEEN_YEARS: '>15 years',
  }),
  deploymentEndType: labelledOr('', byRule('FALL_OFF', 'DEAD', 'REMOVED', 'DROP_OFF_ACTIVATED', 'REDEPLOYED')),
  manufacturingStatus: labelledIfPresent({ ManufacturingCompleted: 'Manufactured' }),
  // A pending request hides the current status: ACTIVATED with a request for DEACTIVATED gives
  // "Deactivation Requested". With SUSPENDING and a request of INVALID, the request has no label
  // and the result is "Suspending".
  networkStatus: (status: Value, requestedStatus?: Value) =>
    labelIn(requestedNetworkStatuses, requestedStatus) ?? currentNetworkStatus(status),
  deviceClassWithOwnIdPool: labelled({
    ...byRule('CAMERA', 'CONFIGURATION_DEVICE', 'DATA_LOGGER', 'DROP_OFF', 'EXTERNAL_SENSOR'),
    ...byRule('COLLAR', 'TRAP_TRANSMITTER', 'KX9_SENSOR'),
  }),
  messageType: labelled(exportedLabels.messageType),
  lightCondition: labelled(byRule('BRIGHT', 'TWILIGHT', 'DARK', 'UNDEFINED', 'UNKNOWN')),
  mortalityKind: labelled(exportedLabels.mortalityKind),
  commandState: labelledIfPresent({
    ...byRule('ACKNOWLEDGED', 'CANCELED', 'CREATED', 'SENT_TO_DEVICE', 'SENT_TO_SERVER', 'FAILED_ON_DEVICE'),
    ...byRule('FAILED_SENDING_TO_DEVICE', 'FAILED_SENDING_TO_SERVER', 'FAILED_EXPIRED', 'FAILED_UNSPECIFIED'),
  }),
  role: labelledIfPresent(byRule('OWNER', 'DATA_MANAGER', 'DEVICE_MANAGER', 'READER')),
  logType: labelled(exportedLabels.logType),
  releaseTimeMode: labelled(byRule('ABSOLUTE', 'RELATIVE')),
  parseComType: labelled({
    Iridium: 'IRIDIUM',
    Globalstar: 'GLOBALSTAR',
    'GSM-6bit': 'GSM6bit',
    'GSM-7bit': 'GSM7bit',
    'GSM-8bit': 'GSM8bit',
    'NB-IoT': 'NB_IOT',
  }),

  /** One option for each value of an enumeration, in its order. */
  enumToOptions: <Item extends string>(
    enumeration: Readonly<Record<string, Item>>,
    toLabel: (item: Item) => Value = enumToLabel,
  ) => Object.values(enumeration).map((item) => ({ label: toLabel(item) ?? '', item })),
};
