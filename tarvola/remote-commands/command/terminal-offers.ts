/*
 * Works out, without asking the cloud, which parameters and schedules can be offered for a set of
 * collars. Both functions look up the type of each collar and gather the collar ids under each
 * offer, so one offer can serve several collars. Parameters follow the lists in the type,
 * schedules follow words in its name.
 */
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterConfigDto, ParameterDto } from '#common/records/catalogue/parameter';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { CollarDto } from '#common/records/items/device';
import type { RemoteParameterDto, RemoteSchedulesDto } from '#common/records/schedules/command';

const typeOf = (collar: CollarDto, types: readonly DeviceTypeDto[]) =>
  types.find(({ id }) => id === collar.deviceTypeId);

/** What a handheld terminal can set on the collars, going by their device types. */
export function terminalParameters(
  collars: readonly CollarDto[],
  deviceTypes: readonly DeviceTypeDto[],
  parameters: readonly ParameterDto[],
): RemoteParameterDto[] {
  // A parameter has to pass twice: here by its catalogue entry, then in isOffered by the access
  // that the device type grants.
  const settable = new Set(
    parameters
      .filter((entry) => entry.write && !entry.obsolete && entry.isAvailableAsUserParameter)
      .map(({ id }) => id),
  );
  const isOffered = ({ parameterId, userAccess }: ParameterConfigDto) =>
    settable.has(parameterId) && (userAccess === 'WRITE_REMOTE' || userAccess === 'WRITE_LOCAL');

  const offers = new Map<string, RemoteParameterDto>();
  for (const collar of collars) {
    const type = typeOf(collar, deviceTypes);
    // The second list counts when the first is missing, not when it is empty. A collar of unknown
    // type adds no parameters.
    const configs = type?.availableParameters ?? type?.deviceTypeParameterConfigs ?? [];
    for (const config of configs.filter(isOffered)) {
      // The first collar with a parameter sets its access: WRITE_LOCAL on collar 1 and
      // WRITE_REMOTE on collar 2 give WRITE_LOCAL for [1, 2]. The copy keeps the ids out of the
      // catalogue's own entry.
      const offer = offers.get(config.parameterId) ?? { ...config, availableForDevices: [] };
      // A type may list a parameter twice, and a collar may be passed twice; its id is still
      // entered once.
      if (!offer.availableForDevices.includes(collar.id)) offer.availableForDevices.push(collar.id);
      offers.set(config.parameterId, offer);
    }
  }
  return [...offers.values()];
}

/** The schedules that a handheld terminal offers when the cloud names none. */
export function terminalSchedules(
  collars: readonly CollarDto[],
  deviceTypes: readonly DeviceTypeDto[],
): RemoteSchedulesDto {
  const offers: RemoteSchedulesDto = {};
  for (const collar of collars) {
    // An unknown type leaves the name blank, so such a collar still gets VHF and GPS.
    const name = `${typeOf(collar, deviceTypes)?.name ?? ''} ${collar.deviceTypeCustomerName ?? ''}`.toLowerCase();
    const types: ScheduleType[] = ['VHF', name.includes('duvrin') ? 'DUVRIN_GPS' : 'GPS'];
    if (name.includes('orbeth alder')) {
      types.push('COMMUNICATION', 'PROXIMITY');
      if (collar.cameraId) types.push('CAMERA');
    }
    for (const type of types) (offers[type] ??= []).push(collar.id);
  }
  return offers;
}
