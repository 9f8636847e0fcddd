/*
 * Works out from a CSV header line how the rows below become events. First separatorOf finds the
 * separator, then layoutOf matches the header cells with the importable columns and keeps a reader
 * for each column found. The toEvent function it returns runs those readers on a row and refuses
 * an event with a fault. Headers are searched only once per file, so the work per row stays small.
 */
import { findEventFault } from '#common/event-fault';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventColumn } from '#web/items/events/columns/event-column';
import { parsingError } from '#web/shared/import/number-parsers';
import { headerNameOf } from '#web/table/config/column-values';

/** How the rows under one header line become events. */
export interface CsvLayout {
  isTessaryX: boolean;
  /** Throws an error that names the column at fault. */
  toEvent: (cells: readonly string[]) => AnyEventDto;
}

type CellReader = (cells: readonly string[]) => unknown;

/** What a byte turns into that is no UTF-8. Tessary X writes the degree sign as one. */
const undecodable = '\ufffd';

/**
 * Drops the first underscore and the first space, so ECEF_X [m] becomes ECEFX[m]. Expected headers
 * pass through here too, which makes both sides comparable.
 */
const normalised = (header: string) => header.replace('_', '').replace(' ', '').replace(undecodable, '°');

export function separatorOf(headerLine: string, fileName: string): string {
  // The most frequent separator wins, and a tie goes to the earlier one in this list. At least two
  // are needed, so a,b;c is refused.
  const [best] = [',', ';', '\t']
    .map((separator) => ({ separator, count: headerLine.split(separator).length - 1 }))
    .sort((first, second) => second.count - first.count);
  if (best.count < 2) throw new Error(`No separator found in file ${fileName}, needs to be , ; or Tab`);
  return best.separator;
}

export function layoutOf(headerCells: readonly string[], columns: readonly EventColumn[], fileName: string): CsvLayout {
  const isTessaryX = headerCells.includes('No') || headerCells.includes('No.');
  const headers = isTessaryX ? numberedChannels(headerCells.map(normalised)) : headerCells;
  const hint = headers.some((header) => header.includes(undecodable)) ? ' (the file is not UTF-8 encoded)' : '';

  const fields = columns.flatMap((column) => {
    if (!column.csvImport) return [];
    // Gives -1 for a missing optional column, which is then left out of the fields.
    const indexOf = (header: string, named = header) => {
      const index = headers.indexOf(header);
      if (index < 0 && column.csvImport === 'required') {
        throw new Error(`Did not find required column ${named} in ${fileName}${hint}`);
      }
      return index;
    };
    const index = indexOf(
      isTessaryX ? normalised(column.tessaryXHeader ?? '') : (column.csvHeader ?? headerNameOf(column)),
    );
    const timeHeader = isTessaryX && column.tessaryXTimeHeader;
    const timeIndex = timeHeader ? indexOf(normalised(timeHeader), timeHeader) : -1;
    const read = cellReader(column, isTessaryX, index, timeIndex);
    return index < 0 ? [] : { name: column.fieldName, header: headerCells[index], read };
  });

  const toEvent = (cells: readonly string[]) => {
    const event: AnyEventDto & Record<string, unknown> = { idDevice: 0 };
    for (const { name, read } of fields) {
      const value = read(cells);
      // An undefined value leaves the field out altogether, so that nothing measured is not stored
      // as a value.
      if (value !== undefined) event[name] = value;
    }
    const fault = findEventFault(event);
    if (fault) {
      // Names the column as the file spells it, and falls back to the field name when the fault
      // lies in a field without a column.
      const header = fields.find(({ name }) => name === fault.field)?.header ?? fault.field;
      throw parsingError(`${header}: ${fault.reason}`);
    }
    return event;
  };
  return { isTessaryX, toEvent };
}

/** Tessary X gives all twelve receiver channels the same two headers. */
function numberedChannels(headers: readonly string[]): string[] {
  const counts = { Sat: 0, 'C/N': 0 };
  // Sat, C/N, Sat, C/N becomes Sat1, C/N1, Sat2, C/N2; without the numbers, indexOf would find the
  // first channel each time.
  return headers.map((header) => (header === 'Sat' || header === 'C/N' ? `${header}${++counts[header]}` : header));
}

function cellReader(column: EventColumn, isTessaryX: boolean, index: number, timeIndex: number): CellReader {
  const parse = isTessaryX ? column.tessaryXParser : column.parser;
  const parseDate = column.tessaryXDateParser;
  // A short row has no cell at this index; it counts as empty.
  if (parse) return (cells) => parse(cells[index] ?? '');
  if (parseDate && timeIndex >= 0) return (cells) => parseDate(cells[index] ?? '', cells[timeIndex] ?? '');
  return (cells) => cells[index] ?? '';
}
