import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

/** "Cancel" also gives a result, so openers must look at `confirm`. */
@Component({
  selector: 'quillmark-confirm-remove-permission',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './confirm-remove-permission-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmRemovePermissionDialogComponent extends DialogContent<undefined, { confirm: boolean }> {}
