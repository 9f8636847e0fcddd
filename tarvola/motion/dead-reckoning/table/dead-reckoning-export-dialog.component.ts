/*
 * Collects the choices for a CSV export and closes with the finished request. The form starts from
 * the resolution that the opener passes in, while the columns are read live from the opener's
 * table. Both the disabled state and the submit rest on the same check, so an incomplete form
 * yields no request.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatRadioModule } from '@angular/material/radio';
import { MatSelectModule } from '@angular/material/select';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DrCsvExportRequest, DrSessionDto } from '#common/records/motion/dead-reckoning';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DateHelper } from '#web/shared/dates/date-helper';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { dayRangeControls, DayRangeFieldComponent } from '../../time/day-range-field/day-range-field.component';
import { minute, windowOf } from '../../time/time-span';
import { defaultResolution } from './table-settings';

export interface ExportDialogData {
  session: DrSessionDto;
  /** Minutes and metres. */
  resolution: { time: number; distance: number };
  /** Reads signals, so that the dialog follows the table's column choice. */
  getColumns: () => DrCsvExportRequest['columns'];
  /**
   * Changes made there come back through `getColumns`, without a result being passed to the
   * dialog.
   */
  onEditColumns: () => void;
}

@Component({
  selector: 'desktop-dead-reckoning-export-dialog',
  imports: [
    CardComponent,
    DayRangeFieldComponent,
    DialogActionsComponent,
    MatButtonModule,
    MatIconModule,
    MatInputModule,
    MatRadioModule,
    MatSelectModule,
    MatTooltipModule,
    ReactiveFormsModule,
  ],
  templateUrl: './dead-reckoning-export-dialog.component.html',
  styleUrl: './dead-reckoning-export-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningExportDialogComponent extends DialogContent<ExportDialogData, DrCsvExportRequest> {
  /**
   * Has to stand before `form`, which builds its day range from it.
   */
  protected readonly bounds = windowOf(this.data.session);
  protected readonly defaults = defaultResolution;
  /**
   * Tracks the signals that the passed function reads, so a column hidden in the table leaves the
   * request too.
   */
  protected readonly columns = computed(this.data.getColumns);

  /**
   * Distance is limited to 1 to 100 metres and time to 1 to 60 minutes.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    timeSelection: 'all',
    range: dayRangeControls(this.bounds),
    distance: [this.data.resolution.distance, [Validators.required, Validators.min(1), Validators.max(100)]],
    time: [this.data.resolution.time, [Validators.required, Validators.min(1), Validators.max(60)]],
    separator: ',',
  });

  /**
   * Form controls are not signals. Their events are turned into one, so that the check below runs
   * again after each change.
   */
  private readonly formEvent = toSignal(this.form.events);
  protected readonly isSubmitDisabled = computed(() => {
    this.formEvent();
    const { timeSelection, range, distance, time } = this.form.controls;
    // Both days are checked as well as the validity, so that a range with an open end does not
    // count.
    const hasRange = range.valid && range.value.dateFrom && range.value.dateTo;
    // A wrong or empty range does not matter while the whole session is exported.
    const isTimeChosen = timeSelection.value === 'all' || hasRange;
    return distance.invalid || time.invalid || !isTimeChosen || this.columns().length === 0;
  });

  protected onSubmit(): void {
    // Guards against a submit that arrives while the form is incomplete.
    if (this.isSubmitDisabled()) return;
    const { timeSelection, range, distance, time, separator } = this.form.getRawValue();
    // Minutes become milliseconds: 4 gives 240,000. The dates are sent only for a chosen time span
    // and cover whole UTC days, so 5 to 7 May runs from 00:00:00.000 on the 5th to 23:59:59.999 on
    // the 7th.
    this.close({
      session: this.data.session,
      columns: this.columns(),
      separator,
      resolution: { distance, time: time * minute },
      ...(timeSelection === 'timespan' && {
        startDate: DateHelper.datePickerDateToIsoDayStart(range.dateFrom),
        endDate: DateHelper.datePickerDateToIsoDayEnd(range.dateTo),
      }),
    });
  }
}
