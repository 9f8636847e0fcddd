import { join } from 'node:path';
import { DateTime } from 'luxon';
import { ErrorEnum } from '#common/error.enum';
import type { MotionCsvExportOptions, MotionSessionDto } from '#common/records/motion/motion-file';
import { TimeUtil } from '#desktop/support/time.util';
import { SessionHelpService } from '../../library/sessions/session-help.service';

const SAMPLES_PER_PIECE = 1_000_000;

const calendars = {
  yearly: { unit: 'year', fileName: 'yyyy' },
  monthly: { unit: 'month', fileName: 'yyyy-MM' },
  daily: { unit: 'day', fileName: 'yyyy-MM-dd' },
} as const;

/** The sessions are of one collar and sensor, and sorted by start. Without an end, all that follows is exported. */
export type CsvExport = MotionCsvExportOptions & { startDate: string };

/** One data request, from its start up to, but without, its end. */
export interface Piece {
  session: MotionSessionDto;
  startDate: string;
  endDate: string;
  path: string;
}

interface Span {
  start: number;
  end: number;
}

type NamedSpan = Span & { name: string };

/** The character that a page's choice of separator stands for. */
export function separatorOf({ separator }: { separator: string }): string {
  return separator === 'Tab' ? '\t' : separator;
}

/** Cuts an export into data requests and names the file of each. `singleName` serves when it is not split by date. */
export function getCalls(options: CsvExport, folder: string, singleName: string): Piece[] {
  const partCounts = new Map<string, number>();
  const pathOf = (name: string) => {
    const part = partCounts.get(name) ?? 0;
    partCounts.set(name, part + 1);
    return join(folder, options.excelOptimized ? `${name}-Part${String(part).padStart(3, '0')}.csv` : `${name}.csv`);
  };

  const from = Date.parse(options.startDate);
  const limit = options.endDate ? Date.parse(options.endDate) : Infinity;
  let covered = -Infinity;
  const wholes = options.sessions.flatMap((session) => {
    const start = Math.max(covered, Date.parse(session.startDate));
    const end = Math.min(limit, Date.parse(session.endDate));
    covered = Math.max(covered, end);
    return start < end ? [{ session, start, end }] : [];
  });
  const spans = wholes.flatMap(({ session, start, end }, index) => {
    const isContinued = wholes[index + 1]?.start === end;
    const whole = { start: Math.max(from, start), end: isContinued ? end : Math.min(limit, end + restOf(session)) };
    return [...byCalendar(whole, options.split, singleName)].flatMap(({ name, ...span }) =>
      [...bySize(span, session.sampleRate)].map((part) => ({ session, ...part, path: pathOf(name) })),
    );
  });
  if (spans.length === 0) throw ErrorEnum.NOT_FOUND;
  return spans.map(({ session, start, end, path }) => ({
    session,
    startDate: TimeUtil.toString(start),
    endDate: TimeUtil.toString(end),
    path,
  }));
}

/**
 * The longest that a recording goes on behind its session's `endDate`, the second in which its last sector begins.
 * Samples are up to twice as far apart as the rate says.
 */
function restOf(session: MotionSessionDto): number {
  return 1000 + 2 * SessionHelpService.deltaT(session);
}

/** Each span ends at the very instant at which the next begins, so that no sample falls between them. */
function* byCalendar({ start, end }: Span, split: CsvExport['split'], singleName: string): Generator<NamedSpan, void> {
  if (split === 'single file') {
    yield { start, end, name: singleName };
    return;
  }
  const { unit, fileName } = calendars[split] ?? calendars.daily;
  for (let from = start; from < end;) {
    const date = DateTime.fromMillis(from, { zone: 'utc', locale: 'en' });
    const next = date.endOf(unit).toMillis() + 1;
    yield { start: from, end: Math.min(next, end), name: date.toFormat(fileName) };
    from = next;
  }
}

function* bySize({ start, end }: Span, sampleRate: number): Generator<Span> {
  const count = Math.ceil((end - start) / ((SAMPLES_PER_PIECE * 1000) / sampleRate));
  const step = Math.round((end - start) / count);
  for (let index = 0; index < count; index++) {
    yield { start: start + index * step, end: index === count - 1 ? end : start + (index + 1) * step };
  }
}
