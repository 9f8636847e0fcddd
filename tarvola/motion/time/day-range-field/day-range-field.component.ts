import { afterNextRender, ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { MatDatepickerModule } from '@angular/material/datepicker';
import { MatFormFieldModule } from '@angular/material/form-field';
import type { DateTime } from 'luxon';
import { toDateTime } from '#web/shared/dates/date-time';
import { CalendarHeaderDirective } from '#web/shared/inputs/calendar-header/calendar-header.directive';
import { type TimeWindow, utcDay } from '../time-span';

/** The date picker's value for the UTC day of an ISO text. */
export function pickerDay(time: string): DateTime {
  return toDateTime(utcDay(time));
}

export function dayRangeControls(initial?: TimeWindow) {
  const control = (time?: string) => new FormControl(time ? pickerDay(time) : null);
  return new FormGroup({ dateFrom: control(initial?.start), dateTo: control(initial?.end) });
}

/** Picks a first and a last UTC day among those of a recording. */
@Component({
  selector: 'desktop-day-range-field',
  imports: [CalendarHeaderDirective, MatDatepickerModule, MatFormFieldModule, ReactiveFormsModule],
  templateUrl: './day-range-field.component.html',
  styles: 'mat-form-field { width: 100%; max-width: 320px }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DayRangeFieldComponent {
  readonly range = input.required<ReturnType<typeof dayRangeControls>>();
  readonly bounds = input.required<TimeWindow>();
  readonly label = input.required<string>();

  protected readonly firstDay = computed(() => pickerDay(this.bounds().start));
  protected readonly lastDay = computed(() => pickerDay(this.bounds().end));

  constructor() {
    // The inputs judge the days anew as they appear, but tell nobody.
    afterNextRender(() => this.range().updateValueAndValidity());
  }
}
