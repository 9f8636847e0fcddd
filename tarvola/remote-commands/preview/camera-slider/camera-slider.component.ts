import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { isPreviewableRule } from '../../model/camera-rule';
import type { DraftCameraRule } from '../../model/rule-map';
import { isPositiveNumber } from '../../model/schedule-frame';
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

  protected readonly periodLength = computed(() => (this.rule().cycleTime ?? 0) / 60);
  /** The minute of the day at which the shown cycle begins: a short one has passed several times before the start. */
  private readonly cycleStart = computed(() => {
    const { offset } = this.window();
    return isPositiveNumber(this.periodLength()) ? offset - (offset % this.periodLength()) : 0;
  });
  protected readonly windowInCycle = computed(() => ({
    ...this.window(),
    offset: this.window().offset - this.cycleStart(),
  }));
  /** The start is a time of day, so it lies before midnight. */
  protected readonly maxOffset = computed(() => DAY_MINUTES - this.cycleStart());
  protected readonly legend: LegendItem[] = [
    { label: 'Fix', tone: 'transmission' },
    { label: 'Offset', tone: 'inactive' },
  ];
  protected readonly isPreviewable = computed(
    () => isPreviewableRule(this.rule()) && !!this.rule().cameraScheduleRuleMainTrigger && !!this.startDate(),
  );

  protected move({ offset, duration }: ActiveWindow): void {
    this.moved.emit({ offset: this.cycleStart() + offset, duration });
  }
}
