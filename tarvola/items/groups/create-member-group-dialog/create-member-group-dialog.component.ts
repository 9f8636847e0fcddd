/*
 * Offers the items that can still join a group and closes with a copy of the group that has the
 * chosen ids appended. It saves nothing itself; the caller works out the edit from the original
 * and the copy.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatListModule } from '@angular/material/list';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { GroupDto } from '#common/records/items/item';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ItemEntityServices } from '../../cache/item-entity-services';
import { memberKinds } from '../../item/group-client';

@Component({
  selector: 'quillmark-create-member-group',
  imports: [CardComponent, DialogActionsComponent, MatListModule, ReactiveFormsModule],
  templateUrl: './create-member-group-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateMemberGroupDialogComponent extends DialogContent<{ group: GroupDto; type: GroupTarget }, GroupDto> {
  /**
   * Keeps the signal itself rather than its current value, so the candidates follow the cache
   * while the dialog is open.
   */
  private readonly items = inject(ItemEntityServices).of(memberKinds[this.data.type]).entities;
  private readonly membersIds = this.data.group.membersIds ?? [];

  protected readonly candidates = computed(() =>
    this.items().filter((item) => !this.membersIds.includes(item.id) && !item.accessOnlyFromCollar),
  );
  protected readonly selectedItemsIds = new FormControl<number[]>([], {
    nonNullable: true,
    validators: Validators.required,
  });

  protected apply(): void {
    if (this.selectedItemsIds.invalid) return;
    // Members were never offered, so appending creates no duplicates: members 1 and 2 with 5
    // chosen give 1, 2, 5.
    this.close({ ...this.data.group, membersIds: [...this.membersIds, ...this.selectedItemsIds.value] });
  }
}
