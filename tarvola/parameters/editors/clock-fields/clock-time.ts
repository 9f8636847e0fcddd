/**
 * Converts between seconds and the hour and minute of a clock; a missing part counts as 0 on the
 * way back.
 */
export interface ClockTime {
  hour?: number;
  minute?: number;
}

/** Seconds are dropped. */
export function clockTimeOf(seconds: number | undefined): ClockTime {
  if (seconds === undefined) return {};
  const minutes = Math.floor(seconds / 60);
  return { hour: Math.floor(minutes / 60), minute: minutes % 60 };
}

export function secondsOf({ hour = 0, minute = 0 }: ClockTime): number {
  return hour * 3600 + minute * 60;
}
