import type { AnyEventDto } from '#common/records/events/any-event';
import { alarmingCellStyle } from '#web/shared/colors/indian-color';
import type { CellParser } from '#web/shared/import/number-parsers';
import type { DatatableColumn } from '#web/table/config/datatable-column';

/** How a column is read back from a file: from our own export, or from that of Tessary X. */
export interface ImportSpec {
  /** A column without it is not imported. */
  csvImport?: 'required' | 'optional';
  parser?: CellParser<unknown>;
  tessaryXHeader?: string;
  /** Tessary X splits a time over two cells; `tessaryXHeader` then names the date. */
  tessaryXTimeHeader?: string;
  tessaryXParser?: CellParser<unknown>;
  tessaryXDateParser?: (date: string, time: string) => string;
}

export type EventColumn = DatatableColumn<AnyEventDto> & ImportSpec;

/** The users' stored table settings hold these ids, so they must never change. */
export function withColumnIds(columns: readonly (readonly [id: number, column: EventColumn])[]): EventColumn[] {
  return columns.map(([columnId, column]) => ({ ...column, columnId }));
}

export function hidden(column: EventColumn): EventColumn {
  return { ...column, hide: true };
}

/** A column that shows one field in words. */
export function translated<Field extends keyof AnyEventDto>(
  fieldName: Field,
  toText: (value: AnyEventDto[Field]) => unknown,
): EventColumn {
  return { fieldName, translator: (row) => toText(row[fieldName]) };
}

export function redWhen(isAlarming: (row: AnyEventDto) => boolean | undefined): Pick<EventColumn, 'cellStyle'> {
  return { cellStyle: (row) => (isAlarming(row) ? alarmingCellStyle : undefined) };
}

export function imported(
  parser: CellParser<unknown>,
  tessaryXHeader: string,
  tessaryXParser: CellParser<unknown>,
): ImportSpec {
  return { csvImport: 'required', parser, tessaryXHeader, tessaryXParser };
}

/** Both formats are read alike, but their error messages name the column differently. */
export function importedNumber(
  parserFor: (label: string) => CellParser<unknown>,
  label: string,
  tessaryXHeader = label,
  tessaryXLabel = tessaryXHeader,
): ImportSpec {
  return imported(parserFor(label), tessaryXHeader, parserFor(tessaryXLabel));
}
