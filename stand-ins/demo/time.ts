/**
 * Units of time in milliseconds, with helpers for ISO text and the start of a UTC day.
 */
export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** Devices count their time from here. */
export const DEVICE_EPOCH = Date.UTC(2000, 0, 1);

export const iso = (time: number) => new Date(time).toISOString();
export const startOfDay = (time: number) => time - (time % DAY);
