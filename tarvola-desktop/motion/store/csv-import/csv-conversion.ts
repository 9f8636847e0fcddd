/*
 * Turns the text of one motion table, line by line, into the binary sector file that is imported
 * afterwards. Lines ahead of the column line may name the sensor range. After it, up to 500 rows
 * with a valid time are held back, because date order, sample rate and unit must be settled before
 * the first sector is written. The held rows then take the same write path as later ones.
 * `addLine` has to be called in file order, and `finish` once after the last line.
 */
import { join } from 'node:path';
import { FileUtil } from '#desktop/support/file.util';
import { dataFactor } from '../../library/sectors/import-session';
import { getName } from '../files/file-name';
import { MotionFileUtil } from '../files/motion-file.util';
import { CsvColumns, toNumber, withoutQuotes } from './csv-columns';
import { CsvTimeParser, detectSampleRate, detectSlashMonthFirst } from './csv-time';
import { SectorWriter } from './sector-writer';

const NO_ROWS = 'No data rows found in CSV';
const PRE_BUFFER_LIMIT = 500;
const PROBES = 120;
const PROBE_SIZE = 1024;
const MAX_VALUE_IN_G = 24;
const RANGE_TO_HEADER_BYTE: Partial<Record<number, number>> = { 2: 1, 4: 2, 8: 3 };
const VALID_TIMES = { from: Date.UTC(2000, 0), until: Date.UTC(2100, 0) };

/**
 * NaN fails the comparison too, so a text that is no time counts as invalid.
 */
const isValidTime = (time: number) => time >= VALID_TIMES.from && time < VALID_TIMES.until;

export function formatBinFileName(collarId: number, time: number): string {
  return getName({ dataType: 'ACC', collarId, isV2: false, readTime: time });
}

/** Some loggers put their range code into the high byte of the illuminance. */
function hiddenRangeByte(illuminance: number): number {
  // 512 gives code 2. A missing column reads as NaN, which equals none of the codes and gives 0.
  return [1, 2, 3].find((code) => illuminance === code * 256) ?? 0;
}

/** Turns the lines of one CSV file into a motion file. The first rows are held back, to learn the file's ways from. */
export class CsvConversion {
  private columns?: CsvColumns;
  private writer?: SectorWriter;
  private readonly firstRows: string[][] = [];
  private times = new CsvTimeParser();
  /** In g; 0 when the file names none. */
  private range = 0;
  /** Counts for one unit of the file's values. */
  private scale = 1;

  constructor(
    private readonly csvPath: string,
    private readonly collarId: number,
    private readonly folder: string,
  ) {}

  /** `chunkOffset` is a place in the file shortly before the line. */
  addLine(line: string, chunkOffset: number): void {
    if (!this.columns) return this.readHeader(line);
    const row = this.columns.split(line);
    if (this.writer) return this.write(row, this.columns, this.writer);
    // The parser still takes the day first here, which is enough: only the year decides whether a
    // row is kept, so notes and unit lines drop out.
    if (isValidTime(this.times.parseUtcTimeMs(row[this.columns.time]))) this.firstRows.push(row);
    if (this.firstRows.length === PRE_BUFFER_LIMIT) this.writer = this.start(this.columns, chunkOffset);
  }

  finish(): { path: string; sectorCount: number } {
    if (!this.columns || this.firstRows.length === 0) throw NO_ROWS;
    const writer = this.writer ?? this.start(this.columns, 0);
    return { path: writer.path, sectorCount: writer.finish() };
  }

  private readHeader(line: string): void {
    if (/^collar\s*:/i.test(line))
      this.range = Number(/sensor\s*range\s*:\s*\+\/-?\s*(\d+)\s*g/i.exec(line)?.[1] ?? this.range);
    else this.columns = new CsvColumns(line);
  }

  private start(columns: CsvColumns, dataOffset: number): SectorWriter {
    const { firstRows } = this;
    const timeOf = (row: string[]) => withoutQuotes(row[columns.time]);
    const probedRows = this.probe(dataOffset).map((line) => columns.split(line));
    // 500 rows at 25 Hz cover just 20 s, where the date hardly ever changes. The probed rows add
    // later dates, which can show whether day or month moves.
    this.times = new CsvTimeParser(detectSlashMonthFirst([...firstRows, ...probedRows].map(timeOf)));
    const { sampleRate, firstTime } = detectSampleRate(firstRows.map((row) => this.times.parseUtcTimeMs(timeOf(row))));
    if (Number.isNaN(firstTime)) throw `Invalid timestamp in first row: ${timeOf(firstRows[0])}`;

    const looksLikeG = (field = '') => /[.,]\d/.test(field) && Math.abs(toNumber(field)) <= MAX_VALUE_IN_G;
    // A named range without `[g]` in the columns means raw counts. With neither, one axis field
    // such as `0,5` makes the values g, while `64` stays a count.
    const isInG =
      columns.isInG || (!this.range && firstRows.some((row) => columns.axes.some((axis) => looksLikeG(row[axis]))));
    const rangeByte = RANGE_TO_HEADER_BYTE[this.range] ?? hiddenRangeByte(toNumber(firstRows[0][columns.illuminance]));
    // An illuminance of 768 gives code 3, hence 2 ** 3 = 8 g. Without any hint the range is taken
    // as 4 g.
    const sensorRange = this.range || (rangeByte ? 2 ** rangeByte : 4);
    if (isInG) this.scale = 1 / dataFactor({ dataType: 'ACC', binFormat: 'COLLAR', sampleRate, sensorRange });

    const writer = new SectorWriter(join(this.folder, this.freeName(firstTime)), sampleRate, rangeByte);
    firstRows.forEach((row) => this.write(row, columns, writer));
    return writer;
  }

  private write(row: string[], columns: CsvColumns, writer: SectorWriter): void {
    const time = this.times.parseUtcTimeMs(row[columns.time]);
    if (!isValidTime(time)) return;
    const counts = columns.axes.map((axis) => (toNumber(row[axis]) || 0) * this.scale);
    writer.add(time, counts, toNumber(row[columns.temperature]));
  }

  /** Lines from all over the rest of the file. */
  private probe(dataOffset: number): string[] {
    const span = FileUtil._size(this.csvPath) - dataOffset - PROBE_SIZE;
    // An offset usually falls inside a line, so the first piece is cut and the second is used.
    const lineAt = (offset: number) => FileUtil._read(this.csvPath, offset, PROBE_SIZE).toString().split('\n')[1] ?? '';
    // A span of 120,000 bytes is probed at 1000, 2000 and so on up to 120,000. A file too short
    // for a probe has none.
    const offsets = Array.from({ length: span > 0 ? PROBES : 0 }, (_, probe) => (span * (probe + 1)) / PROBES);
    return offsets.map((offset) => lineAt(dataOffset + Math.floor(offset)).trim()).filter(Boolean);
  }

  private freeName(firstTime: number): string {
    // Only the name moves on by a second when it is taken; the samples keep their times.
    for (let time = firstTime; ; time += 1000) {
      const name = formatBinFileName(this.collarId, time);
      if (!MotionFileUtil.exists(name)) return name;
    }
  }
}
