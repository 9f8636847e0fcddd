/*
 * Turns one sensor's sessions into the list worth showing and logs what looks odd about them. Each
 * session passes through one filter callback, which drops duplicates first, then notes irregular
 * gaps, and drops short ones last. The findings collect file paths by kind, and the closing log
 * line is built from them.
 */
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { SortUtil } from '#desktop/support/sort.util';
import { TimeUtil } from '#desktop/support/time.util';

const TIME_SKIP = 100_000;

type Finding = 'shorts' | 'duplicates' | 'timeSkips' | 'backTimeSkips' | 'sectorSkips';

/** A short session from today may be the test recording that somebody has just made. */
export function isShort({ startDate, endDate }: MotionSessionDto): boolean {
  const span = TimeUtil.duration(startDate, endDate);
  // A span of zero counts as short even today, so the exception for today helps only sessions that
  // have some length.
  return span === 0 || (span < TimeUtil.seconds(Lib.motionConfig.hideSessionTimeInSecs) && !TimeUtil.isToday(endDate));
}

/** One sensor's sessions by start, without duplicates and short ones. What was noticed on the way is logged. */
export function filterSessions(dataType: MotionDataType, sessions: MotionSessionDto[], fileCount: number) {
  const paths: Record<Finding, string[]> = {
    shorts: [],
    duplicates: [],
    timeSkips: [],
    backTimeSkips: [],
    sectorSkips: [],
  };
  const seen = new Set<string>();
  const kept = SortUtil.byDate(sessions, ({ startDate }) => startDate).filter((session, index) => {
    // `push` returns the new length, so the result is true exactly when the finding holds, and the
    // path is recorded in the same step.
    const note = (finding: Finding, holds: boolean) => holds && paths[finding].push(session.binFilePath) > 0;
    const key = `${session.collarId} ${session.startDate} ${session.endDate}`;
    if (note('duplicates', seen.has(key))) return false;
    seen.add(key);
    if (index > 0) {
      const previous = sessions[index - 1];
      const pause = TimeUtil.duration(previous.endDate, session.startDate);
      note('timeSkips', pause > TIME_SKIP);
      note('backTimeSkips', pause < 0);
      note('sectorSkips', previous.endSector + 1 < session.startSector);
    }
    // Short sessions are dropped last, so they have already entered `seen` and the gap checks.
    return !note('shorts', isShort(session));
  });

  // A file is listed once per finding: three short sessions in one file give "shorts: 3 in 1
  // files".
  const statistics = [
    `sessions stats all collars ${dataType}:`,
    `bin files: ${fileCount}`,
    `sessions: ${sessions.length}`,
    `filtered: ${kept.length}`,
    ...Object.entries(paths).map(([finding, files]) => `${finding}: ${files.length} in ${new Set(files).size} files`),
  ];
  if (fileCount > 0) LogUtil.do(statistics.join(', '));
  return kept;
}
