import type { AnyEventDto } from '#common/records/events/any-event';
import { failureMessage } from '#web/core/requests/failure-message';
import type { EventColumn } from '#web/items/events/columns/event-column';
import { type CsvLayout, layoutOf, separatorOf } from './csv-layout';
import { CellSplitter, linesOf } from './csv-lines';

export interface EventFile {
  events: AnyEventDto[];
  isTessaryX: boolean;
}

/** Throws an error that is meant for the user. */
export async function readCsvFile(file: File, columns: readonly EventColumn[]): Promise<EventFile> {
  const events: AnyEventDto[] = [];
  /** As a spreadsheet counts them. */
  let row = 0;
  let headerLine: string | undefined;
  let table: (CsvLayout & { splitter: CellSplitter }) | undefined;
  let width = 0;
  /** Whether the last line, which is blank in a whole file or ends its last row, has fewer cells than the one before. */
  let isCutOff = false;

  for await (const lines of linesOf(file)) {
    for (const line of lines) {
      if (!table?.splitter.isInsideQuotes) row++;
      if (headerLine === undefined) {
        headerLine = line;
      } else if (table || line) {
        // Not before the first row: a file without rows is refused for that, whatever its header.
        table ??= tableUnder(headerLine, columns, file.name);
        const cells = table.splitter.split(line);
        isCutOff = line !== '' && !!cells && cells.length < width;
        width = cells?.length ?? width;
        if (!cells?.some(Boolean)) continue;
        try {
          events.push(table.toEvent(cells));
        } catch (failure) {
          throw new Error(`${failureMessage(failure)} (row ${row} of ${file.name})`, { cause: failure });
        }
      }
    }
  }

  if (table?.splitter.isInsideQuotes) throw new Error(`A quoted cell is never closed in file: ${file.name}`);
  if (isCutOff) throw new Error(`${file.name} breaks off within row ${row}. Copy or export it again.`);
  if (!table || events.length === 0) throw new Error(`No rows found in file: ${file.name}`);
  return { events, isTessaryX: table.isTessaryX };
}

function tableUnder(headerLine: string, columns: readonly EventColumn[], fileName: string) {
  if (headerLine.includes('\0'))
    throw new Error(`${fileName} is not UTF-8 encoded. Save it as "CSV UTF-8" and try again.`);
  const splitter = new CellSplitter(separatorOf(headerLine, fileName));
  return { splitter, ...layoutOf(splitter.split(headerLine) ?? [], columns, fileName) };
}
