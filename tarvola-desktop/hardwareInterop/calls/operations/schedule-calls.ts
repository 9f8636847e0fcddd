import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import type { DeviceTarget } from '../../contract/records';
import { Assembly } from '../../host/assembly';
import { JSONConvert } from '../json-convert';
import { Wrappers } from '../wrappers';

const { ScheduleExports } = Assembly.Exports;
const { read, serialize } = JSONConvert;

/** Where the device holds none, the call fails with the kind `EmptyData` or answers a record without a type. */
const readSide = (isUser: boolean) => (device: DeviceTarget, type: ScheduleType) =>
  Wrappers.any(device, (token) => ScheduleExports.ReadSchedule(token, type, isUser), read<ScheduleDto>);

/** Marks the caller's own record. */
const writeSide = (isUser: boolean) => (device: DeviceTarget, schedule: ScheduleDto) => {
  schedule.userDefined = isUser;
  return Wrappers.any(device, (token) => ScheduleExports.WriteSchedule(token, serialize(schedule)));
};

const writePolygonSchedule = (device: DeviceTarget, rules: VirtualFenceConstructionRuleDto[]) =>
  Wrappers.any(device, (token) => ScheduleExports.WriteVFPolygon(token, serialize(rules)));

export const scheduleCalls = {
  readSchedule: readSide(true),
  readFactorySchedule: readSide(false),
  writeSchedule: writeSide(true),
  writeFactorySchedule: writeSide(false),

  clearUserSchedule: (device: DeviceTarget, type: ScheduleType) =>
    Wrappers.any(device, (token) => ScheduleExports.ClearSchedule(token, type, true), read),

  readPolygonSchedule: (device: DeviceTarget) =>
    Wrappers.any(device, ScheduleExports.ReadVFPolygon, read<VirtualFenceConstructionRuleDto[]>),

  writePolygonSchedule,
  writeFactoryPolygonSchedule: writePolygonSchedule,
  clearUserPolygonSchedule: (device: DeviceTarget) => Wrappers.any(device, ScheduleExports.ClearVFPolygonSchedule),
};
