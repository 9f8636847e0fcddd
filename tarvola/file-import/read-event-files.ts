/*
 * Turns the chosen files into one flat list of events for the target type. The files are read one
 * after another in the given order, each by the KPF or the CSV reader, and the lists are joined
 * before the steps that work on all events together. An error thrown on the way rejects the
 * promise, so the caller never gets a partial list.
 */
import { DateTime } from 'luxon';
import { ErrorEnum } from '#common/error.enum';
import { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { CollarDto } from '#common/records/items/device';
import type { EventColumn } from '#web/items/events/columns/event-column';
import { readKpfFile } from '#web/shared/kpf/kpf-file';
import {
  type DateFormat,
  resolveAlarmMessages,
  resolveDateFormat,
  restoreActivityChannels,
  withoutDuplicates,
} from './adjust-events';
import { readCsvFile } from './csv/read-csv-file';

export type FileKind = 'CSV' | 'KPF';

export interface ReadingOptions {
  target: EventType;
  columns: readonly EventColumn[];
  kinds: readonly FileKind[];
  collars: readonly CollarDto[];
  /** The collar of a single KPF file that names none. */
  deviceIdFallback?: number;
  askDateFormat: () => Promise<DateFormat | undefined>;
}

/**
 * In bytes, 1,073,741,824; a total of exactly this size still passes.
 */
const sizeLimit = 1024 ** 3;

/** The events of all files, ready to be stored. The first fault ends it, with an error that is meant for the user. */
export async function readEventFiles(files: readonly File[], options: ReadingOptions): Promise<AnyEventDto[]> {
  const { target, columns, kinds, collars } = options;
  if (target === 'VirtualFence') throw new Error(ErrorEnum.FENCE_EVENT_IMPORT);
  if (files.reduce((total, { size }) => total + size, 0) > sizeLimit)
    throw new Error('Total file size exceeds the 1GB limit.');

  const scts = DateTime.utc().startOf('second').toISO();
  // With several files the fallback is dropped, because one id would otherwise stand for KPF files
  // of different collars.
  const deviceIdFallback = files.length === 1 ? options.deviceIdFallback : undefined;
  const eventsByFile: AnyEventDto[][] = [];
  for (const file of files) {
    const name = file.name.toLowerCase();
    // The name is in lower case here, so TRACK.KPF matches too.
    if (kinds.includes('KPF') && name.endsWith('.kpf')) {
      eventsByFile.push(readKpfFile(await file.arrayBuffer(), { fileName: file.name, scts, deviceIdFallback }));
    } else if (kinds.includes('CSV') && (file.type === 'text/csv' || name.endsWith('.csv'))) {
      const { events, isTessaryX } = await readCsvFile(file, columns);
      if (target === 'Activity' && !isTessaryX) restoreActivityChannels(events, collars);
      eventsByFile.push(events);
    } else {
      throw new Error(`${file.name} is not a supported ${kinds.join(' or ')} file.`);
    }
  }

  const events = eventsByFile.flat();
  if (target === 'Separation') resolveAlarmMessages(events);
  // Takes the joined list, so the question about the date format covers all files at once.
  await resolveDateFormat(events, options.askDateFormat);
  return target === 'Position' ? withoutDuplicates(events) : events;
}
