/*
 * Builds fixed schedule lists for three collar ids in two forms, plus one list for another device.
 * The small builders fill in what the rules share, so an entry in customerSchedules spells out
 * little more than its dates and numbers. These stored records leave unset fields out. The
 * function asRead turns such a list into the fuller form a device reports, and adminSchedules and
 * birchSchedules are made that way. Both depend on positions within the lists, so reordering
 * schedules or camera rules changes the result.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import {
  CAMERA_RULE_CONDITIONS,
  type CameraRuleCondition,
  type CameraScheduleRuleDto,
  type ScheduleDto,
  type ScheduleRuleDto,
} from '#common/records/schedules/schedule';
import { inFieldOrder } from './field-order';

/**
 * Offset and duration count in the same unit as the period of 1440, and in this data their sum
 * stays within it: 105 + 1335 ends exactly at 1440.
 */
type Sequence = [offset: number, duration: number, fixRate?: number];

/**
 * Takes bare dates, because asRead later appends a time of day to them.
 */
function daily(startTime: string, endTime: string, ...sequences: Sequence[]): ScheduleRuleDto {
  // A missing fixRate leaves no key at all, not one that holds undefined: [315, 1125] becomes
  // offset 315 and duration 1125 alone. The function asRead later reports that absence as null.
  return {
    startTime,
    endTime,
    periodLength: 1440,
    sequences: sequences.map(([offset, duration, fixRate]) => ({ offset, duration, ...(fixRate && { fixRate }) })),
  };
}

/**
 * Ends on 2050-01-01, a day later than the rule that factory builds, so the two are not
 * interchangeable.
 */
const permanent = (sequence: Sequence) => daily('2000-01-01', '2050-01-01', sequence);
/**
 * A skipCount of 0 is not the same as none: asRead keeps the 0 but turns a missing count into
 * null.
 */
const unskipped = (rule: ScheduleRuleDto): ScheduleRuleDto =>
  inFieldOrder({ ...rule, skipCount: 0 }, 'startTime endTime skipCount');
/**
 * Called without rules it still holds an empty list, which camera relies on.
 */
const user = (scheduleType: ScheduleType, ...rules: ScheduleRuleDto[]): ScheduleDto => ({
  userDefined: true,
  scheduleType,
  rules,
});

/**
 * An omitted fixRate travels through the sequence as undefined, and daily then drops it.
 */
function factory(scheduleType: ScheduleType, fixRate?: number): ScheduleDto {
  return { userDefined: false, scheduleType, rules: [daily('2000-01-01', '2049-12-31', [0, 1440, fixRate])] };
}

/**
 * Almost alphabetical, but the contact and expelled conditions stand in pairs, so sorting the
 * names would change the order.
 */
const storedCameraFields = `
  cameraFormatId cameraScheduleRuleMainTrigger cameraScheduleRuleType cycleTime endTime mainTriggerValue onTime
  pictureInterval ruleOnlyValidInsideVirtualFence ruleOnlyValidOutsideVirtualFence ruleOnlyValidOnNoProximityState
  ruleOnlyValidOnProximityState ruleOnlyValidVitContactState ruleOnlyValidVitNoContactState
  ruleOnlyValidVitExpelledState ruleOnlyValidVitNotExpelledState size startTime videoRecordMode
`;
/**
 * Adds irLightEnabled, which only asRead supplies, and takes the conditions in the order of their
 * shared list.
 */
const readCameraFields = `
  cameraScheduleRuleType cameraScheduleRuleMainTrigger mainTriggerValue startTime endTime onTime cycleTime size
  pictureInterval cameraFormatId videoRecordMode irLightEnabled ${CAMERA_RULE_CONDITIONS.join(' ')}
`;

/**
 * The general rules stay empty here; camera rules have a list of their own.
 */
function camera(...rules: CameraScheduleRuleDto[]): ScheduleDto {
  return { ...user('CAMERA'), cameraScheduleRules: rules.map((rule) => inFieldOrder(rule, storedCameraFields)) };
}

/** Unless told otherwise, 276 seconds of video every ten minutes. */
function capture(
  [startTime, endTime, onTime, cameraFormatId]: [string, string, number, number],
  conditions: CameraRuleCondition[],
  differences: Partial<CameraScheduleRuleDto> = {},
): CameraScheduleRuleDto {
  // Each known condition is written out as true or false, so a rule with no conditions still
  // carries them all as false. The differences come last and therefore win, as where a cycleTime
  // of 87,311 replaces 86,400.
  return {
    cameraScheduleRuleType: 'VIDEO',
    cameraScheduleRuleMainTrigger: 'TIMER',
    mainTriggerValue: 10,
    startTime,
    endTime,
    onTime,
    cycleTime: 86_400,
    size: 276,
    cameraFormatId,
    videoRecordMode: 1,
    ...Object.fromEntries(CAMERA_RULE_CONDITIONS.map((condition) => [condition, conditions.includes(condition)])),
    ...differences,
  };
}

/**
 * One object shared by the three collars, so changing it in place would show in each list.
 */
