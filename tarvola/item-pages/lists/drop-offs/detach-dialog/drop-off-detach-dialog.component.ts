/*
 * Asks for confirmation before a drop-off is taken off its collar. Confirming closes the dialog
 * with a copy of the record without a collar, and the saving is left to the opener.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import type { DropOffDto } from '#common/records/items/device';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

@Component({
  selector: 'quillmark-drop-off-detach-dialog',
  imports: [CardComponent, DialogActionsComponent, MatButtonModule, MatIconModule],
  templateUrl: './drop-off-detach-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DropOffDetachDialogComponent extends DialogContent<DropOffDto, DropOffDto> {
  /** The key stays: the cache merges field by field, and would otherwise keep the old collar. */
  protected onDetach(): void {
    // `collarId` has to follow the spread, or the old number would win. The drop-off passed in is
    // not changed.
    this.close({ ...this.data, collarId: undefined });
  }
}
