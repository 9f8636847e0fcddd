/*
 * Finds the first reason why a schedule could not be carried out and returns it as a phrase, or
 * undefined if there is none. Camera schedules and all others have rules of different shapes, so
 * each goes to its own checker, and ordinary rules pass their sequences on to a third. The phrases
 * are fragments that validateCommand builds into its refusal.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type {
  CameraScheduleRuleDto,
  ScheduleDto,
  ScheduleRuleDto,
  ScheduleSequenceDto,
} from '#common/records/schedules/schedule';
import {
  COMMANDED_VIDEO_SECONDS,
  FIX_RATE_SECONDS,
  isWithin,
  MAX_PERIOD_MINUTES,
  MAX_SKIP_COUNT,
  PHOTO_COUNT,
  TRIGGER_VALUES,
} from '#common/records/schedules/schedule-bounds';
import { deviceTypes } from '../../demo/catalogue/device-types';

/**
 * For these types a schedule without rules is valid, and applyCommand then removes the stored one;
 * a GPS or VHF schedule must have rules.
 */
const removableTypes: ScheduleType[] = ['CAMERA', 'COMMUNICATION', 'PROXIMITY', 'VIRTUAL_FENCE'];

/**
 * Holds the formats of all device types together, so the check below asks whether a format exists
 * for a mode, not whether the collar at hand offers it.
 */
const cameraFormats = deviceTypes.flatMap((type) => type.cameraFormats ?? []);

/** What a collar's firmware would not accept in a schedule. */
export function scheduleFault({ scheduleType, rules, cameraScheduleRules }: ScheduleDto): string | undefined {
  const faults =
    scheduleType === 'CAMERA'
      ? cameraScheduleRules?.map(cameraRuleFault)
      : rules?.map((rule) => ruleFault(rule, scheduleType));
  if (!faults?.length) return removableTypes.includes(scheduleType) ? undefined : 'it has no rules';
  return faults.find((fault) => fault !== undefined);
}

function ruleFault(rule: ScheduleRuleDto, type: ScheduleType): string | undefined {
  const { startTime, endTime, periodLength, skipCount, sequences } = rule;
  // Just the first ten characters are compared, as text, which orders dates written year first. A
  // rule that starts and ends on the same day passes whatever its times.
  if (!startTime || !endTime || endTime.slice(0, 10) < startTime.slice(0, 10)) return 'a rule ends before it starts';
  if (!isWithin(periodLength, [1, MAX_PERIOD_MINUTES])) return 'a repeat interval is out of range';
  const mostSkipped = type === 'DUVRIN_GPS' ? 255 : MAX_SKIP_COUNT;
  if (skipCount != null && !isWithin(skipCount, [0, mostSkipped])) return 'a skip count is out of range';
  if (!sequences?.length) return 'a rule has no sequence';
  return sequences.map((sequence) => sequenceFault(sequence, periodLength, type)).find((fault) => fault);
}

function sequenceFault({ offset, duration, fixRate }: ScheduleSequenceDto, period: number, type: ScheduleType) {
  // With a period of 1440 the bounds are 0 to 1439 for the offset and 0 to 1440 for the duration.
  if (!isWithin(offset, [0, period - 1]) || !isWithin(duration, [0, period])) return 'a sequence leaves its period';
  // A VHF sequence must not carry a fix rate, while every other type needs one within bounds.
  const isRateSound = type === 'VHF' ? fixRate == null : isWithin(fixRate, FIX_RATE_SECONDS);
  return isRateSound ? undefined : 'a fix rate is missing or out of range';
}

function cameraRuleFault(rule: CameraScheduleRuleDto): string | undefined {
  const { cameraScheduleRuleType: mode, cameraScheduleRuleMainTrigger: trigger, cycleTime, onTime } = rule;
  // The negated comparison also catches a date that cannot be parsed, since NaN makes it false.
  if (!(Date.parse(rule.endTime) >= Date.parse(rule.startTime))) return 'a rule ends before it starts';
  // Camera times are in seconds, so the limit in minutes is multiplied by 60. This check must
  // precede the next, which uses cycleTime as its upper bound.
  if (!isWithin(cycleTime, [1, MAX_PERIOD_MINUTES * 60])) return 'a repeat interval is out of range';
  if (!isWithin(onTime, [1, cycleTime])) return 'a camera is on for longer than its repeat interval';
  if (!isWithin(rule.size, mode === 'VIDEO' ? COMMANDED_VIDEO_SECONDS : PHOTO_COUNT))
    return 'a capture size is out of range';
  // A trigger without an entry in the table takes no value, or an unrestricted one, so nothing is
  // checked for it.
  const values = TRIGGER_VALUES.get(trigger);
  if (values && !isWithin(rule.mainTriggerValue, values)) return 'a trigger value is out of range';
  const isOffered = cameraFormats.some(
    ({ formatId, cameraScheduleRuleType }) => formatId === rule.cameraFormatId && cameraScheduleRuleType === mode,
  );
  return isOffered ? undefined : 'a camera format does not belong to its mode';
}
