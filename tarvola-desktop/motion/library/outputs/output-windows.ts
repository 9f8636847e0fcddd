import { TimeUtil } from '../foundation/time.util';
import type { DatedCoordinate, SegmentResult } from '../paths/dr-data';
import { PositionHelpService } from '../positions/position-help.service';

/** What a document shows. The last two are only there in an evaluation. */
export interface OutputContent {
  segments: SegmentResult[];
  allPositions?: DatedCoordinate[];
  evaluatePath?: DatedCoordinate[];
}

export interface OutputWindow<Data> {
  data: Data;
  /** The middle of the window. */
  date: string;
}

/** One document for each run of segments that lasts about `timeWindow`; nothing when there are no segments. */
export function split<Data>(
  content: OutputContent,
  timeWindow: number,
  build: (window: OutputContent) => Data,
): OutputWindow<Data>[] | undefined {
  const all = content.segments;
  if (all.length === 0) return undefined;
  const meanDuration = PositionHelpService.duration(PositionHelpService.fromResult(all)) / all.length;
  const size = Math.round(timeWindow / meanDuration) || 1;
  const windows: OutputWindow<Data>[] = [];
  for (let first = 0; first < all.length; first += size) {
    const segments = all.slice(first, first + size);
    const { startDate, endDate } = PositionHelpService.dates(PositionHelpService.fromResult(segments));
    const within = (points?: DatedCoordinate[]) => points?.filter(({ date }) => date >= startDate && date <= endDate);
    const data = build({
      segments,
      allPositions: within(content.allPositions),
      evaluatePath: within(content.evaluatePath),
    });
    windows.push({ data, date: TimeUtil._mid(startDate, endDate) });
  }
  return windows;
}

export function uncorrectedLines(segments: SegmentResult[]): DatedCoordinate[][] {
  return segments.map((segment) => segment.uncorrectedCoordinates).filter((points) => points.length > 0);
}
