/*
 * Words the question that is asked before a permission is given, turning the role and the item
 * type from the opener into readable labels. The labels are computed once, when the component is
 * created.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { ItemTarget } from '#common/records/enumerations/item';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { DialogContent } from '../../dialog/dialog-content';
import { ItemTypeHelper } from '../../kinds/item-type-helper';

export interface ConfirmPermissionData {
  role: string;
  type: ItemTarget;
  multiple?: boolean;
}

const managerLabels: Partial<Record<string, string>> = {
  DATA_MANAGER: 'Data Manager',
  DEVICE_MANAGER: 'Device Manager',
};

/** "Cancel" and the close button also give a result, so openers must look at `confirm`. */
@Component({
  selector: 'quillmark-confirm-permission',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './confirm-permission.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmPermissionComponent extends DialogContent<ConfirmPermissionData, { confirm: boolean }> {
  /**
   * OWNER has no entry in the table and gets its label from the fallback.
   */
  protected readonly roleLabel = managerLabels[this.data.role] ?? 'Owner';
  /**
   * The plural is a bare "s" at the end: a collarGroup with `multiple` reads "collar groups".
   */
  protected readonly itemWord = ItemTypeHelper.toDialogString(this.data.type) + (this.data.multiple ? 's' : '');
}
