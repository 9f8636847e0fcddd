import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { ConnectionType } from '#common/records/enumerations/connection';
import { Check } from '#desktop/database/checks/check';
import { type DeviceClass, DeviceHelp } from '#desktop/database/help/device.help';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type { DeviceTelemetry } from '#desktop/hardwareInterop/contract/records';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import { ConvertHardware, type DecodedTelemetry } from '../conversion/convert.hardware';
import { type ConnectionParameter, ParseHardware } from '../conversion/parse.hardware';
import { QueryHardware } from '../query.hardware';

type TypedConnection = DeviceConnection & { deviceType: DeviceTypeDto };

/** The telemetry of a device that runs its firmware and that the user may read. */
export interface FullDeviceParameterResult {
  /** The record without its stored device. */
  baseConnection: TypedConnection;
  target: DeviceClass;
  fullList: ParameterDataEntry[];
  /** What the user may see of `fullList`. */
  visibleList: ParameterDataEntry[];
}

export type DeviceParameterResult = FullDeviceParameterResult | { baseConnection: DeviceConnection; target?: never };

/** A boot loader has no firmware, so every version is newer. */
const NO_FIRMWARE = { major: 0, minor: 0, release: 0 };

/** Builds a device's record from its telemetry, as far as the user's rights and the device's state allow. */
export async function deviceParameter(items: DeviceTelemetry, type: ConnectionType): Promise<DeviceParameterResult> {
  const { telemetry, isBootloader } = await ConvertHardware.telemetry(items);
  const parsed = ParseHardware.connectionParameter(telemetry, isBootloader);
  const { deviceId, _pcbType: board } = parsed;
  const typeRow = await QueryHardware.getDeviceType(
    board.deviceTypeIdentifier,
    board.deviceClassIdentifier,
    deviceId,
    board.major,
  );
  const target = DeviceHelp.fromIdPool(typeRow.idPool);
  const baseConnection: TypedConnection = {
    deviceId,
    deviceType: Check.found(await typeRow.toDto()),
    deviceClass: typeRow.deviceClass.toDto(),
    type,
    ...(await QueryHardware.connectionAccess(target, deviceId)),
    time: TimeUtil.nowString(),
    isBootloader,
    deviceItem: DeviceHelp.toType(target),
  };
  if (!baseConnection.read) return { baseConnection };

  await addVersions(baseConnection, parsed);
  if (isBootloader || !target) return { baseConnection };

  await addState(baseConnection, parsed);
  const visible = await addVisibility(baseConnection, telemetry, parsed.visibilityFlags);
  return {
    baseConnection,
    target,
    fullList: UtilHardware.telemetryToDataList(telemetry),
    visibleList: UtilHardware.telemetryToDataList(visible),
  };
}

async function addVersions(connection: TypedConnection, parsed: ConnectionParameter): Promise<void> {
  const { deviceType, deviceItem, isBootloader } = connection;
  connection.pcbType = await QueryHardware.getPcbType(parsed._pcbType);
  connection.bootloaderVersion = await QueryHardware.getBootloaderVersion(parsed._bootloaderVersion, deviceType.id);

  const firmwareClass = await QueryHardware.getFirmwareClass(deviceType.id, parsed._pcbType.major);
  const isUpdatable = deviceItem !== 'configurationDevice';
  if (firmwareClass && isUpdatable) {
    connection.newestFirmwareVersion = await QueryHardware.findNewestFirmwareVersion(firmwareClass.id);
  }
  if (isBootloader && !Lib.isAdmin) return;

  const running = parsed._firmwareVersion ?? NO_FIRMWARE;
  const { firmwareVersion, ...offers } = await QueryHardware.getFirmwareVersions(running, firmwareClass);
  if (isUpdatable) Object.assign(connection, offers);
  if (!isBootloader) connection.firmwareVersion = firmwareVersion;
}

async function addState(connection: TypedConnection, parsed: ConnectionParameter): Promise<void> {
  connection.mainVoltage = parsed.mainVoltage;
  connection.backupVoltage = parsed.backupVoltage;
  connection.deviceTime = parsed.deviceTime;
  connection.deviceState = parsed.deviceState;
  connection.isCameraModeOn = parsed.isCameraModeOn;
  connection.isVirtualFenceModeOn = parsed.isVirtualFenceModeOn;
  connection.isProximityModeOn = parsed.isProximityModeOn;
  const offered = offeredData(connection, parsed._availableData ?? []);
  connection.availableData = await QueryHardware.addLatestRead(connection.deviceId, offered);
  connection.cameraId = parsed.cameraId ? Number(parsed.cameraId) : undefined;
  connection.camera =
    connection.cameraId === undefined ? undefined : await QueryHardware.getOwnCamera(connection.cameraId);
}

function offeredData({ deviceItem, type, deviceType }: TypedConnection, counted: AvailableDataEntry[]) {
  const mortality = deviceItem === 'collar' && type !== 'UHF' ? [UtilHardware.mortalityDeviceData()] : [];
  const hidesActivity = !Lib.isAdmin && UtilHardware.isFernway(deviceType);
  return [...counted, ...mortality].filter((entry) => !hidesActivity || entry.type !== 'ACTIVITY');
}

/** Notes what the user may write, and answers what they may see. */
async function addVisibility(connection: TypedConnection, telemetry: DecodedTelemetry[], flags?: string) {
  const { deviceType, cameraId } = connection;
  connection.userSubsystemVisibility = UtilHardware.toUserSubsystemVisibility(flags);
  const subsystems = await QueryHardware.getVisibleSubsystems(deviceType.id, flags);
  const subsystemIds = subsystems.map(({ id }) => id);
  const configs = await QueryHardware.getParameterConfigsByTelemetry(deviceType.id, telemetry);
  const configMap = new Map(configs.map((config) => [config.parameterId, config]));
  if (connection.write) {
    connection.writeableParameters = UtilHardware.filterWriteableParameter(telemetry, subsystemIds, configMap);
    connection.writeableSchedules = QueryHardware.getWritableSchedules(deviceType, subsystems, cameraId !== undefined);
  }
  return UtilHardware.filterVisibleParameter(telemetry, subsystemIds, configMap);
}
