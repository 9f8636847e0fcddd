import type { Maybe } from '#common/maybe';
import type { ScheduleType } from '#common/records/enumerations/schedule';

type Fields = Record<string, unknown>;
type Rules = Maybe<readonly Maybe<object>[]>;

interface Schedule {
  scheduleType?: Maybe<string>;
  rules?: Rules;
  cameraScheduleRules?: Rules;
}

const labels: Partial<Record<ScheduleType, string>> = {
  COMMUNICATION: 'Communication',
  VHF: 'Beacon',
  PROXIMITY: 'Proximity',
  GPS: 'GPS',
  DUVRIN_GPS: 'Duvrin GPS',
  CAMERA: 'Camera',
  VIRTUAL_FENCE: 'Virtual Fence',
};

export class ScheduleHelper {
  /** The schedules that a remote command can carry. */
  static commandServices(): ScheduleType[] {
    return ['COMMUNICATION', 'VHF', 'PROXIMITY', 'GPS', 'DUVRIN_GPS', 'EXTERNAL_SENSOR_RECEIVER'];
  }

  /** The schedules whose editors are checked for changes. */
  static services(): ScheduleType[] {
    return [...ScheduleHelper.commandServices(), 'VIRTUAL_FENCE'];
  }

  /** The order in which views list a device's schedules. */
  static telemetry(): ScheduleType[] {
    return ['GPS', 'PROXIMITY', 'COMMUNICATION', 'VHF', 'CAMERA', 'VIRTUAL_FENCE', 'DUVRIN_GPS'];
  }

  /** The schedule type's label. */
  static toLowerCase(type: ScheduleType): string | undefined {
    return labels[type];
  }

  /** The order of rules and sequences counts; that of their fields does not. */
  static areSchedulesEqual(first: Maybe<Schedule>, second: Maybe<Schedule>): boolean {
    return sortedJson(ScheduleHelper.cleanSchedule(first)) === sortedJson(ScheduleHelper.cleanSchedule(second));
  }

  static cleanSchedule(schedule: Maybe<Schedule>) {
    if (!schedule) return undefined;
    return {
      scheduleType: schedule.scheduleType,
      rules: ScheduleHelper.cleanRules(schedule.rules),
      cameraScheduleRules: ScheduleHelper.cleanRules(schedule.cameraScheduleRules),
    };
  }

  /** The rules without what a database adds and what does not change their meaning. */
  static cleanRules(rules: Rules): Fields[] {
    return withoutFields(rules, ['id', 'scheduleId', 'ruleId', 'collarId', 'deviceId']).map(
      ({ sequences, ...rule }) => {
        for (const field of ['startTime', 'endTime']) {
          const time = rule[field];
          if (typeof time === 'string') rule[field] = time.slice(0, 10);
        }
        if (!('cameraScheduleRuleType' in rule)) rule['skipCount'] ??= 0;
        const cleaned = Array.isArray(sequences) ? withoutFields(sequences, ['id', 'ruleId']) : [];
        return cleaned.length > 0 ? { ...rule, sequences: cleaned } : rule;
      },
    );
  }
}

function withoutFields(records: Rules, fields: string[]): Fields[] {
  return (records ?? [])
    .filter((record) => record != null)
    .map((record) => Object.fromEntries(Object.entries(record).filter(([field]) => !fields.includes(field))));
}

/** A text that is the same for equal values. Fields without a value, null included, are left out. */
export function sortedJson(value: unknown): string | undefined {
  return JSON.stringify(value, (_field, member: unknown) => {
    if (member instanceof Map) return [...member];
    if (typeof member !== 'object' || member === null || Array.isArray(member)) return member ?? undefined;
    return Object.fromEntries(Object.entries(member).sort(([first], [second]) => first.localeCompare(second)));
  });
}
