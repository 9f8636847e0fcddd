import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { firstIndex } from '../../time/first-index';
import { isWithin, type TimeSpan, type TimeWindow, toSpan } from '../../time/time-span';
import { timeOf, windowOfFixes } from '../fixes';

const mostInitialFixes = 1000;

/**
 * The wished window if the fixes cover it or have yet to arrive. Otherwise none, or the beginning of a session too long
 * to draw at once.
 */
export function initialWindow(fixes: readonly DrPositionDto[], wished: TimeWindow | undefined): TimeWindow | undefined {
  const all = windowOfFixes(fixes);
  if (!all) return wished;
  if (wished && Object.values(toSpan(wished)).every((time) => isWithin(time, toSpan(all)))) return wished;
  return fixes.length > mostInitialFixes ? windowOfFixes(fixes.slice(0, mostInitialFixes)) : undefined;
}

/** Moves each end to its nearest fix, the later one on a tie, and keeps at least one segment between them. */
export function snapToFixes(fixes: readonly DrPositionDto[], { start, end }: TimeSpan): TimeWindow | undefined {
  if (fixes.length < 2) return undefined;
  const nearest = (time: number) => {
    const next = Math.min(
      firstIndex(fixes, (fix) => timeOf(fix) >= time),
      fixes.length - 1,
    );
    return next > 0 && time - timeOf(fixes[next - 1]) < timeOf(fixes[next]) - time ? next - 1 : next;
  };
  const first = Math.min(nearest(start), fixes.length - 2);
  return { start: fixes[first].acquisitionTime, end: fixes[Math.max(nearest(end), first + 1)].acquisitionTime };
}
