import { positive } from '../../model/schedule-frame';
import { WEEK_MINUTES } from '../../model/schedule-limits';
import { nextDayLabel, periodLabel, type StartDate } from '../period-texts';
import type { ActiveWindow } from '../period-window';

/** "wrap" is the end of a window that reaches into the next period. */
export type HandleName = 'start' | 'end' | 'wrap';

export interface Handle {
  name: HandleName;
  accessibleName: string;
  value: number;
  max: number;
  label: string;
}

const bubbleGapPixels = 8;

/** The handles that a window shows, the start first. */
export function handlesOf({ offset, duration }: ActiveWindow, period: number, startDate: StartDate): Handle[] {
  const end = offset + duration;
  const labelOf = (minutes: number) => periodLabel(minutes, period, startDate);
  const handles: Handle[] = [
    { name: 'start', accessibleName: 'Schedule start', value: offset, max: end, label: labelOf(offset) },
  ];
  if (end <= period) {
    handles.push({ name: 'end', accessibleName: 'Schedule end', value: end, max: period, label: labelOf(end) });
  }
  if (end > period || (end === period && offset > 0)) {
    const value = end - period;
    const label = period === WEEK_MINUTES ? labelOf(end) : nextDayLabel(value);
    handles.push({ name: 'wrap', accessibleName: 'Schedule end on the next day', value, max: offset, label });
  }
  return handles;
}

/** The window after one handle has moved as far towards a value as it can. It keeps at least one minute. */
export function moveHandle(
  { offset, duration }: ActiveWindow,
  name: HandleName,
  value: number,
  period: number,
  maxOffset = period,
): ActiveWindow {
  const end = offset + duration;
  switch (name) {
    case 'start': {
      const start = Math.max(positive(end - period), Math.min(value, end - 1, maxOffset - 1, period - 1));
      return { offset: start, duration: end - start };
    }
    case 'end':
      return { offset, duration: Math.max(1, Math.min(value, period) - offset) };
    case 'wrap':
      return { offset, duration: period - offset + positive(Math.min(value, offset)) };
  }
}

/** Where an end's label would run into the start's, the right-hand one of the two moves to a second row. */
export function loweredBubbles(handles: Handle[], widths: number[], pixelsPerMinute: number): HandleName[] {
  if (pixelsPerMinute === 0) return [];
  const [start, ...ends] = handles.map((handle, index) => ({ ...handle, width: widths[index] ?? 0 }));
  return ends
    .filter(
      (end) => Math.abs(end.value - start.value) * pixelsPerMinute < (end.width + start.width) / 2 + bubbleGapPixels,
    )
    .map((end) => (end.value >= start.value ? end.name : start.name));
}
