import type { LegendItem } from '../../preview/schedule-legend/schedule-legend.component';
import type { Mark } from '../../preview/tones';

/** What a calendar's cell shows of a month or a day. */
export interface PeriodSummary {
  count: number;
  tooltip?: string;
  /** A day's clock of dots. A day that has one is not filled. */
  dots?: readonly Mark[];
}

/** Takes an instant of the month or day, in milliseconds. The grid follows the signals that it reads. */
export type Summarize = (date: number) => PeriodSummary;

export const fillLegend: LegendItem[] = [
  { label: 'Maximum', tone: 'maximum' },
  { label: 'Minimum', tone: 'minimum' },
];

/** In whole percent. */
export function fillLevel(value: number, maximum: number): number {
  return Math.round((value * 100) / maximum) || 0;
}
