/*
 * Holds the CSV parsers to two promises: labels and flags that the translator writes are read back
 * as the same value, and a refused cell gives the message that the user is meant to see. Each
 * parser comes from a factory, which takes the column's name where the message needs it.
 */
import { expect, test } from 'vitest';
import { Translator } from '../format/translator';
import { CsvColumnParsers as parsers } from './csv-column-parsers';

/**
 * The date parser reads two cells, while the tables below pass a single text, so "|" joins date
 * and time there.
 */
const dateAndTime = (text: string) => {
  const [date, time] = text.split('|');
  return parsers.tessaryXDate('Date', 'Time')(date, time);
};

// `as const` keeps each name a literal type, without which it could not index both the parsers and
// the translator.
test.each([
  {
    name: 'fixType',
    values: 'NO_FIX ONE_GPS_SAT TWO_GPS_SAT TWO_D_FIX THREE_D_FIX_NOT_VALIDATED THREE_D_FIX_VALIDATED',
  },
  { name: 'originCode', values: 'GLOBALSTAR IRIDIUM GSM_FTP GSM_SMS TERMINAL COLLAR NB_IOT' },
  { name: 'mortalityStatus', values: 'NOT_AVAILABLE NOTHING_DETECTED MORTALITY_NO_RADIUS LOW_ACTIVITY_INSIDE_RADIUS' },
  { name: 'messageType', values: 'NO_CONTACT MORTALITY STATUS NULL EXPELLED' },
  { name: 'mortalityKind', values: 'MORTALITY LOW_ACTIVITY LATERAL' },
  { name: 'logType', values: 'SYSTEM_LOG TRANSMISSION_LOG' },
] as const)('exported $name labels are read back', ({ name, values }) => {
  // `undefined` must be written as the empty cell, the one text for which these parsers give it
  // back.
  for (const value of [...values.split(' '), undefined]) expect(parsers[name]()(Translator[name](value))).toBe(value);
});

test.each(['alive', 'received', 'expelled'] as const)('exported %s flags are read back', (name) => {
  // False and undefined are checked apart: "no" must not turn into "not known" on the way.
  for (const value of [true, false, undefined]) expect(parsers[name]()(Translator[name](value))).toBe(value);
});

// FF.FF.FF.FF is 2^32 - 1, or 4294967295; arithmetic in signed 32-bit numbers would make it -1.
// The date 25/12/2021 comes back in both readings although there is no month 25.
test.each<[string, (text: string) => unknown, unknown]>([
  ['7.0', parsers.integer('N'), 7],
  [' ', parsers.optionalNumber('N'), undefined],
  ['3,75', parsers.number('N'), 3.75],
  ['N/A', parsers.satChannel(), undefined],
  ['FF.FF.FF.FF', parsers.fourByteHex(), 4294967295],
  ['4294967295', parsers.tessaryXLogValue(), 4294967295],
  ['', parsers.tessaryXLogValue(), undefined],
  ['2024-02-29 07:08:09', parsers.date('UTC'), '2024-02-29T07:08:09Z'],
  ['6-May-21|7:08:09 PM', dateAndTime, '2021-05-06T19:08:09Z'],
  ['2021.5.06|12:30:00 am', dateAndTime, '2021-05-06T00:30:00Z'],
  ['25/12/2021|07:08:09', dateAndTime, '2021-12-25T07:08:09Z or 2021-25-12T07:08:09Z'],
  ['12 days', parsers.tessaryXExpelled(), false],
  ['N/A', parsers.tessaryXAlive(), undefined],
])('"%s" is read', (text, parse, expected) => {
  expect(parse(text)).toBe(expected);
});

// 4294967296 is one more than four bytes can hold. In "bad|13:00:00 PM" both cells are wrong, and
// the message shows that the time is read first. "toString" exists on every ordinary object, so it
// would slip through a lookup that also searched the prototype.
test.each<[string, (text: string) => unknown, string]>([
  ['7.5', parsers.integer('N'), 'N: 7.5 needs to be a integer'],
  ['1,234,5', parsers.number('N'), 'N: 1.234,5 needs to be a number'],
  ['0A.1G.2C.3D', parsers.fourByteHex(), 'LogValue. Not a Number'],
  ['FF.FF.FF.F', parsers.fourByteHex(), 'LogValue. Required format: XX.XX.XX.XX'],
  ['4294967296', parsers.tessaryXLogValue(), 'LogValue: 4294967296 needs to be XX.XX.XX.XX or a whole number'],
  ['2021-5-06 07:08:09', parsers.date('UTC'), 'UTC: 2021-5-06 07:08:09 needs to be in the format yyyy-mm-dd hh:mm:ss'],
  ['2021-04-31 07:08:09', parsers.date('UTC'), 'UTC: 2021-04-31 07:08:09 is not a valid date'],
  ['31-Apr-21|07:08:09', dateAndTime, 'Date, Time: 31-Apr-21 and 07:08:09 do not form a valid date'],
  ['06-may-21|07:08:09', dateAndTime, 'Date: may is not a valid month'],
  ['06/05/21|07:08:09', dateAndTime, 'Date: 06/05/21 needs to be of format DD-MMM-YY'],
  ['bad|13:00:00 PM', dateAndTime, 'Time: 13:00:00 PM is not a valid 12-hour clock time'],
  [
    'GSM-SMS',
    parsers.tessaryXOriginCode(),
    "Origin: GSM-SMS needs to be: Globalstar, Iridium, GSM, Terminal, Collar, ''",
  ],
  ['toString', parsers.tessaryXAlive(), "Alive: toString needs to be: YES, NO, True, False, N/A, ''"],
])('"%s" is refused', (text, parse, message) => {
  // Given a string, `toThrow` asks only that the message contain it.
  expect(() => parse(text)).toThrow(`parsing error for ${message}`);
});
