import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

@Component({
  selector: 'quillmark-confirmation-dialog',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './proceed-confirmation-dialog.component.html',
  // The kit's confirmation dialog has the same selector; this keeps the two components' ids apart.
  host: { class: 'proceed-confirmation' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProceedConfirmationDialogComponent extends DialogContent<{ title: string; bodyText: string }, true> {}
