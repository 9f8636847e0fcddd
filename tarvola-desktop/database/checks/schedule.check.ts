import { ErrorEnum } from '#common/error.enum';
import type { CameraTypeDto } from '#common/records/catalogue/device-type';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto, ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';
import {
  FIX_RATE_SECONDS,
  isWithin,
  MAX_PERIOD_MINUTES,
  MAX_SKIP_COUNT,
} from '#common/records/schedules/schedule-bounds';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { TimeUtil } from '#desktop/support/time.util';
import { CameraTypeEntity } from '../entities/catalogue/camera-type.entity';
import { CameraEntity } from '../entities/devices/plain-device.entity';
import { findSensorId } from '../help/parameter-values';
import { ScheduleHelp } from '../help/schedule.help';
import { SelectQuery } from '../queries/select.query';
import { BasicCheck } from './basic-check';
import { checkCameraRule } from './camera-rule';
import { checkRange } from './range';

type Collar = Pick<DeviceConnection, 'deviceId' | 'device' | 'cameraId'>;

/** Whether a schedule is complete and within what a collar's firmware accepts. */
export class ScheduleCheck {
  static async write(schedule: ScheduleDto, connection: Collar): Promise<void> {
    ScheduleCheck.known(schedule.scheduleType);
    BasicCheck.do(ScheduleHelp.all().includes(schedule.scheduleType), ErrorEnum.SCHEDULE_NOT_YET_SUPPORTED);
    return schedule.scheduleType === 'CAMERA'
      ? ScheduleCheck.cameraSchedule(schedule, connection)
      : ScheduleCheck.schedule(schedule);
  }

  static reset(scheduleType: ScheduleType): void {
    ScheduleCheck.known(scheduleType);
    BasicCheck.do(!ScheduleHelp.hasFactory(scheduleType), ErrorEnum.SCHEDULE_NO_RESET);
  }

  static known(scheduleType: ScheduleType): void {
    BasicCheck.do(ScheduleHelp.allWithUnsupported().includes(scheduleType), ErrorEnum.SCHEDULE_UNKNOWN_TYPE);
  }

  static isCollar({ deviceType }: Pick<DeviceConnection, 'deviceType'>): void {
    BasicCheck.do(deviceType?.deviceClassWithOwnIdPool === 'COLLAR', ErrorEnum.SCHEDULE_ONLY_ON_COLLAR);
  }

  /** The type of the collar's camera: the stored camera's, else the one whose range holds the camera's number. */
  static async getCameraType(connection: Collar): Promise<CameraTypeDto> {
    const cameraId = await findCameraId(connection);
    BasicCheck.do(cameraId != null, `Camera parameter on collar ${connection.deviceId} ${ErrorEnum.NOT_FOUND}`);
    const types = await SelectQuery.dto.all(CameraTypeEntity);
    const typeId =
      (await SelectQuery.dto.oneById(CameraEntity, cameraId))?.deviceTypeId ??
      types.find(
        ({ minCameraId = -Infinity, maxCameraId = Infinity }) => minCameraId <= cameraId && cameraId <= maxCameraId,
      )?.id;
    BasicCheck.do(typeId, `Camera ${cameraId} ${ErrorEnum.NOT_FOUND}, connect the camera first if possible.`);
    const cameraType = types.find(({ id }) => id === typeId);
    BasicCheck.do(cameraType, ErrorEnum.SCHEDULE_CAMERA_TYPE_NOT_FOUND);
    return cameraType;
  }

  static async cameraSchedule({ cameraScheduleRules }: ScheduleDto, connection: Collar): Promise<void> {
    BasicCheck.do(cameraScheduleRules?.length, ErrorEnum.SCHEDULE_NO_RULES);
    const cameraType = await ScheduleCheck.getCameraType(connection);
    cameraScheduleRules.forEach((rule) => checkCameraRule(rule, cameraType));
  }

  static schedule({ rules, scheduleType }: ScheduleDto): void {
    BasicCheck.do(rules?.length, ErrorEnum.SCHEDULE_NO_RULES);
    if (ScheduleHelp.isSkipCountAvailable(scheduleType)) {
      const areAlike = new Set(rules.map(({ skipCount }) => skipCount == null)).size === 1;
      BasicCheck.do(areAlike, ErrorEnum.SCHEDULE_RULES_NEED_ALL_OR_NONE_SKIPCOUNT);
    }
    rules.forEach((rule) => ScheduleCheck.scheduleRule(rule, scheduleType));
    const inThreeYears = new Date();
    inThreeYears.setFullYear(inThreeYears.getFullYear() + 3);
    BasicCheck.do(coveredUntil(rules) >= inThreeYears.getTime(), ErrorEnum.SCHEDULE_NOT_DEFINED_FOR_THREE_YEARS);
  }

  static scheduleRule(rule: ScheduleRuleDto, scheduleType: ScheduleType): void {
    BasicCheck.do(rule.sequences?.length, ErrorEnum.SCHEDULE_NO_SEQUENCE);
    checkRange(rule.periodLength, [0, MAX_PERIOD_MINUTES], ErrorEnum.SCHEDULE_INVALID_PERIOD_LENGTH);
    BasicCheck.do(
      TimeUtil.fromString(rule.endTime) >= TimeUtil.fromString(rule.startTime),
      ErrorEnum.SCHEDULE_START_AFTER_END,
    );
    if (ScheduleHelp.isSkipCountAvailable(scheduleType)) {
      checkRange(rule.skipCount, [0, MAX_SKIP_COUNT], ErrorEnum.SCHEDULE_INVALID_SKIPCOUNT);
    }
    rule.sequences.forEach((sequence) => ScheduleCheck.scheduleSequence(sequence, rule.periodLength, scheduleType));
  }

  static scheduleSequence(
    { offset, duration, fixRate }: ScheduleSequenceDto,
    periodLength: number,
    scheduleType: ScheduleType,
  ): void {
    BasicCheck.do(
      offset >= 0 && offset < periodLength && offset <= MAX_PERIOD_MINUTES,
      ErrorEnum.SCHEDULE_INVALID_OFFSET,
    );
    BasicCheck.do(
      duration >= 0 && duration <= Math.min(periodLength, MAX_PERIOD_MINUTES),
      ErrorEnum.SCHEDULE_INVALID_DURATION,
    );
    if (ScheduleHelp.isFixRateAvailable(scheduleType)) {
      // Without one the collar would record nothing in the window.
      BasicCheck.do(isWithin(fixRate, FIX_RATE_SECONDS), ErrorEnum.SCHEDULE_INVALID_FIXRATE);
    } else {
      BasicCheck.do(fixRate == null, ErrorEnum.SCHEDULE_INVALID_FIXRATE);
    }
  }
}

async function findCameraId({ device, cameraId }: Collar): Promise<number | undefined> {
  const parameter = await SelectQuery.parameter(...IdentifierHardware.cameraId());
  return (parameter && findSensorId(device?.parameterDataList ?? [], parameter)) ?? device?.cameraId ?? cameraId;
}

/** How far the rules reach from now on without a gap of more than a day. */
function coveredUntil(rules: readonly ScheduleRuleDto[]): number {
  return rules
    .map(({ startTime, endTime }) => ({ start: TimeUtil.fromString(startTime), end: TimeUtil.fromString(endTime) }))
    .sort((first, second) => first.start - second.start)
    .reduce(
      (until, { start, end }) => (start <= until + TimeUtil.days(1) ? Math.max(until, end) : until),
      TimeUtil.now(),
    );
}
