import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { exportScheduleJsonFile } from '../../../model/schedule-json';
import type { AnyScheduleService } from '../any-schedule-service';
import { ScheduleHelpComponent } from '../schedule-help/schedule-help.component';

/** An editor's title with its help or export button and "Discard changes". Further buttons are projected. */
@Component({
  selector: 'rc-schedule-header',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule, ScheduleHelpComponent],
  host: { class: 'row wrap' },
  templateUrl: './schedule-header.component.html',
  styleUrl: './schedule-header.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleHeaderComponent {
  readonly service = input.required<AnyScheduleService>();
  readonly heading = input.required<string>();
  readonly readonly = input(false);
  readonly disabled = input(false);
  readonly showDiscard = input(true);

  protected readonly helpLabel = computed(() =>
    this.service().scheduleType === 'CAMERA' ? 'Camera schedule help' : 'Schedule help',
  );

  protected exportJson(): void {
    exportScheduleJsonFile(this.service().toSchedule());
  }

  protected discard(): void {
    this.service().onRemoveSchedule();
    this.service().setToDefaultSchedule();
  }
}
