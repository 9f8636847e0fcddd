/*
 * Answers which schedule types exist for a purpose and converts between a stored schedule and its
 * text id. The lists build on each other, so a type added to `base` also reaches `all` and
 * `allWithUnsupported`. `ScheduleType` is imported as a value because `fromId` searches its
 * members at run time.
 */
import { ScheduleType } from './records/enumerations/schedule';

/** The schedule types by what they support, and the id of a stored schedule. */
export class ScheduleHelp {
  /** The types of every collar. */
  static base(): ScheduleType[] {
    return ['GPS', 'VHF'];
  }

  static orbethAlder(): ScheduleType[] {
    return [
      ...ScheduleHelp.base(),
      'CAMERA',
      'COMMUNICATION',
      'EXTERNAL_SENSOR_RECEIVER',
      'PROXIMITY',
      'VIRTUAL_FENCE',
    ];
  }

  static all(): ScheduleType[] {
    return ScheduleHelp.orbethAlder();
  }

  static allWithUnsupported(): ScheduleType[] {
    return [...ScheduleHelp.all(), 'DUVRIN_GPS', 'HIGH_ACTIVITY_GPS'];
  }

  /**
   * Also names types that `all` leaves out, so being listed here does not mean that a schedule can
   * be written.
   */
  static skipCountAvailable(): ScheduleType[] {
    return ['GPS', 'PROXIMITY', 'VIRTUAL_FENCE', 'DUVRIN_GPS', 'HIGH_ACTIVITY_GPS'];
  }

  static fixRateAvailable(): ScheduleType[] {
    return [...ScheduleHelp.skipCountAvailable(), 'COMMUNICATION'];
  }

  static hasFactory(scheduleType: ScheduleType): boolean {
    return ScheduleHelp.base().includes(scheduleType);
  }

  static isSkipCountAvailable(scheduleType: ScheduleType): boolean {
    return ScheduleHelp.skipCountAvailable().includes(scheduleType);
  }

  static isFixRateAvailable(scheduleType: ScheduleType): boolean {
    return ScheduleHelp.fixRateAvailable().includes(scheduleType);
  }

  /** "12-GPS-user" or "12-GPS-factory". */
  static toId(scheduleType: ScheduleType, collarId: number, userDefined = true): string {
    return `${collarId}-${scheduleType}-${userDefined ? 'user' : 'factory'}`;
  }

  /**
   * Reverses `toId`: "12-GPS-user" gives 12, GPS and true. The split relies on type names without
   * hyphens. An unknown type becomes undefined, a collar id that is no number NaN, and any origin
   * but "user" counts as factory.
   */
  static fromId(id: string): { collarId: number; scheduleType?: ScheduleType; userDefined: boolean } {
    const [collarId, typeText, origin] = id.split('-');
    const scheduleType = Object.values(ScheduleType).find((candidate) => candidate === typeText);
    return { collarId: Number(collarId), scheduleType, userDefined: origin === 'user' };
  }
}
