const SEPARATORS = [';', ',', '\t'];
const TIME_NAMES = ['utc time', 'utc_time', 'utc', 'time', 'date iso string', 'timestamp'];
const COMMA_BEFORE_MILLISECONDS = /(\d{1,2}:\d\d:\d\d(?:\s*[ap]m)?),(\d{3})(?![\d.])/gi;
const MIN_FIELDS = 4;

export function withoutQuotes(field = ''): string {
  return field.replace(/["']/g, '').trim();
}

/** NaN for an empty field and for one that holds no number. A comma counts as the decimal mark. */
export function toNumber(field = ''): number {
  // Most fields are plain numbers, and a large file has a hundred million of them.
  return Number(field) || Number(withoutQuotes(field).replace(',', '.') || NaN);
}

export function guessSeparator(line: string): string {
  const counts = SEPARATORS.map((separator) => line.split(separator).length);
  return SEPARATORS[counts.indexOf(Math.max(...counts))];
}

/** Where the values lie in the lines of one file, as its column line tells. */
export class CsvColumns {
  readonly time: number;
  readonly axes: number[];
  /** -1 when there is none. */
  readonly temperature: number;
  readonly illuminance: number;
  readonly isInG: boolean;

  private readonly headerSeparator: string;
  private dialect?: { separator: string; hasCommaInTime: boolean };

  constructor(line: string) {
    this.headerSeparator = guessSeparator(line);
    const names = line.split(this.headerSeparator).map((name) => withoutQuotes(name).toLowerCase());
    const required = (title: string, matches: (name: string) => boolean) => {
      const index = names.findIndex(matches);
      if (index < 0) throw `Required column '${title}' not found in CSV header`;
      return index;
    };
    this.time = required('utc time', (name) => TIME_NAMES.includes(name));
    this.axes = ['x', 'y', 'z'].map((axis) =>
      required(`${axis}-axis`, (name) => new RegExp(`^${axis}([-_]axis)?$|^acc ${axis}`).test(name)),
    );
    this.isInG = names[this.axes[0]].includes('[g]');

    // One common logger table has these two behind the axes without naming them.
    const optional = (part: string, unnamed: number) => {
      const index = names.findIndex((name) => name.includes(part));
      return index < 0 && this.axes[2] === 5 ? unnamed : index;
    };
    this.temperature = optional('temp', 6);
    this.illuminance = optional('illum', 7);
  }

  /** The fields of a data line. The first one decides how all of them are split. */
  split(line: string): string[] {
    const { separator, hasCommaInTime } = (this.dialect ??= this.dialectOf(line));
    return (hasCommaInTime ? line.replace(COMMA_BEFORE_MILLISECONDS, '$1.$2') : line).split(separator);
  }

  private dialectOf(line: string) {
    const fitsHeader = line.split(this.headerSeparator).length >= MIN_FIELDS;
    const separator = fitsHeader ? this.headerSeparator : guessSeparator(line);
    return { separator, hasCommaInTime: separator === ',' && line.search(COMMA_BEFORE_MILLISECONDS) >= 0 };
  }
}
