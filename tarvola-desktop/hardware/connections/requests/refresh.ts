import type { DeviceConnection } from '#common/records/devices/connection';
import type { DeviceItemDto } from '#common/records/items/device';
import { DeviceHelp } from '#desktop/database/help/device.help';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LiveRecords } from '../../live-records';
import { QueryHardware } from '../../query.hardware';
import { managerOf } from '../device-list';

const kindOf = ({ deviceType }: DeviceConnection) => DeviceHelp.fromIdPool(deviceType?.deviceClassWithOwnIdPool);

/** As the device has told them, or taken them since. What a synchronisation has stored may be of another time. */
function settingsOf({ device }: DeviceConnection): Partial<DeviceItemDto> {
  if (!device) return {};
  const { parameterDataList, schedules, virtualFenceConstructionRules, cameraId } = device;
  return { parameterDataList, schedules, virtualFenceConstructionRules, cameraId };
}

/** A radio device could be read only with its magnet off. It leaves the list until it is heard again. */
async function reload(connection: DeviceConnection): Promise<void> {
  const manager = managerOf(connection);
  if (connection.type === 'UHF') manager.disconnectDevice(connection);
  // A link that fails to read has dropped its record.
  else await manager.reloadDevice(connection).catch(CatchUtil.ignore());
}

/** Brings a connection into line with what a synchronisation has written. */
export async function reloadSyncedDevice(connection: DeviceConnection): Promise<void> {
  const kind = kindOf(connection);
  if (!kind) return;
  const { read, write, upload } = await QueryHardware.connectionAccess(kind, connection.deviceId);
  if (read !== connection.read || write !== connection.write || upload !== connection.upload) {
    await reload(connection);
  } else if (read) {
    if (!Lib.isAdmin) await reloadDatabaseDevice(connection);
    await refreshFirmwareLists(connection);
    if (connection.cameraId) connection.camera ??= await QueryHardware.getOwnCamera(connection.cameraId);
  }
}

export async function reloadDatabaseDevice(connection: DeviceConnection): Promise<void> {
  const kind = kindOf(connection);
  if (!kind) return;
  if (Lib.isAdmin) {
    if (connection.device) connection.device.disableSync = await QueryHardware.isSyncDisabled(connection.deviceId);
    return;
  }
  const stored = await QueryHardware.getConnectedDevice(kind, connection.deviceId);
  LiveRecords.learn(connection, { device: stored && { ...stored, ...settingsOf(connection) } });
}

async function refreshFirmwareLists(connection: DeviceConnection): Promise<void> {
  const { firmwareVersion, pcbType, deviceType } = connection;
  if (!firmwareVersion?.firmwareClassId || !pcbType?.major || !deviceType) return;
  connection.newestFirmwareVersion = await QueryHardware.findNewestFirmwareVersion(firmwareVersion.firmwareClassId);
  const firmwareClass = await QueryHardware.getFirmwareClass(deviceType.id, pcbType.major);
  const lists = await QueryHardware.getFirmwareVersions(firmwareVersion.version, firmwareClass);
  connection.newerFirmwareVersions = lists.newerFirmwareVersions;
  connection.availableFirmwareVersions = lists.availableFirmwareVersions;
}
