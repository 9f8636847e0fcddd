/*
 * Checks that both recordings of a calibration span its fixes, and throws a separate error for
 * each sensor.
 */
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { ErrorEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import type { CalibrationRecord } from './calibration-result';

const SESSION_TOLERANCE = 1000;

function covers(session: MotionSessionDto | undefined, startTime: number, endTime: number): boolean {
  if (!session) return false;
  const [start, end] = [session.startDate, session.endDate].map(TimeUtil.fromString);
  // A recording that starts at 5000 still covers fixes from 4000 on; the end has the same slack. A
  // missing session covers nothing.
  return start - SESSION_TOLERANCE <= startTime && end + SESSION_TOLERANCE >= endTime;
}

/** Fails unless both recordings reach over the whole time. */
export function checkSessions(startTime: number, endTime: number, { accSession, magSession }: CalibrationRecord): void {
  if (!covers(accSession, startTime, endTime)) throw ErrorEnum.NO_ACC_DATA_SESSION;
  if (!covers(magSession, startTime, endTime)) throw ErrorEnum.NO_MAG_DATA_SESSION;
}
