/*
 * Judges a schedule before it is written and returns the first fault as an error text, or
 * undefined when there is none. Control runs from the whole schedule to its rules and from there
 * to their sequences, while camera schedules branch off early to checks of their own. Each level
 * lists its conditions as pairs that `firstFault` searches in order, so the position of a pair
 * decides which of several faults is reported. The levels are chained with `??`, so a deeper one
 * runs only when the one before it found nothing.
 */
import { ErrorEnum } from './error.enum';
import type { ScheduleType } from './records/enumerations/schedule';
import type {
  CameraScheduleRuleDto,
  ScheduleDto,
  ScheduleRuleDto,
  ScheduleSequenceDto,
} from './records/schedules/schedule';
import {
  type Bounds,
  FIX_RATE_SECONDS,
  isWithin,
  MAX_PERIOD_MINUTES,
  MAX_PHOTO_INTERVAL_SECONDS,
  MAX_SKIP_COUNT,
  PHOTO_COUNT,
  TRIGGER_VALUES,
  VIDEO_SECONDS,
} from './records/schedules/schedule-bounds';
import { ScheduleHelp } from './schedule-help';

const DAY_MS = 86_400_000;
/**
 * Months count from 0, so this is midnight UTC on 1 January 2100; a rule may end exactly then.
 */
const LATEST_CAMERA_END = Date.UTC(2100, 0, 1);
/** From one minute to 100 days. */
const CAMERA_SECONDS: Bounds = [60, 8_640_000];

type Check = readonly [passes: boolean, fault: string];

/**
 * The whole list is built before the search, so a failed check does not keep later conditions from
 * being evaluated. They must therefore tolerate bad input; comparisons with NaN simply fail.
 */
const firstFault = (checks: readonly Check[]) => checks.find(([passes]) => !passes)?.[1];

/** A field that is left out passes; null counts as 0. */
const isWithinIfGiven = (value: number | null | undefined, bounds: Bounds) =>
  value === undefined || isWithin(Number(value), bounds);

/**
 * Why the shell does not write this schedule to a collar or a terminal, if it does not. Whether the collar's camera has
 * the formats is left to the shell.
 */
export function findScheduleFault({ scheduleType, ...schedule }: ScheduleDto): string | undefined {
  if (!ScheduleHelp.all().includes(scheduleType)) return ErrorEnum.SCHEDULE_NOT_YET_SUPPORTED;
  if (scheduleType === 'CAMERA') return schedule.cameraScheduleRules?.map(findCameraRuleFault).find(Boolean);

  const rules = schedule.rules ?? [];
  // `setFullYear` moves the date in place and in local time. 29 February 2028 plus three years
  // becomes 1 March 2031.
  const inThreeYears = new Date();
  inThreeYears.setFullYear(inThreeYears.getFullYear() + 3);
  // Holds true, false or both, so size 1 means all or none. Skip counts of 0 and null give two
  // entries and are refused, because 0 counts as given.
  const areSkipCountsGiven = new Set(rules.map(({ skipCount }) => skipCount != null));
  return (
    firstFault([
      [rules.length > 0, ErrorEnum.SCHEDULE_NO_RULES],
      [
        !ScheduleHelp.isSkipCountAvailable(scheduleType) || areSkipCountsGiven.size === 1,
        ErrorEnum.SCHEDULE_RULES_NEED_ALL_OR_NONE_SKIPCOUNT,
      ],
    ]) ??
    rules.map((rule) => findRuleFault(rule, scheduleType)).find(Boolean) ??
    firstFault([[coveredUntil(rules) >= inThreeYears.getTime(), ErrorEnum.SCHEDULE_NOT_DEFINED_FOR_THREE_YEARS]])
  );
}

/**
 * An unreadable date parses to NaN and is reported as a start after the end; equal times pass.
 * Sequences are visited only after the first list has passed, which guarantees that there are
 * some.
 */
export function findRuleFault(rule: ScheduleRuleDto, scheduleType: ScheduleType): string | undefined {
  const { startTime, endTime, periodLength, skipCount, sequences } = rule;
  return (
    firstFault([
      [!!sequences?.length, ErrorEnum.SCHEDULE_NO_SEQUENCE],
      [isWithinIfGiven(periodLength, [0, MAX_PERIOD_MINUTES]), ErrorEnum.SCHEDULE_INVALID_PERIOD_LENGTH],
      [Date.parse(endTime) >= Date.parse(startTime), ErrorEnum.SCHEDULE_START_AFTER_END],
      [
        !ScheduleHelp.isSkipCountAvailable(scheduleType) || isWithinIfGiven(skipCount, [0, MAX_SKIP_COUNT]),
        ErrorEnum.SCHEDULE_INVALID_SKIPCOUNT,
      ],
    ]) ?? sequences.map((sequence) => findSequenceFault(sequence, periodLength, scheduleType)).find(Boolean)
  );
}

/**
 * The offset must lie inside the period: with a period of 60, 59 can pass and 60 cannot. A period
 * length that is left out, null or 0 passes the rule's own check, but then no offset is below it.
 */
