import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { firstIndex } from '../time/first-index';
import { type TimeWindow, toSpan } from '../time/time-span';

export function timeOf({ acquisitionTime }: DrPositionDto): number {
  return Date.parse(acquisitionTime);
}

/** Of fixes in time order, those in the window with both its ends; all of them without a window. */
export function fixesWithin<Fix extends DrPositionDto>(fixes: readonly Fix[], window?: TimeWindow): readonly Fix[] {
  if (!window) return fixes;
  const { start, end } = toSpan(window);
  return fixes.slice(
    firstIndex(fixes, (fix) => timeOf(fix) >= start),
    firstIndex(fixes, (fix) => timeOf(fix) > end),
  );
}

/** From the first to the last of the fixes. */
export function windowOfFixes(fixes: readonly DrPositionDto[]): TimeWindow | undefined {
  if (fixes.length === 0) return undefined;
  return { start: fixes[0].acquisitionTime, end: fixes[fixes.length - 1].acquisitionTime };
}
