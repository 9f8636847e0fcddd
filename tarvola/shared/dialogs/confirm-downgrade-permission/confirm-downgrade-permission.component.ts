/*
 * Builds the question that warns users before they lower their own permission, with the affected
 * ids if there are some. Its result is an object either way, so DialogService runs afterConfirm
 * even for a refusal.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { DialogContent } from '../../dialog/dialog-content';

export interface DowngradePermissionData {
  /** The role that the user would be left with. */
  name: string;
  ids?: readonly (number | string)[];
  itemLabel?: string;
}

function idPart({ ids, itemLabel }: DowngradePermissionData): string {
  if (!ids?.length) {
    return '';
  }
  const plural = ids.length > 1 ? 's' : '';
  // Ids 12 and 13 without a label give " for the following items (IDs: 12, 13)". The leading space
  // belongs here, so that without ids the question mark directly follows the name.
  return ` for the following ${itemLabel || 'item'}${plural} (ID${plural}: ${ids.join(', ')})`;
}

/** "Cancel" also gives a result, so openers must look at `confirm`. */
@Component({
  selector: 'quillmark-confirm-downgrade-permission',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './confirm-downgrade-permission.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmDowngradePermissionComponent extends DialogContent<DowngradePermissionData, { confirm: boolean }> {
  protected readonly question =
    `Are you sure you want to downgrade your own permission to ${this.data.name}${idPart(this.data)}? ` +
    "You won't be able to upgrade your permission again!";
}
