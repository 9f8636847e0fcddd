/*
 * Feeds the parameter and schedule views with what the connection reports. Effects copy parameters
 * and schedules into stores provided by this component, so loading them leaves the shared editing
 * stores alone. For terminals, generated lists of their stored devices are added in three places
 * that must agree on the ids: the definitions, the access list and the data.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import { provideOwnMap } from '#web/map/shared/provide-own-map';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import type { CategoryTitle } from '#web/parameters/view/parameter-view-types';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { provideOwnSchedules } from '#web/remote-commands/schedules/schedule-services';
import { ScheduleViewComponent } from '#web/remote-commands/schedules/schedule-view/schedule-view.component';
import { ScheduleHelper, sortedJson } from '#web/shared/schedules/schedule-helper';
import { DeviceTab } from '../device-tab';
import { buildTerminalSyntheticParameterData, terminalParameters } from './terminal-parameters';

/** What the device reported. Its stores are its own, without the edits of the Configuration tab. */
@Component({
  selector: 'desktop-device-telemetry',
  imports: [ParameterViewComponent, ScheduleViewComponent],
  providers: [ParameterDataService, provideOwnSchedules(), provideOwnMap()],
  templateUrl: './device-telemetry.component.html',
  styleUrl: '../device-tab.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceTelemetryComponent extends DeviceTab {
  protected readonly userAccess: UserAccess[] = ['WRITE_LOCAL', 'WRITE_REMOTE', 'READ_REMOTE', 'READ_LOCAL'];
  protected readonly scheduleTypes = ScheduleHelper.telemetry();

  /** By content, because the devices are listed afresh with each event of a link. */
  protected readonly device = computed(() => this.deviceConnection().device, {
    // Equal content keeps the earlier object, so whatever depends on `device` alone is not
    // computed again for a relisted connection.
    equal: (before, now) => sortedJson(before) === sortedJson(now),
  });
  private readonly terminalLists = computed(() => terminalParameters(this.deviceConnection(), this.catalogue()));
  /**
   * For a device that is no terminal, nothing is appended and this is just the catalogue.
   */
  protected readonly parameters = computed(() => [...this.catalogue(), ...this.terminalLists()]);
  /**
   * The generated lists get entries of their own here, with an access that `userAccess` includes.
   */
  protected readonly accessList = computed((): ParameterConfigDto[] => [
    ...this.availableParameters(),
    ...this.terminalLists().map(({ id }): ParameterConfigDto => ({ parameterId: id, userAccess: 'READ_LOCAL' })),
  ]);

  protected readonly categoryTitles = computed(() => {
    if (!this.isCollar()) return [];
    const titles: CategoryTitle[] = [{ label: 'Schedules', value: 'GPS' }];
    // Neither a missing nor an empty rule list gives a title for the fence map.
    if (this.device()?.virtualFenceConstructionRules?.length) {
      titles.push({ label: 'Virtual Fence Map', value: 'VIRTUAL_FENCE_MAP' });
    }
    return titles;
  });

  constructor() {
    super();
    // Resolves to the instance from this component's `providers`, not to the one the Configuration
    // tab edits.
    const parameterStore = inject(ParameterDataService);
    effect(() => {
      const reported = this.device()?.parameterDataList ?? [];
      // The terminal's lists come from the connection itself, not from `device`, so this effect
      // follows each new connection object.
      parameterStore.init([...reported, ...buildTerminalSyntheticParameterData(this.deviceConnection())]);
    });
    effect(() => this.schedules.initializeSchedules(this.device()?.schedules, { isConnected: true }));
  }
}
