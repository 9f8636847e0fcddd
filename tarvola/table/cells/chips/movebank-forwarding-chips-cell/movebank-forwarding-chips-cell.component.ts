/*
 * Shows the selected forwarders as chips and the available ones as options. The shared collapse
 * service tells whether this collar is expanded, and the chip labels are cut or whole accordingly.
 * A deletion is emitted only after the dialog is confirmed, and the chips change only when the
 * parent passes a new selection.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output, Output } from '@angular/core';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { Translator } from '#web/shared/format/translator';
import { TableCollapseService } from '../../../selection/table-collapse.service';
import { chipOf, optionOf } from '../chip-entries';
import { ChipsCellComponent } from '../chips-cell/chips-cell.component';

export interface MovebankForwarder {
  movebankUsername?: string;
  tarvolaUsername: string;
}

export interface MovebankForwarding {
  idDevice: number;
  movebankInformation: MovebankForwarder;
}

/**
 * Serves both as the threshold for cutting a label and as the length given to trimString.
 */
const collapsedNameLength = 16;

/** The users whose Movebank accounts receive a collar's data. */
@Component({
  selector: 'table-movebank-forwarding-chips-cell',
  imports: [ChipsCellComponent],
  templateUrl: './movebank-forwarding-chips-cell.component.html',
  styleUrl: '../chips-host.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MovebankForwardingChipsCellComponent {
  readonly collarId = input<number>();
  readonly selectedMovebankForwarders = input<readonly MovebankForwarder[]>();
  readonly movebankForwarders = input<readonly MovebankForwarder[]>();
  readonly readonly = input<boolean>();
  readonly isCompactModeActivated = input(false);

  readonly addMovebankForwarder = output<MovebankForwarding>();
  @Output() readonly deleteMovebankForwarder = new AnswerOutput<MovebankForwarding>();

  protected readonly collapseService = inject(TableCollapseService);
  private readonly dialogService = inject(DialogService);

  protected readonly showMore = computed(() =>
    this.collapseService.isMovebankForwarderSelectedCollarId(this.collarId()),
  );
  /**
   * A forwarder has no id of its own, so its position stands in. That number identifies an option
   * only within the present list and must not be kept across a change of it.
   */
  protected readonly options = computed(() =>
    (this.movebankForwarders() ?? []).map((forwarder, index) => optionOf(index, forwarder.movebankUsername, forwarder)),
  );

  protected readonly items = computed(() =>
    (this.selectedMovebankForwarders() ?? []).map((forwarder, index) => {
      // The default keeps the word "undefined" out of the text when no Movebank name is set.
      const { movebankUsername = '', tarvolaUsername } = forwarder;
      const text = `${movebankUsername} (${tarvolaUsername})`;
      // Counts the two names without the space and parentheses: "otter" and "fieldwork01" make
      // exactly 16 and stay whole, although the text has 19 characters. One more letter and the
      // collapsed label is cut.
      const isCut = !this.showMore() && (movebankUsername + tarvolaUsername).length > collapsedNameLength;
      // The label stands after the spread, so that it wins over one set by chipOf.
      return {
        ...chipOf(index, text, forwarder),
        label: isCut ? Translator.trimString(text, collapsedNameLength) : text,
      };
    }),
  );

  protected onRemove(forwarding: MovebankForwarding): void {
    this.dialogService.open(ConfirmationDialogComponent, {
      afterConfirm: () => this.deleteMovebankForwarder.emit(forwarding),
    });
  }
}
