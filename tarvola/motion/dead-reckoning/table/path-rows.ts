/*
 * Turns computed paths into rows for the results table and describes the columns that show them.
 * `pathRows` unpacks the coordinates of each path by `pointFields` and marks every row as a fix or
 * an estimate, from which `rowTint` takes its colour. The columns read a row through translators
 * that put a dash where a number is absent, since a row made from a fix alone holds just time and
 * place.
 */
import type { DrPathDto, DrPositionDto } from '#common/records/motion/dead-reckoning';
import { Translator } from '#web/shared/format/translator';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import { isoText } from '../../time/time-span';
import { timeOf } from '../fixes';
import { readPoints } from '../geometry/read-points';

/** In the order in which the shell packs them. */
const pointFields = [
  'latitude',
  'longitude',
  'time',
  'distance',
  'speed',
  'roll',
  'pitch',
  'vedba',
  'heading',
  'deltaRoll',
  'deltaPitch',
] as const;

type Measure = (typeof pointFields)[number] | 'duration';

export type PathRow = Partial<Record<Measure, number>> & { time: number; type: 'GPS' | 'EST' };

/** Every point of every path, of which the last is its closing fix. The first fix comes before them, also behind a gap. */
export function pathRows(paths: readonly DrPathDto[]): PathRow[] {
  const fixRow = (fix: DrPositionDto): PathRow => ({
    type: 'GPS',
    time: timeOf(fix),
    latitude: fix.latitude,
    longitude: fix.longitude,
  });
  const rows: PathRow[] = [];
  for (const { startPosition, coordinates, endPosition } of paths) {
    // The start is added only if it is later than the last row, so a path that begins at the fix
    // where the one before it ended adds no second row. For the first path -Infinity lets it in.
    if (timeOf(startPosition) > (rows.at(-1)?.time ?? -Infinity)) rows.push(fixRow(startPosition));
    const points = readPoints(coordinates, pointFields);
    // Without points there is no closing fix among them, so the end position takes its place,
    // without a duration.
    if (points.length === 0) rows.push(fixRow(endPosition));
    points.forEach((point, index) => {
      // Seconds since the row above, which may be the start fix just added or the end of the path
      // before.
      const duration = (point.time - rows[rows.length - 1].time) / 1000;
      rows.push({ ...point, duration, type: index === points.length - 1 ? 'GPS' : 'EST' });
    });
  }
  return rows;
}

const arrows = ['↑', '↗', '→', '↘', '↓', '↙', '←', '↖'];

export function headingText(heading: number): string {
  // The remainder keeps the sign of the heading, so a full turn is added: -90 becomes 270.
  const bearing = ((heading % 360) + 360) % 360;
  // 350 / 45 rounds to 8, and the remainder brings it back to the first arrow. The number is shown
  // as it came, so -90 reads "← -90°".
  return `${arrows[Math.round(bearing / 45) % arrows.length]} ${Math.round(heading)}°`;
}

export function rowTint({ type }: PathRow, isStrong = false): string {
  return type === 'GPS'
    ? `rgba(10, 86, 200, ${isStrong ? 0.35 : 0.12})`
    : `rgba(255, 213, 79, ${isStrong ? 0.35 : 0.15})`;
}

type Column = DatatableColumn<PathRow>;

function measure(columnId: number, fieldName: Measure, decimals: number, texts: Partial<Column> = {}): Column {
  const translator = ({ [fieldName]: value = NaN }: PathRow) => (Number.isNaN(value) ? '-' : value.toFixed(decimals));
  return { columnId, fieldName, translator, compactModeSize: 4, compactModeFloatNumber: true, ...texts };
}

export const pathColumns: Column[] = [
  {
    columnId: 1,
    fieldName: 'time',
    headerName: 'Time [UTC]',
    translator: ({ time }) => Translator.utcDateWithMillies(isoText(time)),
  },
  {
    columnId: 11,
    fieldName: 'type',
    headerHoverText: 'GPS fix or Dead Reckoning estimate',
    cellStyle: (row) => ({ background: rowTint(row, true) }),
  },
  measure(2, 'duration', 2, { headerName: 'Duration [s]' }),
  measure(3, 'latitude', 6),
  measure(4, 'longitude', 6),
  measure(5, 'distance', 2, {
    headerName: 'Distance [m]',
    headerHoverText: 'Corrected distance with resolution applied before correction',
  }),
  measure(6, 'speed', 2, { headerName: 'Speed [m/s]', headerHoverText: 'Estimated Speed' }),
  measure(7, 'roll', 1, { headerName: 'Roll [°]', csvHeader: 'Roll [deg]' }),
  measure(12, 'deltaRoll', 1, {
    headerName: 'Δ Roll [°/s]',
    headerHoverText: 'Roll angular change rate',
    csvHeader: 'Delta Roll [deg/s]',
  }),
  measure(8, 'pitch', 1, {
    headerName: 'Pitch [°]',
    headerHoverText: 'Angle relative to average down',
    csvHeader: 'Pitch [deg]',
  }),
  measure(13, 'deltaPitch', 1, {
    headerName: 'Δ Pitch [°/s]',
    headerHoverText: 'Pitch angular change rate',
    csvHeader: 'Delta Pitch [deg/s]',
  }),
  measure(9, 'vedba', 3, { headerName: 'VEDBA' }),
  {
    columnId: 10,
    fieldName: 'heading',
    translator: ({ heading = NaN }) => (Number.isNaN(heading) ? '-' : headingText(heading)),
  },
];
