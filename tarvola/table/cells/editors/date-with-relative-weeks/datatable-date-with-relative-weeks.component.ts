/*
 * Keeps one UTC day in two forms, as a date and as an offset in weeks and days from a base day. A
 * picked date goes through hold(), which derives the offset; an edited offset goes through
 * moveToOffset(), which derives the date. Both write heldDate, and changes made by the user are
 * then emitted.
 */
import { ChangeDetectionStrategy, Component, computed, input, type OnInit, output, signal } from '@angular/core';
import { MatDatepickerModule } from '@angular/material/datepicker';
import type { DateTime } from 'luxon';
import { asUtcDate, type DateInput, toDateTime } from '#web/shared/dates/date-time';
import { CalendarHeaderDirective } from '#web/shared/inputs/calendar-header/calendar-header.directive';

/**
 * Pinning to UTC keeps every day 24 hours long, so differences come out as whole days. Absent and
 * invalid dates both give undefined.
 */
function utcDay(instant: DateInput | null | undefined): DateTime | undefined {
  const day = instant == null ? undefined : toDateTime(instant, 'utc').startOf('day');
  return day?.isValid ? day : undefined;
}

/** A day that can also be given as weeks and days after a base day. It takes `date` only once, when it is created. */
@Component({
  selector: 'table-datatable-date-with-relative-weeks',
  imports: [CalendarHeaderDirective, MatDatepickerModule],
  templateUrl: './datatable-date-with-relative-weeks.component.html',
  styleUrls: ['../../shared/cell.scss', './datatable-date-with-relative-weeks.component.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableDateWithRelativeWeeksComponent implements OnInit {
  readonly date = input<DateInput | null>();
  readonly baseDate = input<DateInput | null>();
  /** Names the field for assistive technology; it is not displayed. */
  readonly label = input<string>();
  readonly hideRelativeWeeksAndDays = input<boolean>();
  readonly hideRelativeDays = input<boolean>();
  readonly disabled = input<boolean>();

  readonly dateOutput = output<DateTime | undefined>();

  private readonly heldDate = signal<DateTime | undefined>(undefined);
  /**
   * The whole weeks used for calculating; relativeWeeksDisplay can be one higher, because hold()
   * rounds it.
   */
  private weeks = 0;

  protected readonly baseDay = computed(() => utcDay(this.baseDate()));
  /**
   * Moves the day to the default zone but keeps its calendar date; a plain conversion would show
   * the day before in zones west of UTC.
   */
  protected readonly pickerDate = computed(() => this.heldDate()?.setZone('default', { keepLocalTime: true }) ?? null);
  protected readonly relativeWeeksDisplay = signal(0);
  protected readonly relativeDays = signal(0);

  ngOnInit(): void {
    // Inputs are not yet set in the constructor, so the first date is taken here, without emitting
    // it.
    this.hold(utcDay(this.date()));
  }

  protected onPicked(day: DateTime | null): void {
    this.hold(day ? asUtcDate(day).startOf('day') : undefined);
    this.dateOutput.emit(this.heldDate());
  }

  protected onWeeksLeft(field: HTMLInputElement): void {
    const weeks = this.readNumber(field, this.relativeWeeksDisplay());
    if (weeks === undefined) return;
    this.relativeWeeksDisplay.set(weeks);
    if (weeks === this.weeks) return;
    this.weeks = weeks;
    // With hideRelativeDays set, leftover days are dropped and the new date lies whole weeks from
    // the base.
    if (this.hideRelativeDays()) this.relativeDays.set(0);
    this.moveToOffset();
  }

  protected onDaysLeft(field: HTMLInputElement): void {
    const days = this.readNumber(field, this.relativeDays());
    if (days === undefined || days === this.relativeDays()) return;
    this.relativeDays.set(days);
    this.moveToOffset();
  }

  /** Text that is no whole number is replaced by what the field showed before. */
  private readNumber(field: HTMLInputElement, shown: number): number | undefined {
    // An emptied field counts as 0, because Number('') is 0; "2.5" is rejected.
    const value = Number(field.value);
    if (Number.isInteger(value)) return value;
    field.value = String(shown);
    return undefined;
  }

  /**
   * An offset of 18 days gives 2 weeks and 4 days, displayed as 3 weeks; 17 days gives 2 and 3,
   * displayed as 2. Without a day or a base, all three are 0.
   */
  private hold(day: DateTime | undefined): void {
    const base = this.baseDay();
    const offset = day && base ? day.diff(base, 'days').days : 0;
    this.heldDate.set(day);
    this.weeks = Math.trunc(offset / 7);
    this.relativeDays.set(offset % 7);
    this.relativeWeeksDisplay.set(this.weeks + (offset % 7 > 3 ? 1 : 0));
  }

  private moveToOffset(): void {
    this.heldDate.set(this.baseDay()?.plus({ weeks: this.weeks, days: this.relativeDays() }));
    this.dateOutput.emit(this.heldDate());
  }
}
