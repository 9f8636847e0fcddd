/*
 * Turns a camera rule and its active window into what a period bar needs: a length, a caption and
 * marks. All of it is computed from the inputs, so a changed rule or window updates the bar. Rules
 * with another main trigger than the timer get no marks, and may get a caption instead.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { isNonTimerTrigger } from '../../model/camera-rule';
import type { DraftCameraRule } from '../../model/rule-map';
import { PeriodBarComponent } from '../period-bar/period-bar.component';
import { periodLabel, type StartDate } from '../period-texts';
import { type ActiveWindow, stepPositions } from '../period-window';
import type { Mark } from '../tones';

/** One cycle of a camera rule as a bar. Only a timer's captures can be foretold and marked. */
@Component({
  selector: 'rc-camera-preview',
  imports: [PeriodBarComponent],
  templateUrl: './camera-preview.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraPreviewComponent {
  readonly rule = input.required<DraftCameraRule>();
  readonly window = input.required<ActiveWindow>();
  readonly startDate = input<StartDate>();

  /**
   * The rule holds seconds and the bar wants minutes: 7200 becomes 120. A missing cycle time gives
   * 0, for which no marks are placed.
   */
  protected readonly periodLength = computed(() => (this.rule().cycleTime ?? 0) / 60);
  protected readonly caption = computed(() => {
    const { cameraScheduleRuleType: mode, cameraScheduleRuleMainTrigger: trigger } = this.rule();
    return mode && isNonTimerTrigger(this.rule()) ? `${mode}s triggered by ${trigger}` : '';
  });
  protected readonly marks = computed((): Mark[] => {
    const rule = this.rule();
    if (rule.cameraScheduleRuleMainTrigger !== 'TIMER') return [];
    // The positions wrap at the cycle's length. A window at 390 for 30 minutes with a step of 10
    // in a cycle of 120 gives marks at 30, 40 and 50.
    return stepPositions(this.window(), rule.mainTriggerValue, this.periodLength()).map((minutes) => ({
      minutes,
      tone: 'transmission',
      tooltip: periodLabel(minutes, this.periodLength(), this.startDate()) + captureText(rule),
    }));
  });
}

/**
 * The text begins with a separator because it is appended to the time label. A size of 0 is still
 * shown, while an interval of 0 is left out like a missing one.
 */
function captureText({ cameraScheduleRuleType: mode, size, pictureInterval }: DraftCameraRule): string {
  if (size == null) return '';
  if (mode === 'VIDEO') return ` - Video ${size}s`;
  return pictureInterval ? ` - ${size} Photos in ${pictureInterval}s steps` : ` - ${size} Photos`;
}
