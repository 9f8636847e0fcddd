import { ChangeDetectionStrategy, Component } from '@angular/core';
import { AlertComponent } from '#web/shared/components/alert/alert.component';

@Component({
  selector: 'rc-schedule-removal-warning',
  imports: [AlertComponent],
  host: { class: 'stack' },
  templateUrl: './schedule-removal-warning.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleRemovalWarningComponent {}
