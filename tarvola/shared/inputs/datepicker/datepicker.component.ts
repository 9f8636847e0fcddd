/*
 * An ISO instant comes in through `value`, is turned into a calendar day for the picker, and goes
 * back out as the first or last instant of the day the user chose. Both directions use the same
 * `zone`, so the day shown and the day stored agree. The limits `min` and `max` take the same way
 * in as the value.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { MatDatepickerModule } from '@angular/material/datepicker';
import { MatInputModule } from '@angular/material/input';
import type { DateTime } from 'luxon';
import { DateFormatService } from '../../dates/date-format.service';
import { DateHelper } from '../../dates/date-helper';
import { TimeService } from '../../dates/time.service';
import { CalendarHeaderDirective } from '../calendar-header/calendar-header.directive';
import { OpenOnFocusDirective } from './open-on-focus.directive';

/** Edits one day and gives the instant of its start or end as ISO text. */
@Component({
  selector: 'quillmark-datepicker',
  imports: [CalendarHeaderDirective, MatDatepickerModule, MatInputModule, OpenOnFocusDirective],
  templateUrl: './datepicker.component.html',
  styleUrl: './datepicker.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatepickerComponent {
  readonly value = model<string | null>();
  /**
   * Chooses which end of the day is given: in UTC, 5 March 2024 becomes 00:00:00.000Z with
   * `startOfDay` and 23:59:59.999Z with `endOfDay`.
   */
  readonly type = input<'startOfDay' | 'endOfDay'>('startOfDay');
  /** Days are those of the user's time zone instead of UTC. */
  readonly useLMT = input(false, { transform: booleanAttribute });
  readonly label = input<string>();
  readonly showFormatHint = input(true, { transform: booleanAttribute });
  readonly min = input<string | null>();
  readonly max = input<string | null>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly openOnFocus = input(false, { transform: booleanAttribute });

  readonly dateChange = output<string | undefined>();

  private readonly timeService = inject(TimeService);
  /**
   * The zone decides which day an instant falls on: 23:30 UTC on 10 March is still the 10th in UTC
   * but already the 11th in Berlin.
   */
  private readonly zone = computed(() => (this.useLMT() ? this.timeService.localTimeZone() : 'UTC'));

  protected readonly dateFormat = inject(DateFormatService).DATE_FORMAT;
  protected readonly pickerValue = computed(() => DateHelper.isoToTimezoneDatePickerDate(this.value(), this.zone()));
  protected readonly minDate = computed(() => DateHelper.isoToTimezoneDatePickerDate(this.min(), this.zone()));
  protected readonly maxDate = computed(() => DateHelper.isoToTimezoneDatePickerDate(this.max(), this.zone()));

  protected onDateChange(day: DateTime | null, field: HTMLInputElement): void {
    // A text that is no date must not look like a value.
    if (!day) field.value = '';
    // The offset is that of the chosen day, so the end of 31 March 2024 in Berlin, when summer
    // time has begun, is 21:59:59.999Z.
    const value =
      this.type() === 'startOfDay'
        ? DateHelper.timezoneDatePickerDateToIsoDayStart(day, this.zone())
        : DateHelper.timezoneDatePickerDateToIsoDayEnd(day, this.zone());
    // The model is set first, so a `dateChange` handler that reads `value` finds the new one.
    // Without a day both carry undefined.
    this.value.set(value);
    this.dateChange.emit(value);
  }
}
