import { toDateTime } from '#web/shared/dates/date-time';
import type { DatatableExportOptions } from '#web/shared/dialogs/export-options/export-options';
import { buildKmlTrack, type TrackPosition } from '#web/shared/kml/kml-track';
import { memberOf } from '#web/shared/objects/member-of';
import { columnsNamed } from '../config/column-values';
import type { DatatableColumn } from '../config/datatable-column';
import type { DatatableConfig } from '../config/datatable-config';
import { rowId } from '../selection/row-ids';
import { csvPieces } from './csv-text';
import { downloadFiles } from './export-files';

type GroupKey = string | number | null | undefined;

interface MarkerColors {
  oldestMarkerColor?: string | null;
  newestMarkerColor?: string | null;
}

export interface MultipleFileOptions<Row> {
  /** Rows without a key are left out. */
  groupBy: (row: Row) => GroupKey;
  titleName: (rows: Row[], key: string) => string;
}

export interface DatatableExportRequest<Row> {
  data: readonly Row[];
  columnOrder: readonly string[];
  exportOptions: DatatableExportOptions;
  datatableConfig: Pick<DatatableConfig<Row>, 'title' | 'columns'>;
  userPreferences?: MarkerColors | null;
  multipleFileOptions?: MultipleFileOptions<Row>;
}

const csvType = 'text/csv;charset=utf-8';
const kmlType = 'application/vnd.google-earth.kml+xml';

/** Turns table rows into files for the user to save. */
export class DatatableExporter {
  /** Exports in whichever form the options ask for, KML included. */
  static csv<Row>(request: DatatableExportRequest<Row>): void {
    const { data, exportOptions, userPreferences } = request;
    if (data.length === 0) return;
    if (exportOptions.exportType === 'kml') {
      DatatableExporter.kml(data, userPreferences);
    } else if (exportOptions.exportType === 'csv') {
      (exportOptions.isSingleFile ? DatatableExporter.singleCsv : DatatableExporter.multipleCsv)(request);
    }
  }

  static singleCsv<Row>(request: DatatableExportRequest<Row>): void {
    downloadCsv(request, [{ rows: request.data, name: DatatableExporter.titleName(request.data) }]);
  }

  static multipleCsv<Row>(request: DatatableExportRequest<Row>): void {
    const { groupBy, titleName } = request.multipleFileOptions ?? {
      groupBy: deviceOf,
      titleName: DatatableExporter.titleName,
    };
    const groups = DatatableExporter.groupBy(request.data, groupBy);
    downloadCsv(
      request,
      groups.map(([key, rows]) => ({ rows, name: titleName(rows, key) })),
    );
  }

  /** One track for each device that has a position with coordinates. */
  static kml(rows: readonly unknown[], colors?: MarkerColors | null): void {
    const time = timestamp();
    const files = DatatableExporter.groupBy(rows, deviceOf).flatMap(([device, positions]) => {
      const track = buildKmlTrack(
        oldestFirst(positions.filter(isPosition)),
        device,
        colors?.oldestMarkerColor,
        colors?.newestMarkerColor,
      );
      return track ? { name: `Positions-${device}-${time}.kml`, pieces: [track] } : [];
    });
    downloadFiles(files, kmlType, `Positions-${time}.zip`);
  }

  static columns<Row>(order: readonly string[], columns: readonly DatatableColumn<Row>[]): DatatableColumn<Row>[] {
    return columnsNamed(order, columns).filter((column) => !column.disableCsvExport);
  }

  /** The part of a file name that tells whose rows these are. */
  static titleName(rows: readonly unknown[]): string {
    const device = deviceOf(rows[0]);
    if (device && rows.every((row) => deviceOf(row) === device)) return `Collar${device}-`;
    const name = rows.length === 1 && memberOf(rows[0], 'name');
    return name ? `${name}-` : '';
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

function downloadCsv<Row>(
  request: DatatableExportRequest<Row>,
  groups: { rows: readonly Row[]; name: string }[],
): void {
  const columns = DatatableExporter.columns(request.columnOrder, request.datatableConfig.columns);
  if (columns.length === 0) return;
  const title = (request.datatableConfig.title || 'Export').replace(' ', '-');
  const time = timestamp();
  const files = groups.map(({ rows, name }) => ({
    name: `${title}-${name.replace(' ', '-')}${time}.csv`,
    pieces: csvPieces(rows, columns, request.exportOptions.csvSeparator),
  }));
  downloadFiles(files, csvType, `${title}-${time}.zip`);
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
