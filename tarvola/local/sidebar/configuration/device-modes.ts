import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import { dataInForce, findParameter } from '../catalogue-lookup';

/** Which functions are switched on, on the device or by an edit that has not been written yet. */
export function deviceModes(
  connection: DeviceConnection,
  catalogue: readonly ParameterDto[],
  values: readonly ParameterDataEntry[],
) {
  const findParameterData = (subsystemIdentifier: number, identifier: number): string =>
    dataInForce(values, findParameter(catalogue, subsystemIdentifier, identifier));
  return {
    isProximityOn: ['1', '129'].includes(findParameterData(10, 5)) || Boolean(connection.isProximityModeOn),
    isCameraOn: findParameterData(14, 1) === '1' || Boolean(connection.isCameraModeOn),
    hasCameraId: Boolean(findParameterData(14, 2) || connection.cameraId),
    isFenceOn: ['1', '2', '3', '4'].includes(findParameterData(11, 1)) || Boolean(connection.isVirtualFenceModeOn),
  };
}
