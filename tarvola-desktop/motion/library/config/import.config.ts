import { TimeUtil } from '../foundation/time.util';

export const UserImportConfig = {
  /** Sectors in one read. */
  sectorAmount: 280,
  accToMagTimeDifference: 0,
  gpsTimeDifference: 0,
  /** A fraction of the time since the start of the session. */
  timeDrift: 0,
  /** Restricts `timeDrift` and `gpsTimeDifference` to the magnetic field. */
  onlyMagTimedrift: false,
};

export const ImportConfig = {
  ...UserImportConfig,
  /** Exchanges x and y of a collar's acceleration. */
  doFlipAxis: true,
  minValidSectorTimeSince2000: TimeUtil.years(10),
  /** Extra sectors read before and after a time span. */
  sectorBuffer: 2,
  sectorSize: 512,
  sectorHeaderSize: 14,
  sessionQualifier: {
    smallGap: TimeUtil.seconds(12),
    bigGap: TimeUtil.minutes(12),
    /** From this span on, a session survives big gaps. */
    bigQualifier: TimeUtil.minutes(120),
    /** Takes `sectorGap` block durations in place of `bigGap`. */
    doSectorGap: true,
    sectorGap: 1.3,
  },
  /** Not quite 4, so that session detection can tell it from a stated range. */
  defaultSensorRange: 4.0001,
};
