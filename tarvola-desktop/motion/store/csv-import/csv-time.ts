const DEFAULT_SAMPLE_RATE = 32;
const MAX_SAMPLE_RATE = 50;
const MAX_RATE_STEP = 2000;

/** The date of a time text, and its time of day from the hour on. */
function splitDateAndTime(text: string): { date: string; clock?: string } {
  const colon = text.indexOf(':');
  if (colon < 0) return { date: text.split(/[\sTt]/, 1)[0] };
  let hour = colon;
  while (text[hour - 1] >= '0' && text[hour - 1] <= '9') hour--;
  return hour === 0 ? { date: text } : { date: text.slice(0, hour).replace(/[\sTt]+$/, ''), clock: text.slice(hour) };
}

function parseDate(text: string, isMonthFirst: boolean): number {
  const separator = ['-', '.', '/'].find((candidate) => text.includes(candidate));
  if (!separator) return NaN;
  const fields = text.split(separator);
  const [first, second, third] = fields.map((field) => Number(field.trim() || NaN));
  const dateOf = (year: number, month: number, day: number) =>
    Date.UTC(year < 100 ? year + 2000 : year, month - 1, day);
  if (fields[0].length === 4) return dateOf(first, second, third);
  const startsWithMonth = separator === '.' ? second > 12 : first <= 12 && (second > 12 || isMonthFirst);
  return startsWithMonth ? dateOf(third, first, second) : dateOf(third, second, first);
}

function parseClock(text: string): number {
  const [, hours, minutes, seconds, rest = ''] = /^(\d*):([^:]*)(?::(\d*)(.*))?/.exec(text) ?? [];
  const fraction = /[.,](\d{1,3})/.exec(rest)?.[1] ?? '';
  const half = /([ap])m/i.exec(rest)?.[1].toLowerCase();
  let hour = Number(hours);
  if (half === 'p' && hour < 12) hour += 12;
  if (half === 'a' && hour === 12) hour = 0;
  return ((hour * 60 + (Number(minutes) || 0)) * 60 + (Number(seconds) || 0)) * 1000 + Number(fraction.padEnd(3, '0'));
}

/** Reads the time texts of one file. They count as UTC, whatever zone they name. */
export class CsvTimeParser {
  private lastDate = '';
  private lastDateValue = NaN;

  constructor(private readonly isMonthFirst = false) {}

  /** Milliseconds since 1970, or NaN. */
  parseUtcTimeMs(field = ''): number {
    const { date, clock } = splitDateAndTime(field.replace(/^[\s"']+|z?[\s"']*$/gi, ''));
    if (date !== this.lastDate) {
      this.lastDate = date;
      this.lastDateValue = parseDate(date, this.isMonthFirst);
    }
    return this.lastDateValue + (clock ? parseClock(clock) : 0);
  }
}

/** Whether dates such as 03/04/2024 begin with the month. Where no number tells, the day is the one that changes more. */
export function detectSlashMonthFirst(times: string[]): boolean {
  let previous: number[] | undefined;
  let secondChangesMore = 0;
  for (const time of times) {
    const { date } = splitDateAndTime(time);
    const fields = date.split(date.includes('/') ? '/' : '-');
    const [first, second] = fields.map(Number);
    if (fields.length < 3 || fields[0].trim().length === 4 || !(first > 0 && second > 0)) continue;
    if (first > 12) return false;
    if (second > 12) return true;
    if (previous) secondChangesMore += Number(second !== previous[1]) - Number(first !== previous[0]);
    previous = [first, second];
  }
  return secondChangesMore === 0 ? times.some((time) => /\b[ap]m\b|[ap]m[.,]\d/i.test(time)) : secondChangesMore > 0;
}

// Some loggers round the seconds up and the milliseconds down, which makes a time that ends in 999 a second late.
const endsIn999 = (time: number) => time % 1000 === 999;

export function isSecondLate(time: number, previous: number): boolean {
  return endsIn999(time) && time - previous > 1000;
}

export function wasSecondLate(time: number, next: number): boolean {
  return endsIn999(time) && next < time && time - next <= 1000;
}

/** The rate of the first unbroken run. Counting between changes of the time also serves times without fractions. */
export function detectSampleRate(times: number[]): { sampleRate: number; firstTime: number } {
  const firstTime = wasSecondLate(times[0], times[1]) ? times[0] - 1000 : times[0];
  const run = [firstTime];
  const changes: number[] = [];
  for (const stated of times.slice(1)) {
    const previous = run[run.length - 1];
    const time = isSecondLate(stated, previous) ? stated - 1000 : stated;
    if (!(time >= previous && time - previous <= MAX_RATE_STEP)) break;
    if (time > previous) changes.push(run.length);
    run.push(time);
  }
  const [from, to] = changes.length > 1 ? [changes[0], changes[changes.length - 1]] : [0, run.length - 1];
  const rate = run[to] > run[from] ? Math.round(((to - from) * 1000) / (run[to] - run[from])) : 0;
  return { sampleRate: rate > 0 ? Math.min(rate, MAX_SAMPLE_RATE) : DEFAULT_SAMPLE_RATE, firstTime };
}
