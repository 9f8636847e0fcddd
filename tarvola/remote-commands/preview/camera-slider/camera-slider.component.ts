import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { isPreviewableRule } from '../../model/camera-rule';
import type { DraftCameraRule } from '../../model/rule-map';
import { DAY_MINUTES } from '../../model/schedule-limits';
import { CameraPreviewComponent } from '../camera-preview/camera-preview.component';
import type { StartDate } from '../period-texts';
import type { ActiveWindow } from '../period-window';
import { type LegendItem, ScheduleLegendComponent } from '../schedule-legend/schedule-legend.component';
import { ScheduleRangeSliderComponent } from '../schedule-range-slider/schedule-range-slider.component';

/** One cycle of a camera rule, with the slider that moves its window. */
@Component({
  selector: 'rc-camera-slider',
  imports: [CameraPreviewComponent, ScheduleLegendComponent, ScheduleRangeSliderComponent],
  host: { class: 'stack' },
  templateUrl: './camera-slider.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraSliderComponent {
  readonly rule = input.required<DraftCameraRule>();
  readonly window = input.required<ActiveWindow>();
  readonly startDate = input<StartDate>();
  readonly readonly = input(false);

  readonly moved = output<ActiveWindow>();

  /** The start is a time of day, so it lies in the cycle's first day. */
  protected readonly maxOffset = DAY_MINUTES;
  protected readonly legend: LegendItem[] = [
    { label: 'Fix', tone: 'transmission' },
    { label: 'Offset', tone: 'inactive' },
  ];
  protected readonly isPreviewable = computed(
    () => isPreviewableRule(this.rule()) && !!this.rule().cameraScheduleRuleMainTrigger && !!this.startDate(),
  );
}
