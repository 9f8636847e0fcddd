import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { WellKnownParameter } from '#web/remote-commands/command/parameters-identifier.service';
import { dataInForce, findParameter } from '../catalogue-lookup';

/** Which functions are switched on, on the device or by an edit that has not been written yet. */
export function deviceModes(
  connection: DeviceConnection,
  catalogue: readonly ParameterDto[],
  values: readonly ParameterDataEntry[],
) {
  const valueOf = (name: WellKnownParameter) => dataInForce(values, findParameter(catalogue, name));
  return {
    isProximityOn: ['1', '129'].includes(valueOf('proximityMode')) || Boolean(connection.isProximityModeOn),
    isCameraOn: valueOf('cameraMode') === '1' || Boolean(connection.isCameraModeOn),
    hasCameraId: Boolean(valueOf('camera') || connection.cameraId),
    isFenceOn: ['1', '2', '3', '4'].includes(valueOf('virtualFenceMode')) || Boolean(connection.isVirtualFenceModeOn),
  };
}
