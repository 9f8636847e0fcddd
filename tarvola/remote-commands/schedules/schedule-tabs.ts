import type { CategoryTitle } from '#web/parameters/view/parameter-view-types';

/** The tabs that follow the parameter categories where a collar or a command is shown to be read only. */
export function scheduleTabs(schedules: readonly unknown[] | undefined, hasFences: boolean): CategoryTitle[] {
  const tabs: CategoryTitle[] = [];
  if (schedules?.length) tabs.push({ label: 'Schedules', value: 'GPS' });
  if (hasFences) tabs.push({ label: 'Virtual Fence Map', value: 'VIRTUAL_FENCE_MAP' });
  return tabs;
}
