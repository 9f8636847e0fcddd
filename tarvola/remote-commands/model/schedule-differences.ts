/*
 * Finds where the selected devices disagree about their schedules and gives each disagreement a
 * sentence under its type. Every device's list is first cut down to one schedule for each type,
 * and the first device then serves as the yardstick for the others. The fence construction rules
 * lie outside those lists, so they are compared separately and reported under their own key.
 */
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { ScheduleHelper, sortedJson } from '#web/shared/schedules/schedule-helper';
import { filterSchedules } from './filter-schedules';
import type { ScheduleKey } from './schedule-types';

interface DeviceSchedules {
  schedules: readonly ScheduleDto[];
  virtualFenceConstructionRules: readonly VirtualFenceConstructionRuleDto[];
}

const labels: Record<ScheduleKey, string> = {
  GPS: 'GPS',
  VHF: 'VHF',
  COMMUNICATION: 'Communication',
  PROXIMITY: 'Proximity',
  VIRTUAL_FENCE: 'Virtual Fence',
  VIRTUAL_FENCE_MAP: 'Virtual Fence Map',
  CAMERA: 'Camera',
  HIGH_ACTIVITY_GPS: 'High Activity GPS',
  DUVRIN_GPS: 'Duvrin GPS',
  EXTERNAL_SENSOR_RECEIVER: 'External Sensor Receiver',
};

/** A sentence for each type whose schedule in force is not the same on all devices. */
export function scheduleDifferences(devices: readonly DeviceSchedules[]): Map<ScheduleKey, string> {
  const inForce = devices.map(({ schedules }) => filterSchedules(schedules));
  // Types are gathered from all devices, so one that only a single device has is compared too.
  const types = new Set(inForce.flat().map(({ scheduleType }) => scheduleType));
  const differing: ScheduleKey[] = [...types].filter((type) => {
    // A device that lacks the type takes part as undefined. With a single device `others` is
    // empty, and no type differs.
    const [first, ...others] = inForce.map((schedules) => schedules.find(({ scheduleType }) => scheduleType === type));
    return others.some((other) => !ScheduleHelper.areSchedulesEqual(first, other));
  });

  // Rules are compared as text because a Set would tell apart two arrays with equal content.
  const fences = new Set(devices.map(({ virtualFenceConstructionRules }) => sortedJson(virtualFenceConstructionRules)));
  if (fences.size > 1) differing.push('VIRTUAL_FENCE_MAP');
  return new Map(differing.map((key) => [key, `Selected devices have different ${labels[key] ?? key} schedules.`]));
}