const factoryGps = factory('GPS', 43_200);
const factoryBeacon = factory('VHF');
const aloneWithContact: CameraRuleCondition[] = ['ruleOnlyValidOnNoProximityState', 'ruleOnlyValidVitContactState'];

/**
 * Keyed by collar id. The user's GPS schedule must stay first for 36976, because adminSchedules
 * replaces position 0.
 */
export const customerSchedules = {
  36976: [
    user('GPS', daily('2025-01-07', '2030-01-06', [105, 1335, 3600])),
    factoryGps,
    user('VHF', daily('2025-01-01', '2049-12-31', [315, 1125])),
    factoryBeacon,
    camera(
      capture(['2023-05-03T14:40:00Z', '2024-11-24T00:00:00Z', 86_400, 129], ['ruleOnlyValidInsideVirtualFence']),
      capture(['2023-05-03T14:42:00Z', '2050-01-01T00:00:00Z', 86_400, 2], aloneWithContact),
      capture(
        ['2023-05-03T14:44:00Z', '2024-05-03T16:38:04Z', 7200, 129],
        ['ruleOnlyValidOnProximityState', 'ruleOnlyValidVitNoContactState'],
      ),
      capture(['2023-05-03T14:46:00Z', '2024-05-03T17:36:10Z', 7200, 2], aloneWithContact),
    ),
  ],
  36978: [
    factoryGps,
    user('VHF', daily('2022-01-03', '2023-01-03', [0, 1440]), daily('2022-01-03', '2024-01-03', [0, 300], [60, 720])),
    factoryBeacon,
    camera(
      capture(
        ['2022-09-07T00:09:00Z', '2022-09-07T23:59:59Z', 8100, 86],
        ['ruleOnlyValidOnNoProximityState', 'ruleOnlyValidOutsideVirtualFence', 'ruleOnlyValidVitExpelledState'],
        { mainTriggerValue: 1335, cycleTime: 87_311, size: 7233, videoRecordMode: 2 },
      ),
      capture(['2023-09-27T15:12:44Z', '2024-09-27T15:12:44Z', 7200, 3], ['ruleOnlyValidOnNoProximityState'], {
        cameraScheduleRuleType: 'PICTURE',
        cameraScheduleRuleMainTrigger: 'GPS',
        mainTriggerValue: 5,
        size: 22,
        pictureInterval: 33,
      }),
    ),
    user('COMMUNICATION', daily('2023-12-11', '2024-12-11', [0, 1440, 7200])),
    user('PROXIMITY', permanent([0, 1440, 7200])),
    user('VIRTUAL_FENCE', daily('2000-01-01', '2040-01-01', [0, 1440, 7200])),
  ],
  39923: [
    user('GPS', unskipped(permanent([0, 1380, 900]))),
    factoryGps,
    user('VHF', permanent([240, 840])),
    factoryBeacon,
    camera(
      capture(['2026-04-14T06:00:00Z', '2051-04-14T23:59:59Z', 43_200, 76], [], {
        cameraScheduleRuleMainTrigger: 'HIGH_ACTIVITY',
        mainTriggerValue: 0,
        size: 30,
      }),
    ),
  ],
};

/** A device reports whole time stamps, both lists of rules, the camera's light, and null for what is not set. */
function asRead(schedules: ScheduleDto[], litRule?: number): ScheduleDto[] {
  // Builds new objects and leaves the stored ones alone. The null for pictureInterval precedes the
  // rule, so a rule's own 33 survives, while irLightEnabled follows it and is decided by position.
  // Without a litRule no position matches, and the light is false throughout.
  return schedules.map(({ rules = [], scheduleType, userDefined, cameraScheduleRules = [] }) => ({
    rules: rules.map((rule) => ({
      startTime: `${rule.startTime}T00:00:00Z`,
      endTime: `${rule.endTime}T00:00:00Z`,
      periodLength: rule.periodLength,
      skipCount: rule.skipCount ?? null,
      sequences: rule.sequences.map((sequence) => ({ ...sequence, fixRate: sequence.fixRate ?? null })),
    })),
    scheduleType,
    userDefined,
    cameraScheduleRules: cameraScheduleRules.map((rule, position) =>
      inFieldOrder({ pictureInterval: null, ...rule, irLightEnabled: position === litRule }, readCameraFields),
    ),
  }));
}

/**
 * The second season starts the day after the first ends, so the two neither overlap nor leave a
 * day uncovered.
 */
const twoSeasons = [
  daily('2025-01-07', '2026-06-09', [105, 1335, 3600]),
  daily('2026-06-10', '2029-06-02', [0, 1440, 7200]),
];

/**
 * The replacement is made on a copy, so the customer's list keeps its single GPS rule up to
 * 2030-01-06. For 36978 the 0 lights the first camera rule.
 */
export const adminSchedules = {
  36976: asRead(customerSchedules[36976].with(0, user('GPS', ...twoSeasons.map(unskipped)))),
  36978: asRead(customerSchedules[36978], 0),
  39923: asRead(customerSchedules[39923]),
};

export const birchSchedules = asRead([
  user('GPS', permanent([225, 1215, 7200])),
  factoryGps,
  user('VHF', permanent([195, 1245])),
  factoryBeacon,
]);
