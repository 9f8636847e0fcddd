/*
 * Turns computed paths into the lines of a CSV export. The binary points of each path are decoded
 * one by one, filtered by the range and by the time already exported, and then reduced to the
 * requested columns. The time of the last row is kept between calls, so an instance serves a
 * single export.
 */
import type { DrCsvExportRequest, DrPathDto } from '#common/records/motion/dead-reckoning';
import { TimeUtil } from '#desktop/support/time.util';
import { separatorOf } from '../store/csv-export/export-plan';

/**
 * Bytes per point: the 11 fields read below, at 8 bytes each.
 */
const ENTRY_SIZE = 88;

type Row = Partial<Record<string, string>>;

/**
 * Doubles the quotes inside a quoted cell: a"b becomes "a""b".
 */
export function escapeCell(text: string, separator: string): string {
  return text.includes(separator) || /["\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

export function formatTime(time: number): string {
  return TimeUtil.toString(time).replace('T', ' ').slice(0, -1);
}

function* pointsOf({ coordinates }: DrPathDto) {
  // The offset is passed on because the coordinates may be a view into a larger buffer.
  const view = new DataView(coordinates.buffer, coordinates.byteOffset, coordinates.byteLength);
  const count = Math.floor(coordinates.byteLength / ENTRY_SIZE);
  for (let index = 0; index < count; index++) {
    const field = (place: number) => view.getFloat64(index * ENTRY_SIZE + place * Float64Array.BYTES_PER_ELEMENT, true);
    // The last point of a path is the fix that it ends at; those before it are estimates.
    const row: Row = {
      type: index === count - 1 ? 'GPS' : 'EST',
      latitude: field(0).toFixed(6),
      longitude: field(1).toFixed(6),
      time: formatTime(field(2)),
      distance: field(3).toFixed(2),
      speed: field(4).toFixed(2),
      roll: field(5).toFixed(1),
      pitch: field(6).toFixed(1),
      vedba: field(7).toFixed(3),
      heading: String(Math.round(field(8))),
      deltaRoll: field(9).toFixed(1),
      deltaPitch: field(10).toFixed(1),
    };
    yield { time: field(2), row };
  }
}

/**
 * The lines of one export. It is given the paths by start, and remembers where the ones before ended. Calibrations of
 * several recordings may overlap or leave a gap: each time is exported once, and behind a gap the path begins anew.
 */
export class ExportRows {
  private readonly separator: string;
  private readonly start: number;
  private readonly end: number;
  private lastTime = -Infinity;
  /**
   * While true, the next row has no exported predecessor, so it gets an empty distance and no
   * duration.
   */
  private isFirstRow = true;

  constructor(private readonly request: DrCsvExportRequest) {
    this.separator = separatorOf(request);
    this.start = request.startDate ? Date.parse(request.startDate) : -Infinity;
    this.end = request.endDate ? Date.parse(request.endDate) : Infinity;
  }

  header(): string {
    return this.line(this.request.columns.map(({ headerName }) => headerName));
  }

  lines(paths: DrPathDto[]): string {
    const rows = paths.flatMap((path) => [...this.rows(path)]);
    // The check for own fields keeps a column named like an inherited member, such as constructor,
    // from printing a function. Unknown fields give empty cells.
    const cell = (row: Row, field: string) => (Object.hasOwn(row, field) && row[field]) || '';
    return rows.map((row) => this.line(this.request.columns.map(({ fieldName }) => cell(row, fieldName)))).join('');
  }

  private *rows(path: DrPathDto): Generator<Row> {
    const { acquisitionTime, latitude, longitude } = path.startPosition;
    const startTime = Date.parse(acquisitionTime);
    // A path that starts where the last one ended adds no row for its start, as that fix is
    // already written. After an end at 10:00, a start at 10:20 is a gap and gets a GPS row.
    if (startTime > this.lastTime) {
      this.lastTime = startTime;
      this.isFirstRow = this.lastTime < this.start;
      const place = { latitude: latitude.toFixed(6), longitude: longitude.toFixed(6) };
      if (!this.isFirstRow) yield { time: formatTime(this.lastTime), type: 'GPS', ...place };
    }
    for (const { time, row } of pointsOf(path)) {
      // Skipped points leave lastTime alone, so a duration spans the time between two exported
      // rows.
      if (time <= this.lastTime || time < this.start || time > this.end) continue;
      yield {
        ...row,
        ...(this.isFirstRow ? { distance: '' } : { duration: ((time - this.lastTime) / 1000).toFixed(2) }),
      };
      this.isFirstRow = false;
      this.lastTime = time;
    }
  }

  private line(cells: string[]): string {
    return `${cells.map((cell) => escapeCell(cell, this.separator)).join(this.separator)}\n`;
  }
}
