/*
 * Chooses how often a rule repeats: daily, weekly or after a custom length in minutes. The stored
 * period selects the type while the pop-up is closed, and choices made while it is open go
 * straight out as edits. Each edit carries an empty list of sequences along with the period.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DraftRule } from '../../../model/rule-map';
import { DAY_MINUTES, WEEK_MINUTES } from '../../../model/schedule-limits';
import { PopUpEditor } from '../../pop-up-editor';
import { type Unit, UnitFieldsComponent } from '../../unit-fields/unit-fields.component';
import { customRepeatText, repeatSummary } from '../rule-texts';

/**
 * "Custom" has no period of its own, which is how the handlers below tell it from the fixed types.
 */
const repeatTypes = [
  { value: 'daily', label: 'Daily', periodLength: DAY_MINUTES },
  { value: 'weekly', label: 'Weekly', periodLength: WEEK_MINUTES },
  { value: 'advanced', label: 'Custom' },
];

/** A rule's period. Every change drops the sequences, which were laid out for the old one. */
@Component({
  selector: 'rc-rule-repeat',
  imports: [HeaderFieldComponent, HeaderItemComponent, UnitFieldsComponent],
  templateUrl: './rule-repeat.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleRepeatComponent extends PopUpEditor {
  protected readonly options = repeatTypes;
  protected readonly units: Unit[] = [
    { label: 'Day', size: DAY_MINUTES },
    { label: 'Hour', size: 60, max: 23 },
    { label: 'Minute', max: 59 },
  ];
  protected readonly repeatType = new FormControl('daily');

  private readonly chosenType = toSignal(this.repeatType.valueChanges);
  /**
   * False until the control first emits, which happens when the base class first calls show.
   */
  protected readonly isCustom = computed(() => this.chosenType() === 'advanced');
  /**
   * A custom period of 1440 minutes is written as an interval, where the summary would say
   * "Daily".
   */
  protected readonly text = computed(() =>
    (this.isCustom() ? customRepeatText : repeatSummary)(this.stored().periodLength),
  );

  protected show({ periodLength }: DraftRule): void {
    // A length that matches neither a day nor a week, such as 2000 minutes, selects "Custom", and
    // so does a missing one.
    this.repeatType.setValue(repeatTypes.find((type) => type.periodLength === periodLength)?.value ?? 'advanced');
  }

  /**
   * "Custom" starts from the stored length, so moving there from "Weekly" keeps 10080 minutes
   * until another length is typed.
   */
  protected onRepeatTypeChanged(): void {
    const chosen = repeatTypes.find(({ value }) => value === this.repeatType.value);
    this.applyPeriod(chosen?.periodLength ?? this.stored().periodLength);
  }

  protected onLengthTyped(periodLength: number): void {
    // Without this test, entering the same length again would empty the rule's sequences for
    // nothing.
    if (periodLength !== this.stored().periodLength) this.applyPeriod(periodLength);
  }

  private applyPeriod(periodLength: number | undefined): void {
    this.edited.emit({ periodLength, sequences: [] });
  }
}
