/*
 * Reads cells that hold one of a known set of texts and gives the value behind each. `labels`
 * builds most of the parsers from a table of text and value. For our own exports `exported`
 * derives that table from the export's labels, so a changed label is read back without an edit
 * here. The Tessary X tables are written out, since there several texts can mean one value, and
 * two of its columns have functions of their own because they take more than fixed texts.
 */
import { exportedLabels } from '../format/enum-labels';
import { type CellParser, parsingError } from './number-parsers';

/**
 * A factory of parsers that accept exactly these texts, and the empty cell for no value.
 * The failure message lists the texts, unless `listed` words the list otherwise.
 */
function labels<const Value>(column: string, values: Record<string, Value>, listed = Object.keys(values).join(', ')) {
  // Gives a factory, not a parser, so that the entries are called in the same way as parsers that
  // need a column name: first `originCode()`, then the cell's text.
  return (): CellParser<Value | undefined> => (text) => {
    if (text === '') return undefined;
    // Asks for the key, not the value, because "N/A" is a known text whose value is undefined.
    // Only own keys count; otherwise a cell with "toString" would yield the inherited function.
    if (!Object.hasOwn(values, text)) throw parsingError(`${column}: ${text} needs to be: ${listed}, ''`);
    return values[text];
  };
}

/** The texts of our own exports, with the values that they stand for. */
function exported(field: keyof typeof exportedLabels): Record<string, string> {
  // Swaps value and label. If two values of a field shared a label, only the later one would
  // survive, so labels must differ within a field.
  return Object.fromEntries(Object.entries(exportedLabels[field]).map(([value, label]) => [label, value]));
}

/**
 * "N/A" is listed with undefined so that it is accepted as "not known", where a text missing from
 * the table is refused.
 */
const tessaryXFlags = { YES: true, NO: false, True: true, False: false, 'N/A': undefined };

/**
 * `parseInt` reads the leading digits, so "12 days" counts as 12 and gives false. "0" and texts
 * without a leading number fail the comparison and are refused.
 */
function tessaryXExpelled(text: string): boolean | undefined {
  if (text === '') return undefined;
  if (text === 'expelled') return true;
  // While the implant is in place, the column holds the number of days that it has been.
  if (text === 'implanted' || text === 'not expelled' || Number.parseInt(text, 10) > 0) return false;
  throw parsingError(`Stauts: ${text} needs to be: expelled, implanted, '', a number, not expelled`);
}

const logTypes = exported('logType');

/** Any other text is kept as it stands. */
function tessaryXLogType(text: string): string | undefined {
  // An empty cell becomes undefined through `||`. The test for an own key keeps a text such as
  // "constructor" as text instead of fetching what the object inherits.
  return Object.hasOwn(logTypes, text) ? logTypes[text] : text || undefined;
}

/**
 * Entries beginning with `tessaryX` read that program's wording, the others our own. A list worded
 * for the message can be shorter than the table: the origin column also takes "GSM-FTP" and "IoT".
 */
export const labelParsers = {
  originCode: labels('Origin', exported('originCode')),
  tessaryXOriginCode: labels(
    'Origin',
    {
      Globalstar: 'GLOBALSTAR',
      Iridium: 'IRIDIUM',
      'GSM-FTP': 'GSM_FTP',
      GSM: 'GSM_SMS',
      'GSM-(6,7,8)bit': 'GSM_SMS',
      Terminal: 'TERMINAL',
      Collar: 'COLLAR',
      IoT: 'NB_IOT',
    },
    'Globalstar, Iridium, GSM, Terminal, Collar',
  ),
  fixType: labels('FixType', exported('fixType')),
  tessaryXFixType: labels(
    'FixType',
    {
      'No Fix': 'NO_FIX',
      '1 GPS Sat': 'ONE_GPS_SAT',
      '2 GPS Sats': 'TWO_GPS_SAT',
      'GPS-2D': 'TWO_D_FIX',
      'GPS-3D': 'THREE_D_FIX_NOT_VALIDATED',
      'val. GPS-3D': 'THREE_D_FIX_VALIDATED',
    },
    Object.values(exportedLabels.fixType).join(', '),
  ),
  mortalityStatus: labels('Mortality Status', exported('mortalityStatus')),
  tessaryXMortalityStatus: labels(
    'Mort. Status',
    {
      'N/A': 'NOT_AVAILABLE',
      normal: 'NOTHING_DETECTED',
      NOTHING_DETECTED: 'NOTHING_DETECTED',
      'Low Activity no radius': 'LOW_ACTIVITY_NO_RADIUS',
      'Low Activity within radius': 'LOW_ACTIVITY_INSIDE_RADIUS',
      'Low Activity out of radius': 'LOW_ACTIVITY_OUTSIDE_RADIUS',
      'Mortality no radius': 'MORTALITY_NO_RADIUS',
      'Mortality within radius': 'MORTALITY_INSIDE_RADIUS',
      'Mortality out of radius': 'MORTALITY_OUTSIDE_RADIUS',
    },
    'normal, Low Activity within radius, Low Activity out of radius, Low Activity no radius, ' +
      'Mortality no radius, Mortality out of radius, Mortality within radius',
  ),
  messageType: labels('messageType', exported('messageType')),
  tessaryXMessageType: labels(
    'messageType',
    {
      'No Contact Event': 'NO_CONTACT',
      'Mortality Event': 'MORTALITY',
      'Status Message': 'STATUS',
      Null: 'NULL',
      NULL: 'NULL',
      Expelled: 'EXPELLED',
      'No Activity Event': 'EXPELLED',
      // The import settles its meaning from the row's other cells.
      'Alarm Message': 'Alarm Message',
      'N/A': undefined,
    },
    'No Contact Event, Mortality Event, Alarm Message, Expelled, NULL, Status Message, N/A',
  ),
  mortalityKind: labels('mortalityKind', exported('mortalityKind')),
  logType: labels('Log Type', logTypes),
  // Needs no column name, but is wrapped in a factory all the same, so that callers can treat
  // every entry alike.
  tessaryXLogType: (): CellParser<string | undefined> => tessaryXLogType,
  alive: labels('alive', { Alive: true, Dead: false }),
  tessaryXAlive: labels('Alive', tessaryXFlags),
  received: labels('Received', { Received: true, 'Not received': false }),
  tessaryXReceived: labels('Received', tessaryXFlags),
  expelled: labels('expelled', { Expelled: true, Implanted: false }),
  tessaryXExpelled: (): CellParser<boolean | undefined> => tessaryXExpelled,
};
