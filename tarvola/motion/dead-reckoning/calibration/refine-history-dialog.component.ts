/*
 * Lists the refinement trials of one calibration in a sortable table, with the number of
 * improvements and the change of both costs beside it. The dialog is opened with a row, but uses
 * it mainly for its id: the steps are read from the session list, which the control service
 * updates with every status. The table settings hold no state of the dialog and are therefore
 * shared by all its instances.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import type { DrCalibrationDto, DrRefineStepDto } from '#common/records/motion/calibration';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { DeadReckoningSessionService } from '../dead-reckoning-session.service';
import { costChange } from './refinement';

/**
 * The number is added here because sorting the table would otherwise lose the order in which the
 * trials ran.
 */
type StepRow = DrRefineStepDto & { stepNumber: number };

const config: DatatableConfig<StepRow> = {
  uniqueId: 'dr-refinement-history',
  title: 'Refinement Step History',
  compact: true,
  disablePagination: true,
  disableDragColumns: true,
  disableEditColumns: true,
  sort: { internal: true },
  // The step objects are rebuilt on each update, while a step's number stays the same as further
  // trials are appended.
  trackBy: (_, { stepNumber }) => stepNumber,
  rowStyle: ({ didImprove }) => (didImprove ? { background: 'var(--color-success-fill)' } : undefined),
  columns: [
    { columnId: 1, fieldName: 'stepNumber', headerName: 'Step' },
    {
      columnId: 2,
      fieldName: 'key',
      headerName: 'Parameter (Key)',
      // A trial may change two parameters at once, and then both keys are shown.
      translator: ({ key, secondKey }) => (secondKey ? `${key} + ${secondKey}` : key),
    },
    { columnId: 3, fieldName: 'value', headerName: 'Value' },
    {
      columnId: 5,
      fieldName: 'cost',
      headerName: 'Cost 1',
      translator: ({ result }) => result.cost.toFixed(3),
      // Sorts by the number, since the displayed text would put 10.000 before 9.000.
      sortValue: ({ result }) => result.cost,
    },
    {
      columnId: 6,
      fieldName: 'deltaCost',
      headerName: 'Δ Cost 1',
      translator: ({ result }) => result.deltaCost.toFixed(3),
      sortValue: ({ result }) => result.deltaCost,
      // A lower cost is better, so a negative change takes the success colour and a positive one
      // the danger colour. A change of 0 stays uncoloured.
      cellStyle: ({ result: { deltaCost } }) =>
        deltaCost ? { color: `var(--color-${deltaCost < 0 ? 'success' : 'danger'}-text)` } : undefined,
    },
    {
      columnId: 9,
      fieldName: 'duration',
      // The duration is in milliseconds: 1500 is shown as 1.5s.
      translator: ({ result }) => `${(result.duration / 1000).toFixed(1)}s`,
      sortValue: ({ result }) => result.duration,
    },
  ],
};

/** Every trial of one part. It follows running work. */
@Component({
  selector: 'desktop-refine-history-dialog',
  imports: [CardComponent, DatatableComponent, DecimalPipe, MatButtonModule],
  templateUrl: './refine-history-dialog.component.html',
  styleUrl: './refine-history-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RefineHistoryDialogComponent extends DialogContent<{ row: DrCalibrationDto }> {
  /**
   * The signal itself is kept, not its value, so that steps recomputes when the list changes.
   */
  private readonly sessions = inject(DeadReckoningSessionService).tableData;

  protected readonly config = config;
  protected readonly steps = computed(() => {
    const parts = this.sessions().flatMap(({ calibrations }) => calibrations);
    // Falls back to the row that the dialog was opened with when the list no longer holds this
    // calibration, for example after the calibrations were cleared.
    const { refineSteps } = parts.find(({ id }) => id === this.data.row.id) ?? this.data.row;
    return refineSteps.map((step, index): StepRow => ({ ...step, stepNumber: index + 1 }));
  });
  protected readonly improvements = computed(() => this.steps().filter(({ didImprove }) => didImprove).length);
  /**
   * The change is undefined if the first step lacks the result in question, so a title may come
   * without figures.
   */
  protected readonly costChanges = computed(() => [
    { title: 'Cost 1 Delta', change: costChange(this.steps(), 'result') },
    { title: 'Cost 2 Delta', change: costChange(this.steps(), 'result2') },
  ]);
}
