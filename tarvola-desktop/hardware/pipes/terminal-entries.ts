/*
 * Finds a terminal's collar in two places: its entry in the live list of the terminal, and its
 * stored device together with the right to upload for it.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import { RoleCheck } from '#desktop/database/checks/role.check';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import { Lib } from '#desktop/support/lib';
import { QueryHardware } from '../query.hardware';
import type { DataSource } from './download-pipes';

/**
 * Returns the entry itself and not a copy, so that a caller can update the live list through it.
 */
export function entryOf({ terminal }: DeviceConnection, collarId: number): TerminalEntry | undefined {
  return terminal?.find(({ deviceId }) => deviceId === collarId);
}

/** A collar that a terminal holds, as the database knows it. Managing its data is enough to upload for it. */
export async function storedCollar(deviceId: number): Promise<DataSource> {
  // An admin's device carries no `parameterDataList`, so there are no stored values to compare a
  // reading with.
  if (Lib.isAdmin) {
    const device = { id: deviceId, disableSync: await QueryHardware.isSyncDisabled(deviceId) };
    return { deviceId, device, upload: QueryHardware.adminAccess().upload };
  }
  return {
    deviceId,
    device: await QueryHardware.getConnectedDevice(CollarEntity, deviceId),
    upload: await RoleCheck.isOwn('collar', deviceId, 'DATA_MANAGER'),
  };
}
