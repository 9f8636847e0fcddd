/*
 * Offers a form for a binary or a CSV export and sends the request to the shell. The sessions of
 * all groups are flattened and ordered by start, and from them follow the recorded window and
 * whether temperature can be exported. On export, the form is read once more and the picked days
 * are fitted to that window. The request runs under `EndingService`, which guards the window while
 * the files are written.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, ReactiveFormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatRadioModule } from '@angular/material/radio';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { MotionCsvExportOptions } from '#common/records/motion/motion-file';
import { RoadService } from '#web/core/bridge/road.service';
import { runNow } from '#web/core/requests/run-now';
import { EndingService, runningExport } from '#web/core/services/ending.service';
import { DateHelper } from '#web/shared/dates/date-helper';
import type { MotionSessionGroup } from '../sessions/motion-session-group';
import { dayRangeControls, DayRangeFieldComponent } from '../time/day-range-field/day-range-field.component';
import { enclosingWindow, type TimeWindow, utcDay } from '../time/time-span';

/** Gathers the options with which the shell writes the samples of one collar and sensor to files. */
@Component({
  selector: 'desktop-motion-export',
  imports: [
    DayRangeFieldComponent,
    MatButtonModule,
    MatIconModule,
    MatRadioModule,
    MatTooltipModule,
    ReactiveFormsModule,
  ],
  templateUrl: './motion-export.component.html',
  styleUrl: './motion-export.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionExportComponent {
  readonly sessionGroups = input.required<readonly MotionSessionGroup[]>();

  private readonly road = inject(RoadService);
  private readonly ending = inject(EndingService);
  private readonly builder = inject(NonNullableFormBuilder);

  protected readonly form = this.builder.group({
    fileType: this.builder.control<'csv' | 'bin'>('csv'),
    timeSelection: this.builder.control<'all' | 'timespan'>('all'),
    range: dayRangeControls(),
    csvSeparator: ',',
    splitType: this.builder.control<MotionCsvExportOptions['split']>('single file'),
    excelOptimize: false,
    withTemperature: this.builder.control<'yes' | 'no' | 'only'>('no'),
  });

  /**
   * `flatMap` makes a new array, so sorting in place leaves the input's groups as they are.
   */
  protected readonly sessions = computed(() =>
    this.sessionGroups()
      .flatMap(({ sessions }) => sessions)
      .sort((first, second) => first.startDate.localeCompare(second.startDate)),
  );
  protected readonly recorded = computed(() => enclosingWindow(this.sessions()));
  /**
   * Judged by the earliest session alone; without sessions it is false.
   */
  protected readonly hasTemperature = computed(() => this.sessions().at(0)?.binFormat === 'COLLAR');

  private readonly formEvent = toSignal(this.form.events);
  /** A day that cannot be read has no value, and would turn the export into one of all data. */
  protected readonly isRangeInvalid = computed(() => {
    // The validity of a form control is not a signal. Reading the last form event makes this run
    // again whenever the form reports a change; without it the first answer would stay until
    // another signal changed.
    this.formEvent();
    const { fileType, timeSelection } = this.form.value;
    return fileType === 'csv' && timeSelection === 'timespan' && this.form.controls.range.invalid;
  });

  protected export(): void {
    const { motion } = this.road.shell;
    // A binary export takes the sessions whole: separator, time span and temperature are left out
    // of its request.
    const isBinary = this.form.value.fileType === 'bin';
    const request = () => (isBinary ? motion.binExport(this.sessions()) : motion.csvExport(this.csvOptions()));
    runNow(this.ending.during(request, runningExport));
  }

  private csvOptions(): MotionCsvExportOptions {
    const { timeSelection, splitType, csvSeparator, excelOptimize, withTemperature } = this.form.getRawValue();
    // Without a recorded window, or with all data chosen, nothing is spread into the options and
    // they carry no dates. The temperature choice counts only if `hasTemperature` holds, whatever
    // the form still says.
    const recorded = this.recorded();
    return {
      sessions: this.sessions(),
      split: splitType,
      separator: csvSeparator,
      excelOptimized: excelOptimize,
      withTemperature: this.hasTemperature() && withTemperature === 'yes',
      doOnlyTemperature: this.hasTemperature() && withTemperature === 'only',
      ...(timeSelection === 'timespan' && recorded && this.pickedDates(recorded)),
    };
  }

  /** The shell refuses times outside the sessions, so the first and the last day end where the recording does. */
  private pickedDates({ start, end }: TimeWindow): Pick<MotionCsvExportOptions, 'startDate' | 'endDate'> {
    const { dateFrom, dateTo } = this.form.controls.range.value;
    const dayStart = DateHelper.datePickerDateToIsoDayStart(dateFrom);
    const dayEnd = DateHelper.datePickerDateToIsoDayEnd(dateTo);
    // With one day missing, the recording's own border stands in for it. For a recording from
    // 10:00 on 3 May until 5 May, picking 3 to 4 May gives 10:00 on the 3rd as the start and the
    // end of the 4th as the end.
    if (!dayStart && !dayEnd) return {};
    return {
      startDate: dayStart && utcDay(dayStart) !== utcDay(start) ? dayStart : start,
      endDate: dayEnd && utcDay(dayEnd) !== utcDay(end) ? dayEnd : end,
    };
  }
}
