/*
 * Defines the columns for sensor readings that the event lists share, some as constants and some
 * as functions where lists differ in size or alarm types. Each joins a display part, a translator
 * or plain field, with the parsers that read the value back from our own export or from Tessary X.
 * Keys written after a spread override it, so their position matters.
 */
import { ExtendedMessageType } from '#common/records/enumerations/event';
import { Translator } from '#web/shared/format/translator';
import { CsvColumnParsers } from '#web/shared/import/csv-column-parsers';
import { type EventColumn, imported, importedNumber, redWhen, translated } from './event-column';

const parsers = CsvColumnParsers;

export const alive: EventColumn = {
  ...translated('alive', Translator.alive),
  ...imported(parsers.alive(), 'Alive', parsers.tessaryXAlive()),
};

export const received: EventColumn = {
  ...translated('received', Translator.received),
  ...imported(parsers.received(), 'Received', parsers.tessaryXReceived()),
};

/**
 * `csvImport` has to come after the spread, which sets it to "required".
 */
export const rssi: EventColumn = {
  fieldName: 'rssi',
  headerName: 'RSSI [dBm]',
  hide: true,
  ...importedNumber(parsers.optionalNumber, 'RSSI [dBm]'),
  // An export holds the columns that the table shows, and has to come back without this one.
  csvImport: 'optional',
};

const parseHeartRate = parsers.optionalNumber('Heart Rate');

/** The export tells only whether the heart beats; these are the rates stored for a device that reports as little. */
const heartRatesOfStatus = new Map([
  ['MORTALITY', 0],
  ['ALIVE', 128],
]);

/**
 * "ALIVE" becomes 128, and "72" is not in the map and is parsed as a number. It must be `??`,
 * because "MORTALITY" gives 0, which `||` would discard. Tessary X cells skip the map.
 */
export const heartRate: EventColumn = {
  ...translated('heartRate', Translator.mitHeartRateToMortalityStatus),
  ...imported((text) => heartRatesOfStatus.get(text) ?? parseHeartRate(text), 'Heart Rate', parseHeartRate),
  headerName: 'Mortality Status',
  compactModeSize: 3,
};

export const activityLevel: EventColumn = {
  fieldName: 'activityLevel',
  headerHoverText: 'Average activity of the last 5 minutes between [0..255]',
  compactModeSize: 4,
  ...importedNumber(parsers.optionalInteger, 'Activity Level'),
};

export const expelled: EventColumn = {
  ...translated('expelled', Translator.expelled),
  ...imported(parsers.expelled(), 'Status', parsers.tessaryXExpelled()),
  headerName: 'Status',
};

/**
 * The header looked for in a Tessary X file is "Temperature [°C]", but errors from either format
 * speak of "temperature".
 */
export function implantTemperature(compactModeSize: number): EventColumn {
  return {
    ...translated('temperature', Translator.trimTemperatureDecimals),
    ...importedNumber(parsers.optionalNumber, 'temperature', 'Temperature [°C]', 'temperature'),
    headerName: 'Temp [°C]',
    compactModeSize,
    compactModeFloatNumber: true,
  };
}

/**
 * The arguments are the types shown in red: with "EXPELLED" and "NO_CONTACT", a row of either type
 * is red. Without arguments `some` finds nothing, so no row is.
 */
export function messageType(...alarming: ExtendedMessageType[]): EventColumn {
  return {
    ...translated('extendedMessageType', Translator.messageType),
    ...imported(parsers.messageType(), 'Description', parsers.tessaryXMessageType()),
    ...redWhen((row) => alarming.some((type) => type === row.extendedMessageType)),
    headerName: 'Event',
  };
}
