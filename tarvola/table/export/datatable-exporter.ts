import { toDateTime } from '#web/shared/dates/date-time';
import type { DatatableExportOptions } from '#web/shared/dialogs/export-options/export-options';
import { memberOf } from '#web/shared/objects/member-of';
import { columnsNamed } from '../config/column-values';
import type { DatatableColumn } from '../config/datatable-column';
import type { DatatableConfig } from '../config/datatable-config';
import { rowId } from '../selection/row-ids';
import { csvHeader, csvLines } from './csv-text';
import { downloadFiles, type ExportFile } from './export-files';
import { GrowingFile } from './growing-file';
import { kmlTrackPieces, type TrackPosition } from './kml/kml-track';
import { RowsOwner } from './rows-owner';

type GroupKey = string | number | null | undefined;

interface MarkerColors {
  oldestMarkerColor?: string | null;
  newestMarkerColor?: string | null;
}

export interface MultipleFileOptions<Row> {
  /** Rows without a key are left out. */
  groupBy: (row: Row) => GroupKey;
  titleName: (key: string) => string;
}

export interface DatatableExportRequest<Row> {
  /** All rows, or portions of them when they may be too many to be held at once. */
  data: readonly Row[] | AsyncIterable<readonly Row[]>;
  columnOrder: readonly string[];
  exportOptions: DatatableExportOptions;
  datatableConfig: Pick<DatatableConfig<Row>, 'title' | 'columns'>;
  userPreferences?: MarkerColors | null;
  multipleFileOptions?: MultipleFileOptions<Row>;
}

const csvType = 'text/csv;charset=utf-8';
const kmlType = 'application/vnd.google-earth.kml+xml';

/** Turns table rows into files for the user to save. Nothing is saved before all of it is written. */
export class DatatableExporter {
  /**
   * Exports in whichever form the options ask for. For KML, portions have to come in the order of their devices.
   */
  static async csv<Row>(request: DatatableExportRequest<Row>): Promise<void> {
    const { exportType } = request.exportOptions;
    if (exportType === 'kml') await exportKml(request);
    else if (exportType === 'csv') await exportCsv(request);
  }

  static columns<Row>(order: readonly string[], columns: readonly DatatableColumn<Row>[]): DatatableColumn<Row>[] {
    return columnsNamed(order, columns).filter((column) => !column.disableCsvExport);
  }

  /** Whole-number keys come first and in ascending order, as an object keeps them; the others as they first occur. */
  static groupBy<Row>(rows: readonly Row[], keyOf: (row: Row) => GroupKey): [string, Row[]][] {
    const groups: Record<string, Row[]> = Object.create(null);
    for (const row of rows) {
      const key = keyOf(row) ?? '';
      if (key !== '') (groups[key] ??= []).push(row);
    }
    return Object.entries(groups);
  }
}

/** One file, or one for each group of rows. */
async function exportCsv<Row>(request: DatatableExportRequest<Row>): Promise<void> {
  const { exportOptions, datatableConfig, multipleFileOptions } = request;
  const columns = DatatableExporter.columns(request.columnOrder, datatableConfig.columns);
  if (columns.length === 0) return;
  const time = timestamp();
  const separator = exportOptions.csvSeparator;
  const keyOf = exportOptions.isSingleFile ? () => 'all' : (multipleFileOptions?.groupBy ?? deviceOf);
  const groups: Record<string, { file: GrowingFile; owner: RowsOwner }> = Object.create(null);
  for await (const portion of portionsOf(request)) {
    for (const [key, rows] of DatatableExporter.groupBy(portion, keyOf)) {
      if (!groups[key]) {
        groups[key] = { file: new GrowingFile(), owner: new RowsOwner() };
        await groups[key].file.write(csvHeader(columns, separator));
      }
      groups[key].owner.add(rows);
      await groups[key].file.write(csvLines(rows, columns, separator));
    }
  }

  const title = (datatableConfig.title || 'Export').replace(' ', '-');
  const files: ExportFile[] = [];
  for (const [key, { file, owner }] of Object.entries(groups)) {
    const name = exportOptions.isSingleFile || !multipleFileOptions ? owner.title : multipleFileOptions.titleName(key);
    files.push({ name: `${title}-${name.replace(' ', '-')}${time}.csv`, content: file.finish(csvType) });
  }
  await downloadFiles(files, `${title}-${time}.zip`);
}

/** One track for each device that has a position with coordinates. */
async function exportKml<Row>(request: DatatableExportRequest<Row>): Promise<void> {
  const { userPreferences: colors } = request;
  const time = timestamp();
  // As with the groups of a CSV export, the devices come in the order of their numbers.
  const tracks: Record<string, Blob> = Object.create(null);
  for await (const [device, positions] of byDevice(portionsOf(request))) {
    const file = new GrowingFile();
    // Of two positions at the same time the newer message goes first, as in the tables.
    const track = oldestFirst(positions.filter(isPosition).toReversed());
    for (const piece of kmlTrackPieces(track, device, colors?.oldestMarkerColor, colors?.newestMarkerColor)) {
      await file.write(piece);
    }
    const content = file.finish(kmlType);
    if (content.size > 0) tracks[device] = content;
  }
  const files = Object.entries(tracks).map(([device, content]) => ({
    name: `Positions-${device}-${time}.kml`,
    content,
  }));
  await downloadFiles(files, `Positions-${time}.zip`);
}

async function* portionsOf<Row>({ data }: DatatableExportRequest<Row>): AsyncGenerator<readonly Row[]> {
  if (Symbol.asyncIterator in data) yield* data;
  else yield data;
}

/** Holds the rows of only one device at a time. */
async function* byDevice(portions: AsyncIterable<readonly unknown[]>): AsyncGenerator<[string, unknown[]]> {
  let current: [string, unknown[]] | undefined;
  for await (const portion of portions) {
    for (const [device, rows] of DatatableExporter.groupBy(portion, deviceOf)) {
      if (current?.[0] === device) {
        for (const row of rows) current[1].push(row);
      } else {
        if (current) yield current;
        current = [device, rows];
      }
    }
  }
  if (current) yield current;
}

function deviceOf(row: unknown): GroupKey {
  return rowId(row, 'idDevice');
}

function isPosition(row: unknown): row is TrackPosition {
  return typeof memberOf(row, 'latitude') === 'number';
}

function oldestFirst(positions: readonly TrackPosition[]): TrackPosition[] {
  return positions
    .map((position) => ({ position, time: Date.parse(position.acquisitionTime ?? '') || 0 }))
    .sort((first, second) => first.time - second.time)
    .map(({ position }) => position);
}

function timestamp(): string {
  return toDateTime(Date.now()).toFormat('yyyy-MMM-dd_HH-mm-ss');
}
