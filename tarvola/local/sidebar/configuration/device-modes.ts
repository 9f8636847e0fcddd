import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import { findParameter, type WellKnownParameter } from '#web/parameters/display/well-known-parameters';

/** Which functions are switched on, on the device or by an edit that has not been written yet. */
export function deviceModes(
  connection: DeviceConnection,
  catalogue: readonly ParameterDto[],
  values: readonly ParameterDataEntry[],
) {
  // A device lists a user value that is not set without data. The factory's 0 behind it would pass for a camera.
  const valueOf = (name: WellKnownParameter) => {
    const id = findParameter(catalogue, name)?.id;
    const entries = values.filter(({ parameterId }) => parameterId === id);
    return (entries.find(({ isUserData }) => isUserData) ?? entries.at(0))?.data ?? '';
  };
  return {
    isProximityOn: ['1', '129'].includes(valueOf('proximityMode')) || Boolean(connection.isProximityModeOn),
    isCameraOn: valueOf('cameraMode') === '1' || Boolean(connection.isCameraModeOn),
    hasCameraId: Boolean(valueOf('camera') || connection.cameraId),
    isFenceOn: ['1', '2', '3', '4'].includes(valueOf('virtualFenceMode')) || Boolean(connection.isVirtualFenceModeOn),
  };
}