export function findSequenceFault(
  { offset, duration, fixRate }: ScheduleSequenceDto,
  periodLength: number,
  scheduleType: ScheduleType,
): string | undefined {
  return firstFault([
    [isWithin(offset, [0, MAX_PERIOD_MINUTES]) && offset < periodLength, ErrorEnum.SCHEDULE_INVALID_OFFSET],
    [isWithin(duration, [0, Math.min(periodLength, MAX_PERIOD_MINUTES)]), ErrorEnum.SCHEDULE_INVALID_DURATION],
    [
      // Without a rate the collar would record nothing in the window.
      ScheduleHelp.isFixRateAvailable(scheduleType) ? isWithin(fixRate, FIX_RATE_SECONDS) : fixRate == null,
      ErrorEnum.SCHEDULE_INVALID_FIXRATE,
    ],
  ]);
}

export function findCameraRuleFault(rule: CameraScheduleRuleDto): string | undefined {
  const { cycleTime, onTime, cameraScheduleRuleMainTrigger: trigger, mainTriggerValue } = rule;
  const [start, end] = [toTime(rule.startTime), toTime(rule.endTime)];
  const triggerValues = TRIGGER_VALUES.get(trigger);
  // A missing `cycleTime` turns the product into NaN and a missing `onTime` fails its comparison,
  // so both are refused although `isWithinIfGiven` would pass them. For a rule from 00:00:00 to
  // 23:59:59 the limit is 86,399,000 + 1000 ms, so a cycle of 86,400 seconds just fits.
  return firstFault([
    [end >= start, ErrorEnum.SCHEDULE_START_AFTER_END],
    [end <= LATEST_CAMERA_END, ErrorEnum.SCHEDULE_MAX_END],
    // The last second belongs to the rule: a day ends at 23:59:59.
    [cycleTime * 1000 <= end - start + 1000, ErrorEnum.SCHEDULE_CYCLE_DURATION],
    [isWithinIfGiven(cycleTime, CAMERA_SECONDS), ErrorEnum.SCHEDULE_CYCLE_TIME],
    [cycleTime >= onTime, ErrorEnum.SCHEDULE_CYCLE_ACTIVE],
    [isWithinIfGiven(onTime, CAMERA_SECONDS), ErrorEnum.SCHEDULE_ON_TIME],
    ...captureChecks(rule),
    [
      trigger === 'HIGH_ACTIVITY' || (!!triggerValues && isWithinIfGiven(mainTriggerValue, triggerValues)),
      ErrorEnum.SCHEDULE_INVALID_TRIGGER,
    ],
  ]);
}

/**
 * Returns checks instead of a fault, so that the caller can place them after its time checks and
 * before the trigger.
 */
function captureChecks(rule: CameraScheduleRuleDto): Check[] {
  const { cameraScheduleRuleType, size, videoRecordMode, pictureInterval } = rule;
  switch (cameraScheduleRuleType) {
    case 'PICTURE':
      // The interval matters only for more than one photo. `Number.MIN_VALUE` is the smallest
      // positive number, so 0 is refused, and so is null, which counts as 0.
      return [
        [isWithin(size, PHOTO_COUNT), ErrorEnum.SCHEDULE_INVALID_PHOTO_COUNT],
        [videoRecordMode == null, ErrorEnum.SCHEDULE_UNEXPECTED_VIDEO_RECORD_MODE],
        [
          size === 1 || isWithinIfGiven(pictureInterval, [Number.MIN_VALUE, MAX_PHOTO_INTERVAL_SECONDS]),
          ErrorEnum.SCHEDULE_PICTURE_INTERVAL,
        ],
      ];
    case 'VIDEO':
      return [
        [isWithin(size, VIDEO_SECONDS), ErrorEnum.SCHEDULE_INVALID_VIDEO_SIZE],
        [isWithinIfGiven(videoRecordMode, [1, 2]), ErrorEnum.SCHEDULE_INVALID_RECORD_MODE],
      ];
    default:
      return [[false, ErrorEnum.SCHEDULE_UNKNOWN_CAMERA_TYPE]];
  }
}

/** A time without a zone is UTC, as it is when the rule is stored. */
function toTime(text: string): number {
  // "2024-05-01T10:00:00" gets a Z, without which `Date.parse` would read it as local time. A text
  // ending in "Z" or "+02:00" does not match, and a bare date is read as UTC anyway.
  return Date.parse(/T[\d:.]+$/.test(text) ? `${text}Z` : text);
}

/** How far the rules reach from now on without a gap of more than a day. */
function coveredUntil(rules: readonly ScheduleRuleDto[]): number {
  // Sorting lets one pass suffice: once a start lies too far ahead, so do all later ones. If rules
  // cover days 0 to 10, 10.5 to 20 and 22 to 30 from now, the result is day 20. `Math.max` keeps a
  // long rule from being shortened by one nested in it.
  return rules
    .map(({ startTime, endTime }) => ({ start: Date.parse(startTime), end: Date.parse(endTime) }))
    .sort((first, second) => first.start - second.start)
    .reduce((until, { start, end }) => (start <= until + DAY_MS ? Math.max(until, end) : until), Date.now());
}
