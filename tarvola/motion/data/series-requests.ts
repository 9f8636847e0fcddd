import type { MotionDataRequest } from '#common/records/motion/motion-data';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { isoText, spanOf, type TimeSpan } from '../time/time-span';

/** Shares a point budget among the parts of the sessions that lie in the span. No time is asked for twice. */
export function seriesRequests(
  sessions: readonly MotionSessionDto[],
  span: TimeSpan,
  budget: number,
): MotionDataRequest[] {
  const requests: MotionDataRequest[] = [];
  let cursor = span.start;
  for (const session of sessions) {
    const recorded = spanOf(session);
    const start = Math.max(recorded.start, cursor);
    const end = Math.min(recorded.end, span.end);
    if (start >= end) continue;
    cursor = end;
    requests.push({
      session,
      startDate: isoText(start),
      endDate: isoText(end),
      sampleSize: Math.max(Math.floor((budget * (end - start)) / (span.end - span.start)), 2),
      sampleType: 'single',
      responseIncludes: { xyz: true, time: true, temperature: session.binFormat === 'COLLAR' },
    });
  }
  return requests;
}
