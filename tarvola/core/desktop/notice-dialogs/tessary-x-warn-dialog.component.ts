/*
 * Warns that Tessary X is running and may affect connected devices. The class supplies only the
 * words; the markup is the notice-dialog.html that the upload limit dialog also uses.
 * DesktopService opens it on the shell's onTessaryXWarning event.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

@Component({
  selector: 'desktop-tessaryx-warn-dialog',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './notice-dialog.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TessaryXWarnDialogComponent extends DialogContent {
  protected readonly title = 'Tessary X Conflict Detected';
  protected readonly text = 'Tessary X is currently running, which may effect connected devices.';
}
