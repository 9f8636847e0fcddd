import { clamp } from '#common/clamp';
import { FIX_RATE_SECONDS } from '#common/records/schedules/schedule-bounds';
import { type DurationFields, intervalText, joinMinutes, minutesText, splitMinutes } from '../../model/duration-text';
import { DAY_MINUTES, DEFAULT_FIX_RATE_SECONDS } from '../../model/schedule-limits';

/** Null is an empty field. */
export type RateFields = Record<keyof DurationFields, number | null>;

const longestMinutes = FIX_RATE_SECONDS[1] / 60;
const emptyFields: RateFields = { day: null, hour: null, minute: null };

/** How the fix rate, or the communication interval, of a sequence is entered in a period of some length. */
export class FixRateEntry {
  /** No rate is longer than its period. */
  readonly maxMinutes: number;
  readonly hasDayField: boolean;
  readonly maxDays: number;
  readonly maxHours: number | undefined;

  private readonly isDaily: boolean;

  constructor(
    periodLength: number | undefined,
    private readonly isCommunication: boolean,
  ) {
    this.maxMinutes = Math.min(periodLength || longestMinutes, longestMinutes);
    this.isDaily = !isCommunication && periodLength === DAY_MINUTES;
    this.hasDayField = !isCommunication && (periodLength ?? 0) > DAY_MINUTES;
    this.maxDays = Math.floor(this.maxMinutes / DAY_MINUTES);
    this.maxHours = isCommunication ? undefined : this.isDaily ? 24 : 23;
  }

  limit(fixRate: number | null | undefined): number | undefined {
    return fixRate == null ? undefined : Math.min(fixRate, this.maxMinutes * 60);
  }

  /** Without a day field the hours hold the days. */
  fieldsOf(fixRate: number | null | undefined): RateFields {
    const seconds = this.limit(fixRate);
    return seconds === undefined ? emptyFields : splitMinutes(seconds / 60, !this.hasDayField);
  }

  /** Each field is held to what the larger ones leave of the longest rate. */
  clamp(fields: RateFields): RateFields {
    const within = (value: number | null, most: number) => (value === null ? null : clamp(Math.trunc(value), 0, most));
    if (this.isCommunication) return { day: 0, hour: within(fields.hour, Infinity), minute: within(fields.minute, 59) };

    const longest = splitMinutes(this.maxMinutes, !this.hasDayField);
    const day = this.hasDayField ? within(fields.day, longest.day) : 0;
    const hour = within(fields.hour, day === longest.day ? longest.hour : 23);
    return {
      day,
      hour,
      minute: within(fields.minute, day === longest.day && hour === longest.hour ? longest.minute : 59),
    };
  }

  /** In seconds; absent while a field is empty, and the default in place of 0. */
  rateOf(fields: RateFields): number | undefined {
    const minutes = totalOf(this.clamp(fields));
    return minutes === undefined ? undefined : this.limit(minutes * 60 || DEFAULT_FIX_RATE_SECONDS);
  }

  textOf(fields: RateFields): string {
    const minutes = totalOf(fields);
    if (minutes === undefined) return '';
    return this.isDaily ? minutesText(minutes, true) : intervalText(minutes);
  }
}

function totalOf({ day, hour, minute }: RateFields): number | undefined {
  return day === null || hour === null || minute === null ? undefined : joinMinutes({ day, hour, minute });
}
