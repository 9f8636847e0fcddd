/*
 * Checks a camera schedule rule against fixed limits and the formats of the camera type, raising
 * the error of the first check that fails. `checkCameraRule` confirms the basic types first,
 * because the steps after it calculate with the times and numbers. Times, capture settings and
 * trigger follow, and the camera's own formats come last.
 */
import { ErrorEnum } from '#common/error.enum';
import type { CameraTypeDto } from '#common/records/catalogue/device-type';
import type { CameraScheduleRuleDto } from '#common/records/schedules/schedule';
import {
  type Bounds,
  MAX_PHOTO_INTERVAL_SECONDS,
  PHOTO_COUNT,
  TRIGGER_VALUES,
  VIDEO_SECONDS,
} from '#common/records/schedules/schedule-bounds';
import { TimeUtil } from '#desktop/support/time.util';
import { BasicCheck } from './basic-check';
import { checkRange } from './range';

const LATEST_END = Date.UTC(2100, 0, 1);
/** From one minute to 100 days. */
const SECONDS: Bounds = [60, 8_640_000];

export function checkCameraRule(rule: CameraScheduleRuleDto, { cameraFormats }: CameraTypeDto): void {
  BasicCheck.string(rule.startTime, rule.endTime, rule.cameraScheduleRuleType);
  BasicCheck.int(rule.cycleTime, rule.onTime, rule.size);
  checkTimes(rule);
  checkCapture(rule);
  checkTrigger(rule);
  const hasType = cameraFormats.some(
    ({ cameraScheduleRuleType }) => cameraScheduleRuleType === rule.cameraScheduleRuleType,
  );
  const hasFormat = cameraFormats.some(({ formatId }) => formatId === rule.cameraFormatId);
  BasicCheck.do(hasType && hasFormat, ErrorEnum.SCHEDULE_INVALID_CAMERA_FORMAT);
}

/** A time without a zone is UTC, as it is when the rule is stored. */
function toTime(text: string): number {
  // The pattern finds a time that ends in digits, colons or dots. `2024-03-05T10:00:00` gets a Z,
  // while one ending in `Z` or `+01:00` stays as it is, as does a date without a time.
  return TimeUtil.fromString(/T[\d:.]+$/.test(text) ? TimeUtil.appendZ(text) : text);
}

function checkTimes({ startTime, endTime, cycleTime, onTime }: CameraScheduleRuleDto): void {
  const [start, end] = [toTime(startTime), toTime(endTime)];
  BasicCheck.do(end >= start, ErrorEnum.SCHEDULE_START_AFTER_END);
  BasicCheck.do(end <= LATEST_END, ErrorEnum.SCHEDULE_MAX_END);
  // The cycle is given in seconds and the period in milliseconds. Equal start and end times pass
  // the first check, but no cycle of 60 seconds or more fits between them, so such a rule fails
  // here.
  BasicCheck.do(TimeUtil.seconds(cycleTime) <= end - start, ErrorEnum.SCHEDULE_CYCLE_DURATION);
  checkRange(cycleTime, SECONDS, ErrorEnum.SCHEDULE_CYCLE_TIME);
  BasicCheck.do(cycleTime >= onTime, ErrorEnum.SCHEDULE_CYCLE_ACTIVE);
  checkRange(onTime, SECONDS, ErrorEnum.SCHEDULE_ON_TIME);
}

function checkCapture({ cameraScheduleRuleType, size, videoRecordMode, pictureInterval }: CameraScheduleRuleDto): void {
  switch (cameraScheduleRuleType) {
    case 'PICTURE':
      checkRange(size, PHOTO_COUNT, ErrorEnum.SCHEDULE_INVALID_PHOTO_COUNT);
      BasicCheck.do(videoRecordMode == null, ErrorEnum.SCHEDULE_UNEXPECTED_VIDEO_RECORD_MODE);
      // A single picture has no interval, so the value is not looked at. From two pictures on it
      // must be above zero, which the smallest positive number as lower bound ensures while still
      // allowing fractions.
      if (size > 1) {
        checkRange(
          pictureInterval,
          [Number.MIN_VALUE, MAX_PHOTO_INTERVAL_SECONDS],
          ErrorEnum.SCHEDULE_PICTURE_INTERVAL,
        );
      }
      return;
    case 'VIDEO':
      checkRange(size, VIDEO_SECONDS, ErrorEnum.SCHEDULE_INVALID_VIDEO_SIZE);
      checkRange(videoRecordMode, [1, 2], ErrorEnum.SCHEDULE_INVALID_RECORD_MODE);
      return;
    // The rule is input, so its type can be a text outside the declared ones.
    default:
      throw ErrorEnum.SCHEDULE_UNKNOWN_CAMERA_TYPE;
  }
}

function checkTrigger({ cameraScheduleRuleMainTrigger: trigger, mainTriggerValue }: CameraScheduleRuleDto): void {
  // This trigger is accepted without looking at its value. Any other must have a range in the map,
  // and one without fails before its value is compared.
  if (trigger !== 'HIGH_ACTIVITY') {
    const range = TRIGGER_VALUES.get(trigger);
    BasicCheck.do(range, ErrorEnum.SCHEDULE_INVALID_TRIGGER);
    checkRange(mainTriggerValue, range, ErrorEnum.SCHEDULE_INVALID_TRIGGER);
  }
}
