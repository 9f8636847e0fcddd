import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { DialogContent } from '../../dialog/dialog-content';

export interface ConfirmationData {
  title?: string;
  message?: string;
  /** The question, when there is no `message`. */
  bodyText?: string;
  /** Label of an extra check box, whose state comes back as `toggle`. */
  toggleText?: string;
  toggleDefault?: boolean;
  hideCancel?: boolean;
  useMonospaceFont?: boolean;
  /** The connected device that the question is about; the dialog closes when it leaves. */
  deviceId?: number;
}

@Component({
  selector: 'quillmark-confirmation-dialog',
  imports: [CardComponent, DialogActionsComponent, MatCheckboxModule],
  templateUrl: './confirmation-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmationDialogComponent extends DialogContent<ConfirmationData | undefined, { toggle: boolean }> {
  protected readonly toggle = signal(this.data?.toggleDefault ?? false);
}
