/*
 * Lets the user pick a group by typing its name, with suggestions that narrow as the text changes.
 * It closes with an existing group of that name or with a new one, told apart by the null id. An
 * existing group comes back unchanged, so adding the items to it is left to the caller.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { NewItemDto } from '#common/records/items/any-item';
import type { GroupDto } from '#common/records/items/item';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { containing } from '#web/shared/format/containing';
import { ItemEntityServices } from '../../cache/item-entity-services';

export interface AddGroupData {
  memberIds: readonly number[];
  type: GroupTarget;
  /** The groups not to offer. */
  filteredGroupIds: readonly number[];
}

type NewGroup = NewItemDto & { id: null };

/** Gives the group of the typed name, or a new one with the items. */
@Component({
  selector: 'quillmark-add-group',
  imports: [CardComponent, MatAutocompleteModule, MatButtonModule, MatIconModule, MatInputModule, ReactiveFormsModule],
  templateUrl: './add-group-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AddGroupDialogComponent extends DialogContent<AddGroupData, GroupDto | NewGroup> {
  private readonly groups = inject(ItemEntityServices)[this.data.type];

  protected readonly form = inject(NonNullableFormBuilder).group({
    name: ['', Validators.required],
    label: '',
    description: '',
  });

  /**
   * Turns the control's changes into a signal for the suggestions. The initial value is needed
   * because valueChanges emits nothing until the first edit.
   */
  private readonly typed = toSignal(this.form.controls.name.valueChanges, { initialValue: '' });
  /**
   * Groups that the user may only read are left out. Both the suggestions and the lookup in submit
   * use this list.
   */
  private readonly offered = computed(() =>
    this.groups.entities().filter(({ id, role }) => role !== 'READER' && !this.data.filteredGroupIds.includes(id)),
  );
  protected readonly suggestions = computed(() =>
    this.offered()
      .map(({ name }) => name ?? '')
      .filter(containing(this.typed())),
  );

  protected submit(): void {
    if (this.form.invalid) return;
    const entered = this.form.getRawValue();
    // The match is exact, including case, and the first of several equal names wins. The typed
    // label and description matter only for a new group.
    const chosen = this.offered().find(({ name }) => name === entered.name);
    this.close(chosen ?? { id: null, ...entered, membersIds: [...this.data.memberIds] });
  }
}
