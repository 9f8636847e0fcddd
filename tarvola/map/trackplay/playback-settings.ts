import { clamp } from '#common/clamp';

const minute = 60;
const hour = 60 * minute;
const day = 24 * hour;

/** Seconds of data played in one second. */
export const TIME_SETTINGS = [
  ...[1, 2, 5, 10, 15, 30].map((count) => ({ label: `${count}min/sec`, value: count * minute })),
  ...[1, 2, 4, 8, 12, 24].map((count) => ({ label: `${count}h/sec`, value: count * hour })),
  ...[2, 4].map((count) => ({ label: `${count} days/sec`, value: count * day })),
  ...[1, 2].map((count) => ({ label: `${count} week/sec`, value: count * 7 * day })),
];

export const NEVER_FADE = 0;
export const NO_TRACK = 1;

const days = (count: number) => count * day * 1000;

/** How long a track stays behind its icon, in milliseconds; the first and the last value are markers. */
export const TIME_RANGE_OPTIONS = [
  { viewValue: 'Never', value: NEVER_FADE },
  { viewValue: '1 day', value: days(1) },
  { viewValue: '3 days', value: days(3) },
  { viewValue: '1 week', value: days(7) },
  { viewValue: '2 weeks', value: days(14) },
  { viewValue: '1 month', value: days(30) },
  { viewValue: '3 months', value: days(90) },
  { viewValue: '6 months', value: days(180) },
  { viewValue: '1 year', value: days(365) },
  { viewValue: 'No Track', value: NO_TRACK },
];

export interface PlaybackConfig {
  speedIndex: number;
  fadeOutOption: number;
  autoFocus: boolean;
}

/** Without the user's prefix: all users of a profile share it. */
const storageKey = 'playbackConfig';

export function limitSpeedIndex(index: number): number {
  return clamp(Math.round(index), 0, TIME_SETTINGS.length - 1);
}

function storedFields(): Record<string, unknown> {
  try {
    return { ...JSON.parse(localStorage.getItem(storageKey) ?? '{}') };
  } catch {
    return {};
  }
}

/** A value that makes no sense gives way to its default; fields that are not ours are carried along. */
export function readPlaybackConfig(): PlaybackConfig {
  const stored = storedFields();
  const { speedIndex, fadeOutOption, autoFocus } = stored;
  return {
    ...stored,
    speedIndex: typeof speedIndex === 'number' ? limitSpeedIndex(speedIndex) : 10,
    fadeOutOption: TIME_RANGE_OPTIONS.find(({ value }) => value === fadeOutOption)?.value ?? days(90),
    autoFocus: typeof autoFocus === 'boolean' ? autoFocus : true,
  };
}

export function storePlaybackConfig(config: PlaybackConfig): void {
  localStorage.setItem(storageKey, JSON.stringify(config));
}
