/*
 * Turns the state of one session's calibrations into a button label, a progress table and the
 * calls that start or stop the work. Requests go out through the control service, while progress
 * comes back through its status signal and the session input, not through the answer to a request.
 * The two flags for starting and stopping bridge the time between a click and the status that
 * confirms it. Choosing a row's results leaves its time window in the session service for the map
 * and tells the parent.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { noop } from 'rxjs';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type { DrSessionDto, DrStatusDto } from '#common/records/motion/dead-reckoning';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { loadInto } from '#web/core/requests/load-into';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { windowOf } from '../../time/time-span';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { DeadReckoningSessionService } from '../dead-reckoning-session.service';
import { DeadReckoningInfoBoxComponent } from '../info/dead-reckoning-info-box.component';
import type { InfoId } from '../info/info-items';
import { calibrationColumns, hasAllResults } from './calibration-columns';
import { CalibrationJsonDialogComponent } from './calibration-json-dialog.component';
import { RefineHistoryDialogComponent } from './refine-history-dialog.component';

/** Starts, stops and clears the shell's work on a session, and shows how far each of its parts has come. */
@Component({
  selector: 'desktop-dead-reckoning-calibration',
  imports: [
    AlertComponent,
    DatatableComponent,
    DeadReckoningInfoBoxComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
  ],
  templateUrl: './dead-reckoning-calibration.component.html',
  styles: ':host { padding: 16px; --table-min-height: 0 }',
  host: { class: 'stack' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningCalibrationComponent {
  readonly session = input.required<DrSessionDto>();

  readonly viewResults = output<DrCalibrationDto>();

  protected readonly sessionService = inject(DeadReckoningSessionService);
  protected readonly control = inject(DeadReckoningControlService);
  private readonly dialogService = inject(DialogService);
  private readonly isDevelop = inject(DesktopFrontendProviderService).isDevelop;

  protected readonly infoKeys: InfoId[] = ['general', 'calibration', 'experimental', 'performance'];
  /**
   * Bridges the gap between the start request and the first status that shows work. Each new
   * status recomputes it from its previous value: it survives only if it was true and the status
   * is still 'ready' without an error. It can therefore be cleared here but never raised; raising
   * is left to loadInto, which receives it as its loading flag.
   */
  protected readonly isStarting = linkedSignal<DrStatusDto, boolean>({
    source: this.control.status,
    computation: ({ stage, error }, previous) => Boolean(previous?.value) && stage === 'ready' && !error,
  });
  /**
   * Set by onStopWork and dropped to false whenever isWorking changes, so it lasts until the job
   * has really ended and not just until the cancel request was sent.
   */
  protected readonly isStopping = linkedSignal<boolean, boolean>({
    source: this.control.isWorking,
    computation: () => false,
  });

  /**
   * toSorted makes a copy; sorting in place would reorder the array that belongs to the session
   * input.
   */
  protected readonly calibrations = computed(() =>
    this.session().calibrations.toSorted((first, second) => first.startDate.localeCompare(second.startDate)),
  );

  /** Every label but the last sends the same request: the shell goes on from where it stands. */
  protected readonly buttonText = computed(() => {
    // The order of the checks matters, as the least advanced part decides. With one part refined
    // to 100 and another that has no cost yet, the label is 'Calibrate'; once both have a cost but
    // one stands at 60, it is 'Continue Calibration'.
    const parts = this.calibrations();
    if (parts.length === 0 || parts.some(({ cost }) => !cost)) return 'Calibrate';
    if (parts.some(({ refineProgress }) => refineProgress !== 100)) return 'Continue Calibration';
    return parts.every(hasAllResults) ? 'Done' : 'Generate Results';
  });
  protected readonly isDone = computed(() => this.buttonText() === 'Done');
  /** A worker's failure ends in its stack trace, which is of use only in the log. */
  protected readonly errorText = computed(() => this.control.status().error?.split(' stack: ')[0]);
  /**
   * Follows the number of parts, as the table shows them all without pages: 4 parts give 25 * 4 +
   * 132 = 232.
   */
  protected readonly tableHeight = computed(() => 25 * this.calibrations().length + 132);

  protected readonly config: DatatableConfig<DrCalibrationDto> = {
    uniqueId: 'dr_calibration_table',
    title: 'Progress and Status',
    compact: true,
    hideCompactModeIcon: true,
    disablePagination: true,
    disableEditColumns: true,
    disableSort: true,
    // Each status replaces the row objects, so rows are recognised by id and not by reference.
    trackBy: (_, { id }) => id,
    columns: calibrationColumns({
      calibrations: this.calibrations,
      status: this.control.status,
      viewResults: (row) => this.onViewResults(row),
      ...(this.isDevelop && {
        // Spreading false adds no keys, so outside develop mode the columns get neither of these
        // two callbacks.
        openJson: (row) => this.openCalibrationJsonDialog(row),
        openHistory: (row) => this.openRefineHistoryDialog(row),
      }),
    }),
  };

  protected onStartWork(): void {
    // The result is ignored because progress arrives through control.status.
    loadInto(this.control.work(this.session()), noop, this.isStarting);
  }

  protected onStopWork(): void {
    this.isStopping.set(true);
    this.control.cancelWork();
  }

  private onViewResults(row: DrCalibrationDto): void {
    // The range is set before the event goes out, so that whoever reacts to the event already
    // finds it.
    this.sessionService.activeZoomRange.set(windowOf(row));
    this.viewResults.emit(row);
  }

  private openCalibrationJsonDialog({ id }: DrCalibrationDto): void {
    // Asks the shell for the record instead of showing the table's row. If there is none, or the
    // request fails, no dialog opens.
    this.control.getCalibrationById(id).subscribe({
      next: (data) => data && this.dialogService.openWide(CalibrationJsonDialogComponent, { data }),
      error: noop,
    });
  }

  private openRefineHistoryDialog(row: DrCalibrationDto): void {
    // A part without trials has no history, so the click does nothing.
    if (row.refineSteps.length > 0) this.dialogService.openWider(RefineHistoryDialogComponent, { data: { row } });
  }
}
