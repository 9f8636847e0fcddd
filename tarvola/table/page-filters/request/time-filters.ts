/*
 * Copies the time part of the filter state into an event request, which it changes in place. Each
 * axis writes to its own pair of bounds, looked up in one table, while `lastX` is a single field
 * for all of them. A fixed span is copied as it stands; a recent window is worked out from the
 * current time at the moment of the call.
 */
import { optionalNumber } from '#web/shared/forms/optional-number';
import type { Count, EventFilterRequest, PageFilterState, TimeAxis } from './page-filter-state';

const bounds = {
  utc: { after: 'afterUTC', before: 'beforeUTC' },
  scts: { after: 'afterSCTS', before: 'beforeSCTS' },
  dts: { after: 'afterDTS', before: 'beforeDTS' },
} as const;

/** By unit, on the local calendar. A day that the month lacks runs on into the next. */
const stepsBack: Partial<Record<string, (time: Date, count: number) => void>> = {
  // Hours are fixed lengths of time. The other units step the local calendar, so the clock time
  // survives a daylight saving change.
  h: (time, count) => time.setTime(time.getTime() - count * 3_600_000),
  d: (time, count) => time.setDate(time.getDate() - count),
  w: (time, count) => time.setDate(time.getDate() - 7 * count),
  M: (time, count) => time.setMonth(time.getMonth() - count),
  y: (time, count) => time.setFullYear(time.getFullYear() - count),
};

function recentWindow(axis: TimeAxis) {
  return (request: EventFilterRequest, unit: string | null | undefined, size: Count): void => {
    const count = optionalNumber(size);
    if (count === undefined) return;
    // `p` sets `lastX` and carries on; having no step back, it gets an upper bound but no lower
    // one.
    if (unit === 'units' || unit === 'p') request.lastX = count;
    if (unit === 'units') return;

    const start = new Date();
    // On 10 March at 15:30, two days back gives 8 March 00:00 for `utc` and 8 March 15:30 for the
    // other axes.
    const stepBack = stepsBack[unit ?? ''];
    stepBack?.(start, count);
    // Only the acquisition time starts on a full hour or day.
    if (axis === 'utc') start.setHours(unit === 'h' ? start.getHours() : 0, 0, 0, 0);
    // A huge count can leave the date invalid, and `toISOString` would throw on it.
    if (stepBack && !Number.isNaN(start.getTime())) request[bounds[axis].after] = start.toISOString();
    // Hour 24 is the coming local midnight, so the rest of today is included.
    request[bounds[axis].before] = new Date(new Date().setHours(24, 0, 0, 0)).toISOString();
  };
}

export const applyUtcRecentWindow = recentWindow('utc');
export const applySctsRecentWindow = recentWindow('scts');
export const applyDtsRecentWindow = recentWindow('dts');

export function applyTimeFilters(request: EventFilterRequest, state: PageFilterState): void {
  for (const axis of ['utc', 'scts', 'dts'] as const) {
    if (!state[`${axis}FilterEnabled`]) continue;
    const mode = state[`${axis}Mode`];
    const count = state[`${axis}RecentValue`];
    if (mode === 'time-span' || mode === 'time-span-lmt') {
      // The time filter has already moved its upper bound to the end of the day.
      const [from, to] = [state[`${axis}From`], state[`${axis}To`]];
      if (from) request[bounds[axis].after] = from;
      if (to) request[bounds[axis].before] = to;
    } else if (mode === 'recent' && count) {
      recentWindow(axis)(request, state[`${axis}RecentUnit`], count);
    } else if (mode === 'last-x' && count && axis === 'utc') {
      applyUtcRecentWindow(request, 'units', count);
    }
  }
}
