/*
 * Reduces several device connections to one configuration that can be edited for all of them
 * together. Parameters and schedules are worked out apart and merged into one object: each side
 * first intersects what the devices support, then keeps a value only where the devices agree.
 * Where they differ, the value is left out and the difference is reported beside it, as values per
 * device for parameters and as texts for schedules and fences. Camera formats are intersected
 * separately, and there a device with an unknown list is passed over.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { entriesByParameterId } from '#web/parameters/display/parameter-with-data';
import { filterSchedules } from '#web/remote-commands/model/filter-schedules';
import { scheduleDifferences } from '#web/remote-commands/model/schedule-differences';
import type { ScheduleKey } from '#web/remote-commands/model/schedule-types';
import type { CameraFormatOption } from '#web/remote-commands/schedules/cameras-format.service';

/** What several devices have in common, and where they differ. */
export interface SharedConfiguration {
  parameterIds: string[];
  /** An entry has no data where the devices differ. */
  parameterDataList: ParameterDataEntry[];
  /** By parameter id, the value in force on each device, where these are not all the same. */
  multiDeviceValuesByParameterId: Map<string, (string | undefined)[]>;
  scheduleTypes: ScheduleType[];
  schedules: ScheduleDto[];
  fenceRules: VirtualFenceConstructionRuleDto[];
  /**
   * A type named here has no entry in `schedules`, and with the fence key set `fenceRules` is
   * empty.
   */
  scheduleWarnings: Map<ScheduleKey, string>;
}

const differentSchedules =
  'Selected devices have different schedules. Adding new ones will overwrite existing schedules.';
const differentFences = 'Selected devices have different fences. Adding new ones will overwrite existing fences.';

export function sharedConfiguration(connections: readonly DeviceConnection[]): SharedConfiguration {
  return { ...sharedParameters(connections), ...sharedSchedules(connections) };
}

/** The formats that mean the same to every known camera; nothing when none is known. */
export function sharedFormats(
  formatsByDevice: readonly (CameraFormatOption[] | undefined)[],
): CameraFormatOption[] | undefined {
  // An undefined list is dropped, so it does not narrow the result, while an empty list counts as
  // known and leaves no format.
  const [first, ...others] = formatsByDevice.filter((formats) => formats !== undefined);
  return first?.filter(({ value, label }) =>
    others.every((formats) => formats.some((format) => format.value === value && format.label === label)),
  );
}

function sharedParameters(connections: readonly DeviceConnection[]) {
  // A connection without a device type yields an empty list, which empties the result for all
  // devices.
  const parameterIds = inEveryList(
    connections.map(({ deviceType }) => (deviceType?.availableParameters ?? []).map(({ parameterId }) => parameterId)),
  );
  const entriesByDevice = connections.map(({ device }) => entriesByParameterId(device?.parameterDataList ?? []));
  const parameterDataList: ParameterDataEntry[] = [];
  const multiDeviceValuesByParameterId: SharedConfiguration['multiDeviceValuesByParameterId'] = new Map();

  for (const parameterId of parameterIds) {
    const entries = entriesByDevice.map((byId) => byId.get(parameterId) ?? {});
    // Keeps the order of the connections. Only a missing user value gives way to the factory
    // value; an empty text still counts as set.
    const inForce = entries.map(({ user, factory }) => user?.data ?? factory?.data);
    const isShared = areSame(inForce);
    if (!isShared) multiDeviceValuesByParameterId.set(parameterId, inForce);
    // The editor falls back to the factory value, which may be in force on none of the devices.
    for (const kind of ['user', 'factory'] as const) {
      if (!entries.some((entry) => entry[kind])) continue;
      const values = kind === 'user' ? inForce : entries.map(({ factory }) => factory?.data);
      // Both tests are needed. With factory "3" on two devices and user "5" on one, the values in
      // force are "5" and "3", so the factory entry gets no data although the factory values
      // agree.
      const data = isShared && areSame(values) ? values[0] : undefined;
      parameterDataList.push({ parameterId, isUserData: kind === 'user', data });
    }
  }
  return { parameterIds, parameterDataList, multiDeviceValuesByParameterId };
}

function sharedSchedules(connections: readonly DeviceConnection[]) {
  const scheduleTypes = inEveryList(connections.map(({ writeableSchedules }) => writeableSchedules ?? []));
  const devices = connections.map(({ device }) => ({
    schedules: device?.schedules ?? [],
    virtualFenceConstructionRules: device?.virtualFenceConstructionRules ?? [],
  }));
  const differing = scheduleDifferences(devices);
  const scheduleWarnings = new Map<ScheduleKey, string>(
    scheduleTypes.filter((type) => differing.has(type)).map((type) => [type, differentSchedules]),
  );
  if (differing.has('VIRTUAL_FENCE_MAP')) scheduleWarnings.set('VIRTUAL_FENCE_MAP', differentFences);

  // The first device can speak for all, because whatever differs is taken out. Without devices
  // both lists are empty.
  return {
    scheduleTypes,
    scheduleWarnings,
    schedules: filterSchedules(devices.at(0)?.schedules ?? []).filter(
      ({ scheduleType }) => scheduleTypes.includes(scheduleType) && !differing.has(scheduleType),
    ),
    fenceRules: differing.has('VIRTUAL_FENCE_MAP') ? [] : (devices.at(0)?.virtualFenceConstructionRules ?? []),
  };
}

/**
 * Order and duplicates come from the first list, and no lists at all give an empty result.
 */
function inEveryList<Value>([first = [], ...others]: readonly (readonly Value[])[]): Value[] {
  return first.filter((value) => others.every((list) => list.includes(value)));
}

/**
 * An undefined value counts as a value of its own, so "5" and undefined differ. No values, or a
 * single one, are the same.
 */
function areSame(values: readonly unknown[]): boolean {
  return new Set(values).size <= 1;
}
