import { TimeUtil } from '../foundation/time.util';

export const UserAccOffsetConfig = {
  time: { window: TimeUtil.days(40), step: TimeUtil.days(40) },
  /** Sectors sampled in each window. */
  amount: 10_000,
  reduceDuplicates: { acc: { enabled: true, resolution: 0.001 } },
  minVedba: { acc: 0.035 },
};

export const AccOffsetConfig = structuredClone(UserAccOffsetConfig);

/** With `threads` the windows are shared among that many workers. */
export type AccOffsetSettings = typeof AccOffsetConfig & { threads?: number };
