/*
 * Passes the schedules and fences of a row to the parent, bundled with the device id, when the
 * user asks to view them. The cell opens nothing itself; the parent decides what to do with the
 * event.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';

export interface DeviceSchedules {
  schedules: ScheduleDto[];
  idDevice: number | undefined;
  virtualFenceConstructionRules: VirtualFenceConstructionRuleDto[] | undefined;
}

@Component({
  selector: 'table-datatable-schedules',
  templateUrl: './datatable-schedules.component.html',
  styleUrl: '../../shared/cell.scss',
  host: { '[class.compact]': 'isCompactMode()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableSchedulesComponent {
  readonly schedules = input<ScheduleDto[]>();
  readonly idDevice = input<number>();
  readonly virtualFenceConstructionRules = input<VirtualFenceConstructionRuleDto[]>();
  readonly isCompactMode = input(false);

  readonly openCommandModal = output<DeviceSchedules>();

  protected view(): void {
    // Missing schedules become an empty list, but missing fences stay undefined, which keeps them
    // distinct from a fence list that is present and empty.
    this.openCommandModal.emit({
      schedules: this.schedules() ?? [],
      idDevice: this.idDevice(),
      virtualFenceConstructionRules: this.virtualFenceConstructionRules(),
    });
  }
}
