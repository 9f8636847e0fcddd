/*
 * Asks whether to remove all of something or a single one when a group's permission is taken away,
 * and closes with that choice. Its data is the type of the group, from which it looks up the kind
 * of the members for the template. The removal itself is up to the caller.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import type { GroupTarget } from '#common/channel/item-help-generic';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { memberKinds } from '../../item/group-client';

@Component({
  selector: 'quillmark-confirm-remove-group-permission',
  imports: [CardComponent, DialogActionsComponent, MatCheckboxModule],
  templateUrl: './confirm-remove-group-permission-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmRemoveGroupPermissionDialogComponent extends DialogContent<
  GroupTarget,
  'remove-all' | 'remove-single'
> {
  protected readonly memberKind = memberKinds[this.data];
}
