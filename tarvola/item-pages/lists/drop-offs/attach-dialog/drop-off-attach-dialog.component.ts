/*
 * Lets the user choose a collar for a drop-off and closes with the drop-off's record extended by
 * that choice. The dialog saves nothing itself: the page that opens it does so after the
 * confirmation.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatSelectModule } from '@angular/material/select';
import type { CollarDto, DropOffDto } from '#common/records/items/device';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

export interface DropOffAttachData {
  /**
   * Filtered by the opener before the dialog opens, so the dialog does not test roles or free
   * places.
   */
  ownerCollarsWithoutDropOff: readonly CollarDto[];
  row: DropOffDto;
}

@Component({
  selector: 'quillmark-drop-off-attach-dialog',
  imports: [CardComponent, DialogActionsComponent, MatSelectModule, ReactiveFormsModule],
  templateUrl: './drop-off-attach-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DropOffAttachDialogComponent extends DialogContent<DropOffAttachData, DropOffDto & { collarId: number }> {
  /** 0 while no collar is chosen. */
  protected readonly collarIdForm = new FormControl(0, { nonNullable: true, validators: Validators.required });

  protected onSubmit(): void {
    // `collarId` comes after the spread and so replaces the row's own value. The result is a copy,
    // and the row in the table stays as it was.
    this.close({ ...this.data.row, collarId: this.collarIdForm.value });
  }
}
