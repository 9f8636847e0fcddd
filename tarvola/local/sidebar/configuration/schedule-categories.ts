import type { DeviceConnection } from '#common/records/devices/connection';
import type { CategoryTitle } from '#web/parameters/view/parameter-view-types';
import { ScheduleHelper } from '#web/shared/schedules/schedule-helper';

const scheduleTypes = ['GPS', 'PROXIMITY', 'COMMUNICATION', 'VHF', 'CAMERA', 'VIRTUAL_FENCE', 'DUVRIN_GPS'] as const;

/** One page for each type of schedule that a collar takes or holds. */
export function scheduleCategories(connection: DeviceConnection): CategoryTitle[] {
  const { deviceItem, deviceType, device, writeableSchedules } = connection;
  if (deviceItem !== 'collar') return [];
  return scheduleTypes
    .filter(
      (type) => writeableSchedules?.includes(type) || device?.schedules?.some((held) => held.scheduleType === type),
    )
    .flatMap((value): CategoryTitle[] => {
      const title = { label: `${ScheduleHelper.toLowerCase(value)} Schedule`, value };
      const hasMap = value === 'VIRTUAL_FENCE' && deviceType?.name?.includes('Orbeth Alder');
      return hasMap ? [title, { label: 'Virtual Fence Map', value: 'VIRTUAL_FENCE_MAP' }] : [title];
    });
}
