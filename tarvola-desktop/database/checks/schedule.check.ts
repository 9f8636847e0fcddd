/*
 * Decides whether a schedule may be written to a collar and throws the first fault it meets. write
 * tests the type, then sends a camera schedule down a path that looks up the camera's type in the
 * database, and any other schedule to the shared fault finders in #common. Single rules and
 * sequences can be tested on their own through the same finders.
 */
import { ErrorEnum } from '#common/error.enum';
import type { CameraTypeDto } from '#common/records/catalogue/device-type';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto, ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';
import { findCameraRuleFault, findRuleFault, findScheduleFault, findSequenceFault } from '#common/schedule-fault';
import { ScheduleHelp } from '#common/schedule-help';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { CameraTypeEntity } from '../entities/catalogue/camera-type.entity';
import { CameraEntity } from '../entities/devices/plain-device.entity';
import { findSensorId } from '../help/parameter-values';
import { SelectQuery } from '../queries/select.query';
import { BasicCheck } from './basic-check';

/**
 * device and cameraId are both sources for the camera's number and matter only to camera
 * schedules; deviceId serves the error text.
 */
type Collar = Pick<DeviceConnection, 'deviceId' | 'device' | 'cameraId'>;

/** Whether a schedule is complete and within what a collar's firmware accepts. */
export class ScheduleCheck {
  static async write(schedule: ScheduleDto, connection: Collar): Promise<void> {
    ScheduleCheck.known(schedule.scheduleType);
    // schedule throws synchronously, but the caller still sees a rejected promise because write is
    // async.
    return schedule.scheduleType === 'CAMERA'
      ? ScheduleCheck.cameraSchedule(schedule, connection)
      : ScheduleCheck.schedule(schedule);
  }

  static reset(scheduleType: ScheduleType): void {
    ScheduleCheck.known(scheduleType);
    BasicCheck.do(!ScheduleHelp.hasFactory(scheduleType), ErrorEnum.SCHEDULE_NO_RESET);
  }

  static known(scheduleType: ScheduleType): void {
    // The list includes unsupported types, so these pass here and fail later with a message of
    // their own, as DUVRIN_GPS does.
    BasicCheck.do(ScheduleHelp.allWithUnsupported().includes(scheduleType), ErrorEnum.SCHEDULE_UNKNOWN_TYPE);
  }

  static isCollar({ deviceType }: Pick<DeviceConnection, 'deviceType'>): void {
    BasicCheck.do(deviceType?.deviceClassWithOwnIdPool === 'COLLAR', ErrorEnum.SCHEDULE_ONLY_ON_COLLAR);
  }

  /** The type of the collar's camera: the stored camera's, else the one whose range holds the camera's number. */
  static async getCameraType(connection: Collar): Promise<CameraTypeDto> {
    const cameraId = await findCameraId(connection);
    // The comparison is with null, not by truthiness, so a camera number of 0 gets through.
    BasicCheck.do(cameraId != null, `Camera parameter on collar ${connection.deviceId} ${ErrorEnum.NOT_FOUND}`);
    const types = await SelectQuery.dto.all(CameraTypeEntity);
    // A stored camera settles the type, whatever range its number lies in. Otherwise the first
    // type that fits wins, with both bounds included and an undefined bound left open: a type with
    // only a minCameraId of 100 takes 100 and everything above it.
    const typeId =
      (await SelectQuery.dto.oneById(CameraEntity, cameraId))?.deviceTypeId ??
      types.find(
        ({ minCameraId = -Infinity, maxCameraId = Infinity }) => minCameraId <= cameraId && cameraId <= maxCameraId,
      )?.id;
    BasicCheck.do(typeId, `Camera ${cameraId} ${ErrorEnum.NOT_FOUND}, connect the camera first if possible.`);
    // The id may come from the stored camera rather than from this list, so finding no match is
    // possible and has its own error.
    const cameraType = types.find(({ id }) => id === typeId);
    BasicCheck.do(cameraType, ErrorEnum.SCHEDULE_CAMERA_TYPE_NOT_FOUND);
    return cameraType;
  }

  static async cameraSchedule({ cameraScheduleRules }: ScheduleDto, connection: Collar): Promise<void> {
    BasicCheck.do(cameraScheduleRules?.length, ErrorEnum.SCHEDULE_NO_RULES);
    const { cameraFormats } = await ScheduleCheck.getCameraType(connection);
    for (const rule of cameraScheduleRules) {
      const { startTime, endTime, cameraScheduleRuleType: type, cycleTime, onTime, size, cameraFormatId } = rule;
      // Presence and number form are tested before findCameraRuleFault weighs the values against
      // each other.
      BasicCheck.string(startTime, endTime, type);
      BasicCheck.int(cycleTime, onTime, size);
      refuse(findCameraRuleFault(rule));
      const hasType = cameraFormats.some(({ cameraScheduleRuleType }) => cameraScheduleRuleType === type);
      const hasFormat = cameraFormats.some(({ formatId }) => formatId === cameraFormatId);
      BasicCheck.do(hasType && hasFormat, ErrorEnum.SCHEDULE_INVALID_CAMERA_FORMAT);
    }
  }

  static schedule(schedule: ScheduleDto): void {
    refuse(findScheduleFault(schedule));
  }

  static scheduleRule(rule: ScheduleRuleDto, scheduleType: ScheduleType): void {
    refuse(findRuleFault(rule, scheduleType));
  }

  static scheduleSequence(sequence: ScheduleSequenceDto, periodLength: number, scheduleType: ScheduleType): void {
    refuse(findSequenceFault(sequence, periodLength, scheduleType));
  }
}

function refuse(fault: string | undefined): void {
  // The text itself is thrown, not an Error, so a caller can compare it directly with an ErrorEnum
  // value.
  if (fault) throw fault;
}

async function findCameraId({ device, cameraId }: Collar): Promise<number | undefined> {
  const parameter = await SelectQuery.parameter(...IdentifierHardware.cameraId());
  // The number in the collar's parameter data takes precedence, then the device's own field, then
  // the connection's. Only null or undefined moves on to the next source, so 0 counts as found.
  return (parameter && findSensorId(device?.parameterDataList ?? [], parameter)) ?? device?.cameraId ?? cameraId;
}
