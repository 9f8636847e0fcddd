import { UNSTORABLE_NUMBER } from '#common/parameters/field';
import { ParameterError } from '#common/parameters/parameter-error';
import { ParameterService } from '#common/parameters/parameter.service';
import { isAlwaysConfigured } from '#common/parameters/value-types';
import type {
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import { isFrequency, shownBounds, shownNumber } from '../../editors/input/shown-number';
import type { EditorConfig } from '../../editors/parameter-editor';
import { storageMessage } from './storage-message';

/** These only say that the check needs facts about the device, which a single value does not come with. */
const failuresForLackOfDevice: readonly unknown[] = [
  ParameterError.MIN_BEACON_FREQUENCY_PARAMETER_NOT_SET,
  ParameterError.MAX_BEACON_FREQUENCY_PARAMETER_NOT_SET,
];

/** Why the value cannot be written as it is shown: the codec's own words, or that it would store another one. */
export function validationMessage(
  entry: ParameterDataEntry | undefined,
  editorConfig: EditorConfig,
  subsystems: readonly SubsystemDto[],
): string | undefined {
  const { parameter, parameterId, validValueRange } = editorConfig;
  const isWronglyEmptied = entry?.data === '' && isAlwaysConfigured(parameter.value);
  if (!entry || (!entry.data && !isWronglyEmptied)) return undefined;
  const outsideMessage = isFrequency(parameter) && entry.data && frequencyMessage(entry.data, editorConfig);
  if (outsideMessage) return outsideMessage;
  if (parameter.value === 'VHF_PATTERN' && entry.data?.split(',').includes('')) return 'all three are needed';
  // Without the firmware and the board that it needs: the codec would ask for the device's before it reads the value.
  const parameterConfigs = parameterId ? [{ parameterId, validValueRange }] : [];
  try {
    const field = ParameterService.code(entry, { parameterConfigs }, { parameters: [parameter], subsystems });
    return entry.data ? storageMessage(parameter, entry.data, field) : undefined;
  } catch (failure) {
    if (failuresForLackOfDevice.includes(failure)) return undefined;
    // That failure counts in stored steps, which mean nothing to someone who typed the shown unit.
    return String(failure).startsWith(UNSTORABLE_NUMBER) ? ParameterError.VALUE_OUT_OF_RANGE : String(failure);
  }
}

/** Without its device, the codec has no say on a beacon's frequency. */
function frequencyMessage(text: string, config: EditorConfig): string | undefined {
  const { min, max } = shownBounds(config);
  if (Number(min) > Number(max)) return 'no frequency suits all of these devices';
  const value = Number(shownNumber(text, config.parameter));
  const isOutside = value < Number(min) || value > Number(max);
  return isOutside ? `${ParameterError.VALUE_OUT_OF_RANGE}: ${min} to ${max} MHz` : undefined;
}

export interface EditedCatalogue {
  parameters?: readonly ParameterDto[] | null;
  configs?: readonly ParameterConfigDto[] | null;
  subsystems?: readonly SubsystemDto[] | null;
}

/** Names the first edit whose editor shows an error. Edits that have no editor are left to whoever receives them. */
export function refusedEdit(
  edits: readonly ParameterDataEntry[],
  { parameters, configs, subsystems }: EditedCatalogue,
): string | undefined {
  for (const edit of edits) {
    const parameter = parameters?.find(({ id }) => id === edit.parameterId);
    const config = configs?.find(({ parameterId }) => parameterId === edit.parameterId);
    if (!parameter || !config || !subsystems?.length) continue;
    const message = validationMessage(edit, { ...config, parameter }, subsystems);
    if (message) return `${parameter.name}: ${message}`;
  }
  return undefined;
}
