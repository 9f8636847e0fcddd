/*
 * Opens the confirmation dialog with the title and text as its data, and hands the caller's action
 * over as afterConfirm, so that callers need not deal with the dialog's result.
 */
import { inject, Injectable } from '@angular/core';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ProceedConfirmationDialogComponent } from './proceed-confirmation-dialog/proceed-confirmation-dialog.component';

@Injectable({ providedIn: 'root' })
export class ProceedService {
  private readonly dialogService = inject(DialogService);

  /** Asks a question, and runs the action only on "Proceed". */
  ask(title: string, bodyText: string, action: () => void): void {
    this.dialogService.open(ProceedConfirmationDialogComponent, { data: { title, bodyText }, afterConfirm: action });
  }
}
