/*
 * Lets the user pick a daily, weekly or custom cycle for a camera rule. It keeps no rule of its
 * own: rule and isCustom come in as inputs, an effect sets the select from them, and each choice
 * or typed cycle goes out through edited together with the new custom state. The parent has to
 * store both and pass them back for the display to follow.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input, output } from '@angular/core';
import { FormControl } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import { DAY_SECONDS, WEEK_SECONDS } from '../../../model/camera-rule';
import type { DraftCameraRule } from '../../../model/rule-map';
import { type Unit, UnitFieldsComponent } from '../../unit-fields/unit-fields.component';
import { getRepeatString } from '../camera-texts';
import { type RuleTimes, withCycle, withWholeCycle } from '../camera-window';

/**
 * Custom has no cycleTime on purpose: onRepeatIntervalChanged recognises it by that absence.
 */
const REPEAT_INTERVAL_OPTIONS = [
  { value: 'daily', label: 'Daily', cycleTime: DAY_SECONDS },
  { value: 'weekly', label: 'Weekly', cycleTime: WEEK_SECONDS },
  { value: 'advanced', label: 'Custom' },
];

/** A camera rule's cycle. */
@Component({
  selector: 'rc-camera-repeat',
  imports: [HeaderFieldComponent, HeaderItemComponent, UnitFieldsComponent],
  templateUrl: './camera-repeat.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraRepeatComponent {
  readonly rule = input.required<RuleTimes>();
  /**
   * Has to be told from outside, because a cycle of 86,400 seconds can be Daily or a custom cycle
   * of one day.
   */
  readonly isCustom = input.required<boolean>();
  readonly readonly = input(false);

  readonly edited = output<{ changes: DraftCameraRule; isCustom: boolean }>();

  protected readonly options = REPEAT_INTERVAL_OPTIONS;
  protected readonly units: Unit[] = [
    { label: 'Day', size: DAY_SECONDS },
    { label: 'Hour', size: 3600, max: 23 },
    { label: 'Minute', size: 60, max: 59 },
  ];
  protected readonly repeatType = new FormControl('daily');
  protected readonly text = computed(() => getRepeatString(this.rule(), this.isCustom()));

  constructor() {
    // Keeps the select in step with rules that change elsewhere, such as by loading. Any cycle
    // that is neither custom nor weekly is shown as Daily.
    effect(() => {
      const usual = this.rule().cycleTime === WEEK_SECONDS ? 'weekly' : 'daily';
      this.repeatType.setValue(this.isCustom() ? 'advanced' : usual);
    });
  }

  protected onRepeatIntervalChanged(): void {
    // Weekly finds 604,800 and reports isCustom as false; Custom finds undefined and reports true.
    const cycleTime = this.options.find(({ value }) => value === this.repeatType.value)?.cycleTime;
    this.edited.emit({ changes: withWholeCycle(this.rule(), cycleTime), isCustom: cycleTime === undefined });
  }

  /**
   * Stays custom whatever the length, so 7 days typed here do not flip the select to Weekly under
   * the user's hands.
   */
  protected updateCycle(seconds: number): void {
    this.edited.emit({ changes: withCycle(this.rule(), seconds), isCustom: true });
  }
}
