/*
 * Edits one time axis of the filter form in two layers: picker fields that hold plain calendar
 * days, and value fields that hold what is derived from them. A picked day, a change to a span
 * mode and a new time zone in local mode all lead to `writeBound`, which puts UTC bounds into the
 * time-span fields whichever span mode is active. Local mode also stores the days themselves, from
 * which `storedDay` can fill the pickers again.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, untracked } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { MatRadioModule } from '@angular/material/radio';
import { MatSelectModule } from '@angular/material/select';
import { TimeService } from '#web/shared/dates/time.service';
import { DatepickerComponent } from '#web/shared/inputs/datepicker/datepicker.component';
import { initialRecentUnit, recentUnits } from '../../../filters/filter-values';
import { FilterBaseComponent } from '../../base/filter-base.component';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';
import { type CalendarDay, calendarDayOf, dayBound, type SpanSide } from './calendar-days';

type SpanMode = 'time-span' | 'time-span-lmt';

const sides: SpanSide[] = ['from', 'to'];
const spanModes: SpanMode[] = ['time-span', 'time-span-lmt'];
const maxCountLength = 6;

/** One time axis: days in UTC, days in the user's zone, or a recent window. Picked days always become UTC bounds. */
@Component({
  selector: 'quillmark-utc-filter',
  imports: [
    DatepickerComponent,
    MatInputModule,
    MatRadioModule,
    MatSelectModule,
    PageFilterFrameComponent,
    ReactiveFormsModule,
  ],
  templateUrl: './utc-filter.component.html',
  styleUrl: './utc-filter.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UtcFilterComponent extends FilterBaseComponent {
  private readonly timeService = inject(TimeService);

  protected readonly units = recentUnits;
  protected readonly mode = computed(() => this.read<SpanMode | 'recent'>(this.controlName()));

  protected readonly spans = computed(() => {
    const spans: { mode: SpanMode; label: string }[] = [
      { mode: 'time-span', label: 'Time Span [UTC]' },
      { mode: 'time-span-lmt', label: 'Time Span [LMT]' },
    ];
    // The UTC span comes first in the list, so the slice drops just the local one.
    return this.isLocalTimeFilterVisible() && this.timeService.shouldShowLocalTime() ? spans : spans.slice(0, 1);
  });

  constructor() {
    super();
    effect(() => {
      // Read only to make the zone a dependency. The refresh runs untracked, as the form values it
      // reads would otherwise trigger the effect too.
      this.timeService.localTimeZone();
      untracked(() => this.refreshForTimezone());
    });
  }

  override ngOnInit(): void {
    super.ngOnInit();
    for (const mode of spanModes) {
      for (const side of sides) {
        const field = this.pickerField(mode, side);
        // An existing control is kept, not replaced, so a day picked before the component was last
        // destroyed is still there and wins over the stored one below.
        this.filtersForm().addControl(field, new FormControl(null), { emitEvent: false });
        this.writeQuietly(field, this.pickedDay(mode, side) ?? this.storedDay(mode, side));
        // Watched only after the first value is written, so that filling the picker does not count
        // as a user's choice and change the mode.
        this.watch(field, () => this.onDayChange(mode, side));
      }
    }
  }

  protected pickedDay(mode: SpanMode, side: SpanSide): CalendarDay | null {
    return this.read<CalendarDay>(this.pickerField(mode, side)) ?? null;
  }

  /**
   * The day is read in UTC for both modes: 2024-03-10T00:00:00Z becomes 2024-03-10. Without a time
   * the picker is cleared.
   */
  protected pick(mode: SpanMode, side: SpanSide, dayStart: string | undefined): void {
    this.write(this.pickerField(mode, side), calendarDayOf(dayStart, 'utc'));
  }

  protected onRadioChange(mode: SpanMode | 'recent'): void {
    for (const side of sides) {
      if (mode === 'recent') {
        // Clearing the pickers with `write` lets their watchers empty the bounds as well.
        spanModes.forEach((span) => this.write(this.pickerField(span, side), null));
      } else {
        const other = mode === 'time-span' ? 'time-span-lmt' : 'time-span';
        // Switching between the span modes keeps the day and moves its bounds: 10 March in UTC
        // stays 10 March in local time. A day already picked in the new mode has priority.
        this.writeQuietly(this.pickerField(mode, side), this.pickedDay(mode, side) ?? this.pickedDay(other, side));
        this.writeBound(mode, side);
      }
    }
    if (mode === 'recent' && !this.read(this.recentUnit())) this.writeQuietly(this.recentUnit(), initialRecentUnit);
    // The mode is written last, when days, bounds and unit already fit it.
    this.write(this.controlName(), mode);
  }

  /** A number field ignores `maxlength`. */
  protected onRecentValChange(field: HTMLInputElement): void {
    // Keeps the leading digits, so 1234567 becomes 123456.
    if (field.value.length > maxCountLength)
      this.write(this.recentValue(), Number(field.value.slice(0, maxCountLength)));
    this.write(this.controlName(), 'recent');
  }

  private onDayChange(mode: SpanMode, side: SpanSide): void {
    this.writeBound(mode, side);
    // Clearing a day leaves the mode alone, so the clearing done for a recent window does not
    // switch back to a span.
    if (this.pickedDay(mode, side)) this.writeQuietly(this.controlName(), mode);
  }

  private refreshForTimezone(): void {
    // Only local days depend on the zone. The days stay the same and their UTC bounds are worked
    // out again.
    if (this.mode() === 'time-span-lmt') sides.forEach((side) => this.writeBound('time-span-lmt', side));
  }

  private writeBound(mode: SpanMode, side: SpanSide): void {
    const day = this.pickedDay(mode, side);
    if (mode === 'time-span-lmt') this.writeQuietly(this.valueField(mode, side), day ?? '');
    // In a zone two hours ahead of UTC, the lower bound for 2024-03-10 is
    // 2024-03-09T22:00:00.000Z. Without a day the bound becomes empty text.
    this.writeQuietly(this.valueField('time-span', side), dayBound(day, side, this.zoneOf(mode)));
  }

  private storedDay(mode: SpanMode, side: SpanSide): CalendarDay | null {
    const dayIn = (fieldMode: SpanMode) =>
      calendarDayOf(this.read<string>(this.valueField(fieldMode, side)), this.zoneOf(mode));
    // The mode's own field comes first. If it is empty, the active mode recovers the day from the
    // UTC bound: 2024-03-09T22:00Z read two hours ahead of UTC is 10 March again.
    return dayIn(mode) ?? (this.mode() === mode ? dayIn('time-span') : null);
  }

  private zoneOf(mode: SpanMode): string {
    return mode === 'time-span' ? 'utc' : this.timeService.localTimeZone();
  }

  private valueField(mode: SpanMode, side: SpanSide): string {
    const fields =
      mode === 'time-span' ? { from: this.utcFrom, to: this.utcTo } : { from: this.lmtFrom, to: this.lmtTo };
    return fields[side]();
  }

  private pickerField(mode: SpanMode, side: SpanSide): string {
    return `${this.valueField(mode, side)}Date`;
  }
}
