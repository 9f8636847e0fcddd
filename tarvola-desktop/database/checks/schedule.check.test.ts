/*
 * Runs the schedule and fence checks against a database with a sample catalogue and compares their
 * results as text. The helpers build input that is valid by default, so a table row names only
 * what it changes. outcome turns passing and throwing alike into a string, which lets one table
 * hold both accepted and refused input.
 */
import { beforeEach, expect, test } from 'vitest';
import { ErrorEnum } from '#common/error.enum';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { CameraScheduleRuleDto, ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';
import { TimeUtil } from '#desktop/support/time.util';
import { CameraFormatEntity } from '../entities/catalogue/camera-format.entity';
import { CameraTypeEntity } from '../entities/catalogue/camera-type.entity';
import { sampleCatalogue, storeSampleCatalogue } from '../entities/testing/sample-catalogue';
import { InsertQuery } from '../queries/insert.query';
import { useDatabase } from '../testing/use-database';
import { Check } from './check';

useDatabase();
// The camera checks read types and formats from the database, so both are stored before each test.
// The formats are stored under the type's id and therefore follow it.
beforeEach(async () => {
  const { cameraType } = sampleCatalogue;
  await storeSampleCatalogue();
  await InsertQuery.do(CameraTypeEntity.fromDto(cameraType));
  await InsertQuery.do(CameraFormatEntity.fromDtos(cameraType.cameraFormats, cameraType.id));
});

/**
 * GPS rules are placed relative to the present because the schedule has to cover the coming three
 * years; fixed dates would begin to fail as time passes.
 */
const now = Date.now();
const day = (days: number) => TimeUtil.toString(now + TimeUtil.days(days));
/**
 * from and to count days from now: rule(-1, 1200) began yesterday and outlasts three years, which
 * are about 1095 days. The one sequence fills the whole period of 1440.
 */
const rule = (from: number, to: number, fields?: Partial<ScheduleRuleDto>): ScheduleRuleDto => ({
  startTime: day(from),
  endTime: day(to),
  periodLength: 1440,
  sequences: [{ offset: 0, duration: 1440, fixRate: 3600 }],
  ...fields,
});
/**
 * The rule around it covers the three years, so only the sequence can be at fault. Passing fixRate
 * as undefined removes the default of 3600, because the spread copies undefined too.
 */
const sequence = (fields: Partial<ScheduleSequenceDto>) => [
  rule(-1, 1200, { sequences: [{ offset: 0, duration: 1, fixRate: 3600, ...fields }] }),
];
/**
 * Promise.try also catches what a check throws synchronously. String leaves a thrown text
 * unchanged, so a row can name the ErrorEnum value itself.
 */
const outcome = (check: () => unknown) => Promise.try(check).then(() => 'passes', String);

// Rules may be listed out of order and may leave one day open (100 to 101) but not two (100 to
// 102). With a period of 1440, an offset of 1440 and a duration of 1441 are each one too large.
// Mixing rules with and without skipCount fails for GPS but passes for VHF. The last row has no
// rules either, yet expects the message about support, so that test has to come first.
test.each<[ScheduleType, ScheduleRuleDto[], string]>([
  ['GPS', [rule(101, 1200), rule(-1, 100)], 'passes'],
  ['GPS', [rule(-1, 100), rule(102, 1200)], ErrorEnum.SCHEDULE_NOT_DEFINED_FOR_THREE_YEARS],
  ['GPS', [rule(2, 2000)], ErrorEnum.SCHEDULE_NOT_DEFINED_FOR_THREE_YEARS],
  ['GPS', [rule(-1, 1090)], ErrorEnum.SCHEDULE_NOT_DEFINED_FOR_THREE_YEARS],
  ['GPS', [], ErrorEnum.SCHEDULE_NO_RULES],
  ['GPS', [rule(5, 4)], ErrorEnum.SCHEDULE_START_AFTER_END],
  ['GPS', [rule(-1, 1200, { skipCount: 0 }), rule(0, 1)], ErrorEnum.SCHEDULE_RULES_NEED_ALL_OR_NONE_SKIPCOUNT],
  [
    'VHF',
    [...sequence({ fixRate: undefined }), rule(0, 1, { skipCount: 0, sequences: [{ offset: 0, duration: 1 }] })],
    'passes',
  ],
  ['GPS', [rule(-1, 1200, { skipCount: 96 })], ErrorEnum.SCHEDULE_INVALID_SKIPCOUNT],
  ['GPS', sequence({ offset: 1440 }), ErrorEnum.SCHEDULE_INVALID_OFFSET],
  ['GPS', sequence({ duration: 1441 }), ErrorEnum.SCHEDULE_INVALID_DURATION],
  ['GPS', sequence({ fixRate: 60 }), 'passes'],
  ['GPS', sequence({ fixRate: 59 }), ErrorEnum.SCHEDULE_INVALID_FIXRATE],
  ['GPS', sequence({ fixRate: undefined }), ErrorEnum.SCHEDULE_INVALID_FIXRATE],
  ['VHF', sequence({ fixRate: 3600 }), ErrorEnum.SCHEDULE_INVALID_FIXRATE],
  ['DUVRIN_GPS', [], ErrorEnum.SCHEDULE_NOT_YET_SUPPORTED],
])('%s schedule %$', async (scheduleType, rules, expected) => {
  expect(await outcome(() => Check.schedule.write({ scheduleType, rules }, { deviceId: 1 }))).toBe(expected);
});

/**
 * Without a cameraId the connection names no camera at all, which is itself a case to test.
 */
const writeCameraRule = (fields: Partial<CameraScheduleRuleDto>, cameraId?: number) => {
  const cameraRule: CameraScheduleRuleDto = {
    cameraScheduleRuleType: 'PICTURE',
    cameraScheduleRuleMainTrigger: 'GPS',
    startTime: '2030-01-01T00:00:00Z',
    endTime: '2100-01-01T00:00:00Z',
    cycleTime: 3600,
    onTime: 60,
    size: 1,
    cameraFormatId: 1,
    ...fields,
  };
  return outcome(() =>
    Check.schedule.write({ scheduleType: 'CAMERA', cameraScheduleRules: [cameraRule] }, { deviceId: 1, cameraId }),
  );
};

// An end at 23:59:59 still holds a cycle of 86,400 seconds, so the last second counts as part of
// the rule, whereas 30 minutes cannot hold a cycle of 3600. A cycleTime of 59 is also shorter than
// the onTime of 60, but the cycle time is reported first.
test.each<[Partial<CameraScheduleRuleDto>, string]>([
  [{ cameraScheduleRuleMainTrigger: 'HIGH_ACTIVITY', mainTriggerValue: -4 }, 'passes'],
  [{ endTime: '2100-01-01T00:00:01Z' }, ErrorEnum.SCHEDULE_MAX_END],
  [{ endTime: '2030-01-01T00:30:00Z' }, ErrorEnum.SCHEDULE_CYCLE_DURATION],
  [{ endTime: '2030-01-01T23:59:59Z', cycleTime: 86_400 }, 'passes'],
  [{ cycleTime: 59 }, ErrorEnum.SCHEDULE_CYCLE_TIME],
  [{ onTime: 3601 }, ErrorEnum.SCHEDULE_CYCLE_ACTIVE],
  [{ size: 2, pictureInterval: 181 }, ErrorEnum.SCHEDULE_PICTURE_INTERVAL],
  [{ videoRecordMode: 1 }, ErrorEnum.SCHEDULE_UNEXPECTED_VIDEO_RECORD_MODE],
  [{ cameraScheduleRuleType: 'VIDEO', size: 5, videoRecordMode: 3 }, ErrorEnum.SCHEDULE_INVALID_RECORD_MODE],
  [{ mainTriggerValue: 16 }, ErrorEnum.SCHEDULE_INVALID_TRIGGER],
  [{ cameraFormatId: 2 }, ErrorEnum.SCHEDULE_INVALID_CAMERA_FORMAT],
])('camera rule with %o', async (fields, expected) => {
  expect(await writeCameraRule(fields, 100)).toBe(expected);
});

// The first call gives neither a device nor a camera number. In the second, 99 belongs to no
// stored camera and to no type's range.
test('a camera schedule needs a camera of a known type', async () => {
  expect(await writeCameraRule({})).toBe('Camera parameter on collar 1 not found');
  expect(await writeCameraRule({}, 99)).toBe('Camera 99 not found, connect the camera first if possible.');
});

// The first two rows share the corner at 185.8 and differ in the inside point: 191.95 is refused,
// while 179 passes with a corner beyond the 180th meridian.
test.each([
  [{ latitude: 62, longitude: 191.95 }, { latitude: 62, longitude: 185.8 }, ErrorEnum.FENCE_OFF_GLOBE],
  [{ latitude: 62, longitude: 179 }, { latitude: 62, longitude: 185.8 }, 'passes'],
  [{ latitude: 62, longitude: 179 }, { latitude: 91, longitude: 0 }, ErrorEnum.FENCE_OFF_GLOBE],
])('a fence around %o with the corner %o', async (insidePoint, corner, expected) => {
  const fencePoints = [corner, corner, corner];
  expect(await outcome(() => Check.virtualFence.write([{ insidePoint, fencePoints }]))).toBe(expected);
});

test('a collar holds 660 fence points, the inside points included', async () => {
  const point = { latitude: 0, longitude: 0 };
  const write = (...corners: number[]) =>
    outcome(() =>
      Check.virtualFence.write(
        corners.map((length) => ({ insidePoint: point, fencePoints: Array.from({ length }, () => point) })),
      ),
    );
  // Two fences of 329 corners and one inside point each make 660; one more corner makes 661. Two
  // corners are too few for a fence.
  expect(await Promise.all([write(329, 329), write(329, 330), write(2), write()])).toEqual([
    'passes',
    ErrorEnum.FENCE_TOO_MANY_POINTS,
    ErrorEnum.FENCE_NO_FENCE_POINTS,
    ErrorEnum.FENCE_NO_RULES,
  ]);
});
