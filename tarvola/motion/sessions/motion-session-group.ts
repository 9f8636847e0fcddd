import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { day, durationOf, hour, spanOf } from '../time/time-span';

const sectorBytes = 512;
const gaussPerCount = 0.0015;
const sharedSettings = [
  'collarId',
  'binFilePath',
  'dataType',
  'binFormat',
  'sampleRate',
  'sensorRange',
  'isFullResolution',
] as const;

/** Sessions that follow one another in one file with the same settings: a row of the motion table. */
export interface MotionSessionGroup extends Pick<
  MotionSessionDto,
  Exclude<(typeof sharedSettings)[number], 'binFilePath'> | 'startDate' | 'endDate'
> {
  /** Stays the same when the list is loaded again. */
  id: string;
  /** Milliseconds. */
  duration: number;
  /** Bytes. */
  size: number;
  /** The value of one count, in g or gauss. */
  resolution: number;
  sessions: MotionSessionDto[];
  color: string;
}

export function sectorCount(sessions: readonly MotionSessionDto[]): number {
  return sessions.reduce((sum, { startSector, endSector }) => sum + endSector - startSector + 1, 0);
}

export function sortSessions(sessions: readonly MotionSessionDto[]): MotionSessionDto[] {
  return [...sessions].sort(
    (first, second) =>
      first.collarId - second.collarId ||
      first.dataType.localeCompare(second.dataType) ||
      Date.parse(first.startDate) - Date.parse(second.startDate),
  );
}

/** Drops sessions of a sorted list that hold nothing of their own, because one or both of their neighbours have it all. */
export function withoutOverlapped(sessions: readonly MotionSessionDto[]): readonly MotionSessionDto[] {
  const kept: MotionSessionDto[] = [];
  for (const session of sessions) {
    const last = kept.at(-1);
    if (!holdsMoreThan(session, last)) continue;
    if (last && !holdsMoreThan(last, kept.at(-2), session)) kept.pop();
    kept.push(session);
  }
  return kept;
}

function holdsMoreThan(session: MotionSessionDto, before?: MotionSessionDto, after?: MotionSessionDto): boolean {
  const isSameSensor = (other?: MotionSessionDto): other is MotionSessionDto =>
    other?.collarId === session.collarId && other.dataType === session.dataType;
  const { start, end } = spanOf(session);
  const ownStart = isSameSensor(before) ? Math.max(start, spanOf(before).end) : start;
  const ownEnd = isSameSensor(after) ? Math.min(end, spanOf(after).start) : end;
  return ownStart < ownEnd;
}

/** The rows of a sorted list, with hues spread round the colour wheel. */
export function groupSessions(sessions: readonly MotionSessionDto[]): MotionSessionGroup[] {
  const runs: MotionSessionDto[][] = [];
  sessions.forEach((session, index) => {
    if (index > 0 && continues(sessions[index - 1], session)) runs[runs.length - 1].push(session);
    else runs.push([session]);
  });

  return runs.map((run, index) => {
    const { collarId, dataType, startDate, sampleRate, binFormat, isFullResolution, sensorRange } = run[0];
    const { endDate } = run[run.length - 1];
    return {
      id: [collarId, dataType, startDate].join('_'),
      collarId,
      dataType,
      startDate,
      endDate,
      sampleRate,
      binFormat,
      isFullResolution,
      sensorRange,
      duration: durationOf({ startDate, endDate }),
      size: sectorCount(run) * sectorBytes,
      resolution: resolutionOf(run[0]),
      sessions: run,
      color: `hsl(${Math.round((360 * index) / runs.length)}, 80%, 45%)`,
    };
  });
}

function continues(previous: MotionSessionDto, next: MotionSessionDto): boolean {
  const gap = Date.parse(next.startDate) - Date.parse(previous.endDate);
  return (
    sharedSettings.every((setting) => previous[setting] === next[setting]) &&
    previous.endSector < next.startSector &&
    gap < day &&
    gap > -hour
  );
}

function resolutionOf({ dataType, isFullResolution, sensorRange = 0 }: MotionSessionDto): number {
  if (dataType === 'MAG') return isFullResolution ? gaussPerCount : gaussPerCount * 255;
  // In its 16 g range the sensor counts as if the full scale were 24 g.
  return (sensorRange === 16 ? 24 : Math.round(sensorRange)) / 128;
}
