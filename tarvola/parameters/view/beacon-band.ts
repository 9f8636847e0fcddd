import { scaleOf } from '#common/parameters/value-types';
import type { ParameterConfigDto, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceDto } from '#common/records/items/device';
import { findParameter } from '../display/well-known-parameters';

/**
 * The parameters' settings for these very devices: each beacon is tuned for a band, whose limits only its device holds. The
 * catalogue's range is that of all beacons.
 */
export function withBeaconBand<Config extends ParameterConfigDto>(
  configs: readonly Config[],
  devices: readonly (Pick<DeviceDto, 'parameterDataList'> | undefined)[],
  parameters: readonly ParameterDto[],
): Config[] {
  const frequency = findParameter(parameters, 'beacon');
  if (!frequency) return [...configs];

  const { factor, offset } = scaleOf(frequency);
  const [minimums, maximums] = (['beaconMinimum', 'beaconMaximum'] as const).map((name) => {
    const id = findParameter(parameters, name)?.id;
    return devices
      .flatMap((device) => device?.parameterDataList?.find(({ parameterId }) => parameterId === id) ?? [])
      .flatMap(({ data }) => (data ? Number(data) / factor - offset : []));
  });
  if (minimums.length === 0 || maximums.length === 0) return [...configs];
  const validValueRange = { min: Math.max(...minimums), max: Math.min(...maximums) };
  return configs.map((config) => (config.parameterId === frequency.id ? { ...config, validValueRange } : config));
}
