/*
 * Turns date and time cells into ISO text such as "2021-05-06T07:08:09Z", taking the clock time as
 * UTC without any shift. `date` reads both from one cell; `tessaryXDate` reads two, through
 * `tessaryXTime` and `tessaryXDateParts`, and joins the results. Patterns settle the form first,
 * then `isValidImportDate` asks the calendar. A result may hold two readings, so whoever takes it
 * must be ready to split it at `dateReadingsSeparator`.
 */
import { twoDigits } from '#common/text';
import { type CellParser, parsingError } from './number-parsers';

export interface TessaryXDateParts {
  form: 'DD-MMM-YY' | 'YYYY-MM-DD' | 'DD/MM/YYYY or MM/DD/YYYY';
  /** In the last form, `day` and `month` may be the other way round. */
  day: string;
  month: string;
  year: string;
}

/** Stands between the two readings of a date that does not say which number is the day. */
export const dateReadingsSeparator = ' or ';

const monthNames = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** Whether "2021-05-06T07:08:09Z" is on the calendar. `Date` alone would let 31 April run on into May. */
export function isValidImportDate(iso: string): boolean {
  // For 31 April, `Date` arrives at 1 May, and 1 is not 31. Text that it cannot read gives NaN,
  // which equals nothing. The day must stand at positions 8 and 9, so the year needs four digits.
  return new Date(iso).getUTCDate() === Number(iso.slice(8, 10));
}

function monthDigits(abbreviation: string): string | undefined {
  // The case must match: "May" has index 4 and gives "05", while "may" is not found.
  const index = monthNames.indexOf(abbreviation);
  return index < 0 ? undefined : twoDigits(index + 1);
}

function date(column: string): CellParser<string> {
  return (text) => {
    if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(text)) {
      throw parsingError(`${column}: ${text} needs to be in the format yyyy-mm-dd hh:mm:ss`);
    }
    const iso = `${text.replace(' ', 'T')}Z`;
    // The pattern alone would let 30 February or 25:00:00 through; both fail here.
    if (!isValidImportDate(iso)) throw parsingError(`${column}: ${text} is not a valid date`);
    return iso;
  };
}

function tessaryXTime(column: string): CellParser<string> {
  return (text) => {
    const failure = (problem: string) => parsingError(`${column}: ${text} ${problem}`);
    const match = /^(\d{1,2}):(\d\d):(\d\d)\s*([AP]M)?$/i.exec(text.trim());
    if (!match) throw failure('needs to be of format hh:mm:ss or h:mm:ss AM/PM');
    const [, hourText, minute, second, half] = match;
    let hour = Number(hourText);
    if (half) {
      if (hour < 1 || hour > 12) throw failure('is not a valid 12-hour clock time');
      // The remainder turns 12 into 0 before the half day is added: 12:30 AM becomes 00:30, 12:30
      // PM stays 12:30, and 7 PM becomes 19.
      hour = (hour % 12) + (half.toUpperCase() === 'PM' ? 12 : 0);
    }
    if (hour > 23 || Number(minute) > 59 || Number(second) > 59) throw failure('is not a valid time');
    return `${twoDigits(hour)}:${minute}:${second}`;
  };
}

function tessaryXDateParts(column: string, text: string): TessaryXDateParts {
  // `\2` demands the same separator in both places, so "6-May.21" is not taken.
  const named = /^(\d{1,2})([-./])([A-Za-z]{3})\2(\d\d|\d{4})$/.exec(text);
  if (named) {
    const [, day, , monthName, year] = named;
    const month = monthDigits(monthName);
    if (!month) throw parsingError(`${column}: ${monthName} is not a valid month`);
    // Two-digit years all land in this century: "21" is filled up to "2021", and four digits stay
    // as they are.
    return { form: 'DD-MMM-YY', day: twoDigits(day), month, year: year.padStart(4, '20') };
  }
  // Without a match every part is empty, so both length tests fail and the error below is thrown.
  // The same happens to "06/05/21", where no part has the four digits that mark the year.
  const [, first = '', , middle = '', last = ''] = /^(\d{1,4})([-./])(\d{1,2})\2(\d{1,4})$/.exec(text) ?? [];
  const month = twoDigits(middle);
  if (first.length === 4) return { form: 'YYYY-MM-DD', day: twoDigits(last), month, year: first };
  if (last.length === 4) return { form: 'DD/MM/YYYY or MM/DD/YYYY', day: twoDigits(first), month, year: last };
  throw parsingError(
    `${column}: ${text} needs to be of format DD-MMM-YY, DD/MM/YYYY, MM/DD/YYYY, YYYY-MM-DD or with other separator`,
  );
}

/** An open form gives both readings, day first, even when one is no date: the import chooses for the whole file. */
function tessaryXDate(dateColumn: string, timeColumn: string) {
  const parseTime = tessaryXTime(timeColumn);
  return (dateText: string, timeText: string): string => {
    const time = parseTime(timeText);
    const { form, day, month, year } = tessaryXDateParts(dateColumn, dateText);
    const readings = [`${year}-${month}-${day}T${time}Z`];
    if (form === 'DD/MM/YYYY or MM/DD/YYYY') readings.push(`${year}-${day}-${month}T${time}Z`);
    // One valid reading is enough: 25/12/2021 passes through its day-first reading, while
    // 31/31/2021 has none.
    if (!readings.some(isValidImportDate)) {
      throw parsingError(`${dateColumn}, ${timeColumn}: ${dateText} and ${timeText} do not form a valid date`);
    }
    return readings.join(dateReadingsSeparator);
  };
}

export const dateParsers = { date, monthDigits, tessaryXTime, tessaryXDateParts, tessaryXDate };
