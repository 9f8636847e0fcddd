/*
 * Decides whether dead reckoning is possible for a collar and over which periods. `collar` checks
 * access and hardware, while `overlap` loads the recorded sessions, keeps the long ones and pairs
 * those of the two sensors. The pairs are then reduced to windows that do not lie inside one
 * another. `overlap` does not check access itself, so a caller has to see to that.
 */
import { MotionErrorEnum } from '#common/motion-error.enum';
import type { PositionSummaryDto } from '#common/records/events/position';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { RoleEnum } from '#common/records/role';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import { CollarEntity } from '../entities/devices/collar.entity';
import { MotionBinEntity } from '../entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '../entities/motion/motion-session.entity';
import { SelectQuery } from '../queries/select.query';
import { BasicCheck } from './basic-check';
import { RoleCheck } from './role.check';

/** The window in which both sensors of a collar were recording. */
export type SessionOverlap = Pick<DrSessionDto, 'startDate' | 'endDate' | 'accSession' | 'magSession'>;

export class DeadReckoningCheck {
  /** The user manages the collar's data, and the collar has both motion sensors. */
  static async collar(collarId: number): Promise<void> {
    BasicCheck.id(collarId);
    await RoleCheck.own('collar', collarId, RoleEnum.DATA_MANAGER);
    const collar = await SelectQuery.oneById(CollarEntity, collarId);
    BasicCheck.do(UtilHardware.hasSensors(collar?.device.deviceType), MotionErrorEnum.NO_SENSOR);
  }

  /** The collar's overlaps, earliest first. Fails with the reason when there is none. */
  static async overlap(collarId: number): Promise<SessionOverlap[]> {
    const names = (await SelectQuery.byKey(MotionBinEntity, ['collarId', collarId])).map(({ name }) => name);
    BasicCheck.do(names.length > 0, MotionErrorEnum.NO_MOTION_DATA);
    const sessions = await SelectQuery.dto.byKey(MotionSessionEntity, ['binName', names]);
    const { accSessions, magSessions } = DeadReckoningCheck.filterLongSessions(sessions);
    // The checks run from the general to the specific, so the error names the first thing that is
    // lacking.
    BasicCheck.do(accSessions.length > 0, MotionErrorEnum.NO_ACC_DATA_SESSION);
    BasicCheck.do(magSessions.length > 0, MotionErrorEnum.NO_MAG_DATA_SESSION);
    const overlaps = DeadReckoningCheck._sessionOverlap(accSessions, magSessions);
    BasicCheck.do(overlaps.length > 0, MotionErrorEnum.NO_OVERLAPPING_MOTION_DATA);
    return overlaps;
  }

  static filterLongSessions(sessions: readonly MotionSessionDto[]) {
    // The session must be longer than a day; one of exactly 24 hours is dropped.
    const long = sessions.filter(({ startDate, endDate }) => TimeUtil.duration(startDate, endDate) > TimeUtil.days(1));
    return {
      accSessions: long.filter(({ dataType }) => dataType === 'ACC'),
      magSessions: long.filter(({ dataType }) => dataType === 'MAG'),
    };
  }

  static _sessionOverlap(accSessions: MotionSessionDto[], magSessions: MotionSessionDto[]): SessionOverlap[] {
    // Each ACC session is paired with each MAG session, so 2 and 3 sessions give 6 candidates.
    const pairs = accSessions.flatMap((accSession) =>
      magSessions.map((magSession) => {
        const { startDate, endDate } = TimeUtil.overlap(accSession, magSession);
        return { startDate, endDate, accSession, magSession };
      }),
    );
    // Sessions that do not meet, or only touch, have no start before their end and drop out. The
    // one-day minimum applies to the sessions, not to their overlap, which can be much shorter.
    return DeadReckoningCheck.filterSubsetOverlaps(pairs.filter(({ startDate, endDate }) => startDate < endDate));
  }

  /** Sorts the windows and drops each that lies inside another. */
  static filterSubsetOverlaps(overlaps: readonly SessionOverlap[]): SessionOverlap[] {
    // Earlier starts come first and, for equal starts, later ends. A window that contains another
    // therefore stands before it, which the filter below relies on.
    const sorted = overlaps.toSorted(
      (a, b) => TimeUtil.duration(b.startDate, a.startDate) || TimeUtil.duration(a.endDate, b.endDate),
    );
    // A window stays only if it ends after all those before it. Of days 1 to 5, 2 to 4 and 3 to 8,
    // the second goes because 4 is not after 5, and the third stays. Of identical windows one
    // remains.
    return sorted.filter(({ endDate }, index) => sorted.slice(0, index).every((earlier) => earlier.endDate < endDate));
  }

  /** Whether all fixes lie strictly inside the configured exclusion window. */
  static isKestrelby({ minLat = NaN, maxLat = NaN, minLon = NaN, maxLon = NaN }: PositionSummaryDto): boolean {
    const window = Lib.motionConfig.exclusionWindow;
    return !!window && minLat > window.south && maxLat < window.north && minLon > window.west && maxLon < window.east;
  }
}
