/*
 * Checks that come before a device is called, shared by the requests to devices and to terminals.
 * Each throws when its condition fails, except isEmptySchedule, which also answers whether a
 * schedule is to be removed instead of written.
 */
import { ErrorEnum } from '#common/error.enum';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { Check } from '#desktop/database/checks/check';
import { Lib } from '#desktop/support/lib';
import { QueryHardware } from '../../query.hardware';

export type Right = 'read' | 'write';

export function checkRight(connection: DeviceConnection, right: Right): void {
  // A device in its bootloader is refused even when the user has the right.
  Check.authorized(Boolean(connection[right]) && !connection.isBootloader);
}

export function checkWriteableCollar(connection: DeviceConnection): void {
  checkRight(connection, 'write');
  Check.schedule.isCollar(connection);
}

/** Customers write only user values, and name only cameras that they manage. */
export async function checkParameterValues(
  values: ParameterDataEntry[],
  isWriteable: (parameterId: string) => boolean | Promise<boolean>,
): Promise<void> {
  for (const { parameterId, data, isUserData } of Check.found(values)) {
    Check.string(parameterId, data ?? '');
    Check.do(Lib.isAdmin || isUserData === true, ErrorEnum.CANNOT_WRITE_FACTORYPARAMETER);
    Check.do(await isWriteable(parameterId), ErrorEnum.CANNOT_WRITE_PARAMETER);
  }
  // For an admin the camera is not looked up, so the role check below is left out with it.
  const cameraId = Lib.isAdmin ? undefined : await QueryHardware.findCameraId(values);
  if (!cameraId) return;
  const isManager = await Check.role.isOwn('camera', cameraId, 'DEVICE_MANAGER');
  Check.do(isManager, `Need at least device manager permission to Camera ${cameraId}.`);
}

/** An empty rule list asks for the schedule's removal; a missing one is a mistake. */
export function isEmptySchedule(schedule: ScheduleDto): boolean {
  Check.input(schedule);
  // Rules [] give true. Without a list the length is undefined, which gives false, so the schedule
  // goes on as one to be written.
  return (schedule.scheduleType === 'CAMERA' ? schedule.cameraScheduleRules : schedule.rules)?.length === 0;
}
