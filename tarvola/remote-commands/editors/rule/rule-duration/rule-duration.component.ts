/*
 * Lets the user make a rule permanent or give it a first and last day. The base class fills the
 * form from the stored rule while the pop-up is closed, and leaves it to the user while it is
 * open. Form changes feed a signal, from which the day texts, the summary and the check of their
 * order are derived. Chosen dates go out through edited, but the choice of "Permanent" has its own
 * output, because the permanent dates are not known here.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import type { DateTime } from 'luxon';
import { toDateTime } from '#web/shared/dates/date-time';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DraftRule } from '../../../model/rule-map';
import { ruleDay } from '../../../model/schedule-frame';
import { EARLIEST_RULE_DATE, LATEST_RULE_DATE } from '../../../model/schedule-limits';
import { PopUpEditor } from '../../pop-up-editor';
import { datesText } from '../rule-texts';

/** The days on which a rule applies. Its pickers hold local dates, of which only the calendar day is used. */
@Component({
  selector: 'rc-rule-duration',
  imports: [HeaderFieldComponent, HeaderItemComponent],
  templateUrl: './rule-duration.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleDurationComponent extends PopUpEditor {
  readonly isPermanent = input.required<boolean>();

  readonly permanentChosen = output();

  protected readonly options = [
    { value: 'permanent', label: 'Permanent' },
    { value: 'temporary', label: 'Temporary' },
  ];
  protected readonly earliest = EARLIEST_RULE_DATE;
  protected readonly latest = LATEST_RULE_DATE;
  protected readonly form = new FormGroup({
    timeType: new FormControl<'permanent' | 'temporary'>('permanent'),
    start: new FormControl<DateTime | null>(null),
    end: new FormControl<DateTime | null>(null),
  });

  /**
   * The form's changes arrive here synchronously, so a handler that patches the form can read the
   * derived dates directly afterwards.
   */
  private readonly value = toSignal(this.form.valueChanges, { initialValue: this.form.value });
  private readonly dates = computed(() => ({
    startTime: dayText(this.value().start),
    endTime: dayText(this.value().end),
  }));
  protected readonly isTemporary = computed(() => this.value().timeType === 'temporary');
  protected readonly text = computed(() => (this.isTemporary() ? datesText(this.dates()) : 'Permanent'));
  /**
   * This only reports the reversed order; the handlers emit the dates without consulting it.
   */
  protected readonly isEndBeforeStart = computed(() => ruleDay(this.dates().endTime) < ruleDay(this.dates().startTime));

  /**
   * Also reads isPermanent, and since the base class calls it inside an effect, a change of that
   * input refills a closed pop-up too.
   */
  protected show(rule: DraftRule): void {
    this.form.setValue({
      timeType: this.isPermanent() ? 'permanent' : 'temporary',
      start: pickerDate(rule.startTime),
      end: pickerDate(rule.endTime),
    });
  }

  /** After "Temporary" the stored dates stay until one is chosen. */
  protected onTimeTypeChanged(): void {
    // Both pickers are emptied and nothing is emitted yet. Closing the pop-up at this point brings
    // the stored dates back.
    if (this.isTemporary()) {
      this.form.patchValue({ start: null, end: null });
    } else {
      this.permanentChosen.emit();
    }
  }

  /**
   * An empty end follows the start: choosing 2024-05-10 first gives a rule for that one day. An
   * end that is already set is kept, even if it now lies before the start.
   */
  protected onStartChosen(): void {
    const { start, end } = this.form.value;
    if (!end) this.form.patchValue({ end: start });
    this.onEndChosen();
  }

  protected onEndChosen(): void {
    this.edited.emit(this.dates());
  }
}

/** A typed date is held to the pickers' bounds. */
function dayText(date: DateTime | null | undefined): string | undefined {
  // An empty picker gives undefined, and so does an invalid date, for which Luxon returns null.
  const day = date?.toISODate();
  // ISO days with four-digit years sort by time, so the middle of the three is the clamped day. A
  // day before the earliest bound sorts first, which leaves that bound in the middle.
  return day ? [EARLIEST_RULE_DATE, day, LATEST_RULE_DATE].sort()[1] : undefined;
}

/**
 * Cutting "2024-05-10T00:00:00Z" to its first ten characters keeps the day from shifting through a
 * time zone conversion.
 */
function pickerDate(text: string | undefined): DateTime | null {
  return text ? toDateTime(text.slice(0, 10)) : null;
}
