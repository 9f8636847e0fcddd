export const DAY_MINUTES = 1440;
export const WEEK_MINUTES = 7 * DAY_MINUTES;
export const DEFAULT_FIX_RATE_SECONDS = 7200;

export const PERMANENT_START_DATE = '2000-01-01';
export const PERMANENT_END_DATE = '2050-01-01';

/** The bounds of the editors' date pickers. */
export const EARLIEST_RULE_DATE = '2000-01-01';
export const LATEST_RULE_DATE = '2100-01-01';
