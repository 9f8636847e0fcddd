import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import type { CategoryTitle } from '#web/parameters/view/parameter-view-types';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { ScheduleViewComponent } from '#web/remote-commands/schedules/schedule-view/schedule-view.component';
import { ScheduleHelper } from '#web/shared/schedules/schedule-helper';
import { DeviceTab } from '../device-tab';
import { terminalParameters } from './terminal-parameters';

/** What the device reported, without the edits of the Configuration tab. */
@Component({
  selector: 'desktop-device-telemetry',
  imports: [ParameterViewComponent, ScheduleViewComponent],
  templateUrl: './device-telemetry.component.html',
  styleUrl: '../device-tab.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceTelemetryComponent extends DeviceTab {
  protected readonly userAccess: UserAccess[] = ['WRITE_LOCAL', 'WRITE_REMOTE', 'READ_REMOTE', 'READ_LOCAL'];
  protected readonly scheduleTypes = ScheduleHelper.telemetry();

  private readonly terminalLists = computed(() => terminalParameters(this.deviceConnection(), this.catalogue()));
  protected readonly parameters = computed(() => [...this.catalogue(), ...this.terminalLists()]);
  protected readonly accessList = computed((): ParameterConfigDto[] => [
    ...this.availableParameters(),
    ...this.terminalLists().map(({ id }): ParameterConfigDto => ({ parameterId: id, userAccess: 'READ_LOCAL' })),
  ]);

  protected readonly categoryTitles = computed(() => {
    if (!this.isCollar()) return [];
    const titles: CategoryTitle[] = [{ label: 'Schedules', value: 'GPS' }];
    if (this.schedules.VIRTUAL_FENCE_MAP.allPolygons().length > 0) {
      titles.push({ label: 'Virtual Fence Map', value: 'VIRTUAL_FENCE_MAP' });
    }
    return titles;
  });
}
