import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { RemoteParameterDto, RemoteSchedulesDto } from '#common/records/schedules/command';

/** Each parameter once, with the settings of the first device that lists it and the ids of all that do. */
export function parameterAvailability(
  connections: readonly DeviceConnection[],
  configsOf: (connection: DeviceConnection) => readonly ParameterConfigDto[] | undefined,
): RemoteParameterDto[] {
  const byId = new Map<string, RemoteParameterDto>();
  for (const connection of connections) {
    for (const config of configsOf(connection) ?? []) {
      const merged: RemoteParameterDto = byId.get(config.parameterId) ?? { ...config, availableForDevices: [] };
      merged.availableForDevices.push(connection.deviceId);
      byId.set(config.parameterId, merged);
    }
  }
  return [...byId.values()];
}

/** For each schedule type, the devices that it can be written to. */
export function scheduleAvailability(connections: readonly DeviceConnection[]): RemoteSchedulesDto {
  const idsByType: RemoteSchedulesDto = {};
  for (const { deviceId, writeableSchedules } of connections) {
    for (const type of writeableSchedules ?? []) (idsByType[type] ??= []).push(deviceId);
  }
  return idsByType;
}
