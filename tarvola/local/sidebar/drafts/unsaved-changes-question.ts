import type { DialogHandle, DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';

/** A page on which schedules, virtual fences or parameters are edited. */
export interface EditsConfiguration {
  hasUnsavedConfiguration(): boolean;
  /** The user has agreed to lose what is unsaved, which would otherwise be set aside. */
  discardConfiguration?(): void;
}

/** The `info` of a navigation that the user has not asked for: unsaved changes hold it up, without a question. */
export const unaskedMove = 'unasked';

const data = {
  title: 'Unsaved Changes',
  message:
    'You have unsaved changes in the configuration. If you leave this page, your changes will be lost. Do you want to continue?',
};

/** The one question of every way out of an edited configuration. */
export function askAboutUnsavedChanges(
  dialogService: DialogService,
  afterConfirm?: () => void,
): DialogHandle<ConfirmationDialogComponent> {
  return dialogService.openWide(ConfirmationDialogComponent, { data, afterConfirm });
}
