import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import { findParameter } from '../catalogue-lookup';

/** Which functions are switched on, on the device or by an edit that has not been written yet. */
export function deviceModes(
  connection: DeviceConnection,
  catalogue: readonly ParameterDto[],
  values: readonly ParameterDataEntry[],
) {
  const findParameterData = (subsystemIdentifier: number, identifier: number): string => {
    const id = findParameter(catalogue, subsystemIdentifier, identifier)?.id;
    const entries = values.filter(({ parameterId }) => parameterId === id);
    return (entries.find(({ isUserData }) => isUserData) ?? entries.at(0))?.data ?? '';
  };
  return {
    isProximityOn: ['1', '129'].includes(findParameterData(10, 5)) || Boolean(connection.isProximityModeOn),
    isCameraOn: findParameterData(14, 1) === '1' || Boolean(connection.isCameraModeOn),
    hasCameraId: Boolean(findParameterData(14, 2) || connection.cameraId),
    isFenceOn: ['1', '2', '3', '4'].includes(findParameterData(11, 1)) || Boolean(connection.isVirtualFenceModeOn),
  };
}
