import { BEACON } from '#common/parameters/parameter.service';
import { scaleOf } from '#common/parameters/value-types';
import type { ParameterConfigDto, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceDto } from '#common/records/items/device';

/**
 * The parameters' settings for these very devices: each beacon is tuned for a band, whose limits only its device holds. The
 * catalogue's range is that of all beacons.
 */
export function withBeaconBand<Config extends ParameterConfigDto>(
  configs: readonly Config[],
  devices: readonly (Pick<DeviceDto, 'parameterDataList'> | undefined)[],
  parameters: readonly ParameterDto[],
): Config[] {
  const find = (wanted: number) =>
    parameters.find(
      ({ subsystemIdentifier, identifier }) => subsystemIdentifier === BEACON.subsystem && identifier === wanted,
    );
  const frequency = find(BEACON.frequency);
  if (!frequency) return [...configs];

  const { factor, offset } = scaleOf(frequency);
  const [minimums, maximums] = [BEACON.minimum, BEACON.maximum].map((wanted) =>
    devices
      .flatMap((device) => device?.parameterDataList?.find(({ parameterId }) => parameterId === find(wanted)?.id) ?? [])
      .flatMap(({ data }) => (data ? Number(data) / factor - offset : [])),
  );
  if (minimums.length === 0 || maximums.length === 0) return [...configs];
  const validValueRange = { min: Math.max(...minimums), max: Math.min(...maximums) };
  return configs.map((config) => (config.parameterId === frequency.id ? { ...config, validValueRange } : config));
}
