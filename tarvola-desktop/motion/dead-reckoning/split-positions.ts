import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { TimeUtil } from '#desktop/support/time.util';

const DAYS_PER_CALIBRATION = 28;

/** Cuts fixes into equal spans of about four weeks. Neighbours share the fix at which they meet. */
export function splitPositionsByTime(positions: DrPositionDto[]): DrPositionDto[][] {
  const times = positions.map(({ acquisitionTime }) => Date.parse(acquisitionTime));
  const duration = times[times.length - 1] - times[0];
  const count = Math.max(1, Math.round(duration / TimeUtil.days(DAYS_PER_CALIBRATION)));
  const boundary = (part: number) => times.findIndex((time) => time >= times[0] + duration * (part / count));
  const parts = Array.from({ length: count }, (_, part) => positions.slice(boundary(part), boundary(part + 1) + 1));
  return parts.filter((part) => part.length > 1);
}
