import { FIX_RATE_SECONDS } from '#common/records/schedules/schedule-bounds';
import { intervalText, minutesText } from '../../model/duration-text';
import { positive } from '../../model/schedule-frame';
import { DAY_MINUTES, DEFAULT_FIX_RATE_SECONDS } from '../../model/schedule-limits';
import type { Unit } from '../unit-fields/unit-fields.component';

/** How the fix rate, or the communication interval, of a sequence is entered in a period of some length. */
export class FixRateEntry {
  readonly units: Unit[];

  /** No rate is longer than its period. */
  private readonly longest: number;
  private readonly isDaily: boolean;

  constructor(periodLength: number, isCommunication: boolean) {
    this.longest = Math.min(periodLength * 60 || Infinity, FIX_RATE_SECONDS[1]);
    this.isDaily = !isCommunication && periodLength === DAY_MINUTES;
    const days = { label: 'Day', size: DAY_MINUTES * 60, max: Math.floor(this.longest / (DAY_MINUTES * 60)) };
    this.units = [
      ...(!isCommunication && periodLength > DAY_MINUTES ? [days] : []),
      { label: 'Hour', size: 3600, max: isCommunication ? undefined : this.isDaily ? 24 : 23 },
      { label: 'Minute', size: 60, max: 59 },
    ];
  }

  limit(fixRate: number | undefined): number | undefined {
    return fixRate === undefined ? undefined : Math.min(fixRate, this.longest);
  }

  /** Whole minutes, and the default in place of 0. */
  rateOf(seconds: number): number | undefined {
    const minutes = Math.round(positive(seconds) / 60);
    return this.limit(minutes === 0 ? DEFAULT_FIX_RATE_SECONDS : minutes * 60);
  }

  textOf(fixRate: number | undefined): string {
    const seconds = this.limit(fixRate);
    if (seconds === undefined) return '';
    return this.isDaily ? minutesText(seconds / 60, true) : intervalText(seconds / 60);
  }
}
