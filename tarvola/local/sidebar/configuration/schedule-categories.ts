import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { CategoryTitle } from '#web/parameters/view/parameter-view-types';
import { ScheduleHelper } from '#web/shared/schedules/schedule-helper';

const scheduleTypes = ['GPS', 'PROXIMITY', 'COMMUNICATION', 'VHF', 'CAMERA', 'VIRTUAL_FENCE', 'DUVRIN_GPS'] as const;

/** One page for each type of schedule that a collar takes or holds. */
export function scheduleCategories(connection: DeviceConnection): CategoryTitle[] {
  const { deviceItem, device, writeableSchedules = [] } = connection;
  if (deviceItem !== 'collar') return [];
  const heldTypes = (device?.schedules ?? []).map(({ scheduleType }) => scheduleType);
  return categoriesOfTypes([...writeableSchedules, ...heldTypes], [connection]);
}

/** The pages of these types in their fixed order, with the fence map when one of the devices has it. */
export function categoriesOfTypes(
  types: readonly ScheduleType[],
  connections: readonly DeviceConnection[],
): CategoryTitle[] {
  const hasMap = connections.some(({ deviceType }) => deviceType?.name?.includes('Orbeth Alder'));
  return scheduleTypes
    .filter((type) => types.includes(type))
    .flatMap((value): CategoryTitle[] => {
      const title = { label: `${ScheduleHelper.toLowerCase(value)} Schedule`, value };
      return value === 'VIRTUAL_FENCE' && hasMap
        ? [title, { label: 'Virtual Fence Map', value: 'VIRTUAL_FENCE_MAP' }]
        : [title];
    });
}
