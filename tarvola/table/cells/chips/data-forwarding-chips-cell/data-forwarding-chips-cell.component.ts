/*
 * Shows a collar's selected forwarders as chips and the available ones as suggestions, both
 * labelled by e-mail address, in the shared chips cell. Choices leave as outputs, and the lists
 * change when the table passes new ones. A removal goes through a confirmation dialog first, while
 * a list that is undefined counts as empty.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output, Output } from '@angular/core';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { TableCollapseService } from '../../../selection/table-collapse.service';
import { chipOf, optionOf } from '../chip-entries';
import { ChipsCellComponent } from '../chips-cell/chips-cell.component';

export interface DataForwarder {
  destinationEmailAddress: string;
  deviceId: number;
}

/** The e-mail addresses to which a collar's data is forwarded. */
@Component({
  selector: 'table-data-forwarding-chips-cell',
  imports: [ChipsCellComponent],
  templateUrl: './data-forwarding-chips-cell.component.html',
  styleUrl: '../chips-host.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DataForwardingChipsCellComponent {
  readonly collarId = input<number>();
  readonly selectedDataForwarders = input<readonly DataForwarder[]>();
  readonly dataForwarders = input<readonly DataForwarder[]>();
  readonly readonly = input<boolean>();
  readonly isCompactModeActivated = input(false);

  readonly addDataForwarder = output<DataForwarder>();
  @Output() readonly deleteDataForwarder = new AnswerOutput<DataForwarder>();

  protected readonly collapseService = inject(TableCollapseService);
  private readonly dialogService = inject(DialogService);

  /**
   * The id is the position in the list, so it shifts when an earlier forwarder goes. It cannot be
   * matched with the positions used in `options`; the forwarder itself travels along as `data`.
   */
  protected readonly items = computed(() =>
    (this.selectedDataForwarders() ?? []).map((forwarder, index) =>
      chipOf(index, forwarder.destinationEmailAddress, forwarder),
    ),
  );
  protected readonly options = computed(() =>
    (this.dataForwarders() ?? []).map((forwarder, index) =>
      optionOf(index, forwarder.destinationEmailAddress, forwarder),
    ),
  );

  protected onRemove(forwarder: DataForwarder): void {
    this.dialogService.open(ConfirmationDialogComponent, {
      // Nothing is emitted if the dialog is dismissed. The result of the emit is handed back to
      // the dialog.
      afterConfirm: () => this.deleteDataForwarder.emit(forwarder),
    });
  }
}
