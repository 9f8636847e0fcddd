import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import { joinMinutes, splitMinutes } from '../../../model/duration-text';
import type { DraftRule } from '../../../model/rule-map';
import { DAY_MINUTES, WEEK_MINUTES } from '../../../model/schedule-limits';
import { DurationForm } from '../../duration-form';
import { RuleSetting } from '../rule-setting';
import { customRepeatText, repeatSummary } from '../rule-texts';

const repeatTypes = [
  { value: 'daily', label: 'Daily', periodLength: DAY_MINUTES },
  { value: 'weekly', label: 'Weekly', periodLength: WEEK_MINUTES },
  { value: 'advanced', label: 'Custom' },
];

/** A rule's period. Every change drops the sequences, which were laid out for the old one. */
@Component({
  selector: 'rc-rule-repeat',
  imports: [HeaderFieldComponent, HeaderItemComponent],
  templateUrl: './rule-repeat.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleRepeatComponent extends RuleSetting {
  protected readonly options = repeatTypes;
  protected readonly repeatType = new FormControl('daily');
  protected readonly custom = new DurationForm();

  private readonly chosenType = toSignal(this.repeatType.valueChanges);
  protected readonly isCustom = computed(() => this.chosenType() === 'advanced');
  protected readonly text = computed(() =>
    (this.isCustom() ? customRepeatText : repeatSummary)(this.rule().periodLength),
  );

  protected show({ periodLength = 0 }: DraftRule): void {
    this.repeatType.setValue(repeatTypes.find((type) => type.periodLength === periodLength)?.value ?? 'advanced');
    this.custom.setValue(splitMinutes(periodLength));
  }

  protected onRepeatTypeChanged(): void {
    const chosen = repeatTypes.find(({ value }) => value === this.repeatType.value);
    this.custom.setValue(splitMinutes(chosen?.periodLength ?? this.rule().periodLength ?? 0));
    this.applyPeriod();
  }

  protected applyPeriod(): void {
    this.edited.emit({ periodLength: joinMinutes(this.custom.wholeNumbers()), sequences: [] });
  }
}
