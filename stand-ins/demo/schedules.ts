/*
 * Builds the schedules that demo devices carry, for GPS fixes, the VHF beacon and the camera. A
 * stretch of hours goes into a daily rule, and rules go into a schedule marked as the user's or
 * the factory's. The camera schedule has a rule shape of its own and is written out in full. Calls
 * share no state; each returns new objects.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto, ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';

const MINUTES_PER_DAY = 1440;

/** From one hour of the day to another; without a number of minutes between fixes it is a beacon's. */
export function hours(from: number, to: number, fixMinutes?: number): ScheduleSequenceDto {
  // Offset and duration are in minutes but fixRate is in seconds: hours(3, 7, 15) gives 180, 240
  // and 900. Without fixMinutes the rate stays undefined.
  return { offset: from * 60, duration: (to - from) * 60, fixRate: fixMinutes && fixMinutes * 60 };
}

export function dailyRule(
  sequences: ScheduleSequenceDto[],
  startTime = '2000-01-01',
  endTime = '2050-01-01',
): ScheduleRuleDto {
  // The period has the same unit as the offsets, so the sequences start over every 1440 minutes.
  return { startTime, endTime, periodLength: MINUTES_PER_DAY, sequences };
}

export function userSchedule(scheduleType: ScheduleType, ...rules: ScheduleRuleDto[]): ScheduleDto {
  // GPS rules get a skipCount of 0, other types leave it undefined. The rule is spread after it,
  // so a skipCount set in the rule itself wins.
  const skipCount = scheduleType === 'GPS' ? 0 : undefined;
  return { scheduleType, userDefined: true, rules: rules.map((rule) => ({ skipCount, ...rule })) };
}

export const fixesEvery = (minutes: number, type: ScheduleType = 'GPS') =>
  userSchedule(type, dailyRule([hours(0, 24, minutes)]));

export const daytimeBeacon = () => userSchedule('VHF', dailyRule([hours(6, 18)]));

export function factorySchedules(): ScheduleDto[] {
  // 720 minutes between fixes make two a day, and the beacon runs around the clock.
  return [
    { scheduleType: 'GPS', userDefined: false, rules: [dailyRule([hours(0, 24, 720)], '2000-01-01', '2049-12-31')] },
    { scheduleType: 'VHF', userDefined: false, rules: [dailyRule([hours(0, 24)], '2000-01-01', '2049-12-31')] },
  ];
}

/** Hourly fixes, and four in each hour around dawn and dusk during the calving weeks. */
export function calvingSchedule(year: number): ScheduleDto {
  // The first rule holds all year; the second applies from 10 May to 30 June, from 3 to 7 and from
  // 17 to 21 o'clock.
  return userSchedule(
    'GPS',
    dailyRule([hours(0, 24, 60)]),
    dailyRule([hours(3, 7, 15), hours(17, 21, 15)], `${year}-05-10`, `${year}-06-30`),
  );
}

export function cameraSchedule(year: number): ScheduleDto {
  // Shared by both camera rules: for 2024 they run until the end of 2025.
  const daily = { endTime: `${year + 1}-12-31T23:59:59Z`, cycleTime: 86_400 };
  return {
    scheduleType: 'CAMERA',
    userDefined: true,
    cameraScheduleRules: [
      {
        ...daily,
        cameraScheduleRuleType: 'VIDEO',
        cameraScheduleRuleMainTrigger: 'TIMER',
        mainTriggerValue: 30,
        startTime: `${year}-01-01T05:00:00Z`,
        onTime: 14_400,
        size: 20,
        cameraFormatId: 86,
        videoRecordMode: 1,
      },
      {
        ...daily,
        cameraScheduleRuleType: 'PICTURE',
        cameraScheduleRuleMainTrigger: 'GPS',
        mainTriggerValue: 1,
        startTime: `${year}-01-01T10:00:00Z`,
        onTime: 21_600,
        size: 3,
        pictureInterval: 15,
        cameraFormatId: 3,
      },
    ],
  };
}
