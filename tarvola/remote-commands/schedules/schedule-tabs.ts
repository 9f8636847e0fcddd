import type { CategoryTitle } from '#web/parameters/view/parameter-view-types';

interface WithSchedules {
  schedules?: readonly unknown[];
  virtualFenceConstructionRules?: readonly unknown[];
}

/** The tabs that follow the parameter categories where a collar or a command is shown to be read only. */
export function scheduleTabs({ schedules, virtualFenceConstructionRules }: WithSchedules): CategoryTitle[] {
  const tabs: CategoryTitle[] = [];
  if (schedules?.length) tabs.push({ label: 'Schedules', value: 'GPS' });
  if (virtualFenceConstructionRules?.length) tabs.push({ label: 'Virtual Fence Map', value: 'VIRTUAL_FENCE_MAP' });
  return tabs;
}
