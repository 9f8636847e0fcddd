import { ParameterError } from '#common/parameters/parameter-error';
import { ParameterService } from '#common/parameters/parameter.service';
import type { ParameterDataEntry, SubsystemDto } from '#common/records/catalogue/parameter';
import type { EditorConfig } from '../../editors/parameter-editor';

/** These only say that the check needs facts about the device, which a single value does not come with. */
const failuresForLackOfDevice: readonly unknown[] = [
  ParameterError.PARAMETER_REQUIRES_FIRMWARE,
  ParameterError.PARAMETER_REQUIRES_PCBTYPE,
  ParameterError.PCB_TYPE_NOT_SET,
  ParameterError.MIN_BEACON_FREQUENCY_PARAMETER_NOT_SET,
  ParameterError.MAX_BEACON_FREQUENCY_PARAMETER_NOT_SET,
];

/** Why the codec would refuse to write the value, in its own words. */
export function validationMessage(
  entry: ParameterDataEntry | undefined,
  { parameter, parameterId, ...config }: EditorConfig,
  subsystems: readonly SubsystemDto[],
): string | undefined {
  if (!entry?.data) return undefined;
  const parameterConfigs = parameterId ? [{ ...config, parameterId }] : [];
  try {
    ParameterService.isValid(entry, { parameterConfigs }, { parameters: [parameter], subsystems });
    return undefined;
  } catch (failure) {
    return failuresForLackOfDevice.includes(failure) ? undefined : String(failure);
  }
}
