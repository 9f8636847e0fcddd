/*
 * Tells the user which collars have data that exists only locally. DesktopService opens it from
 * load, and only for a non-empty list of collar ids, which arrives here as data.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

/** Names the collars whose events the cloud refused in the last synchronisation. */
@Component({
  selector: 'desktop-uploadlimit-dialog',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './notice-dialog.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UploadLimitDialogComponent extends DialogContent<readonly number[]> {
  /**
   * Must stay above text, which reads it during initialisation. [7] gives "collar 7", [7, 9]
   * "collars 7, 9".
   */
  private readonly collars = `${this.data.length === 1 ? 'collar' : 'collars'} ${this.data.join(', ')}`;

  protected readonly title = 'Upload limit reached';
  protected readonly text = `Some data for ${this.collars} was not uploaded and is only available locally.`;
}
