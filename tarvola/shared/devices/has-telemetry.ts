import type { CollarDto } from '#common/records/items/device';

/** Whether anything is known of how the collar is configured. */
export function hasTelemetry(collar: CollarDto | undefined): boolean {
  const { schedules, virtualFenceConstructionRules, parameterDataList } = collar ?? {};
  return [schedules, virtualFenceConstructionRules, parameterDataList].some((list) => list?.length);
}
