/*
 * Lets the user name a new group and pick its members from the items that the opener passes in.
 * The candidates are filtered and sorted first, their ids then limit the preselection, and the
 * form starts from that. Applying returns the group and cancelling returns the selection, so the
 * opener must tell the two results apart by their key.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { MatListModule } from '@angular/material/list';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { DialogContent } from '../../dialog/dialog-content';

export interface GroupCandidate {
  id: number;
  name?: string | null;
  accessOnlyFromCollar?: boolean | null;
}

export interface CreateGroupData {
  items: readonly GroupCandidate[];
  selectedItemsIds?: readonly number[];
}

export interface NewGroup {
  id: null;
  name: string;
  label: string;
  description: string;
  membersIds: number[];
}

/** Cancelling also gives a result, so that a table can take over the selection made in the dialog. */
export type CreateGroupResult = { group: NewGroup } | { selectedItemsIds: number[] };

/**
 * Puts "Collar 9" before "Collar 10" and treats "collar 9" and "Collar 9" as equal, which leaves
 * their order to the id.
 */
const naturalOrder = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

@Component({
  selector: 'quillmark-create-group',
  imports: [CardComponent, DialogActionsComponent, MatInputModule, MatListModule, ReactiveFormsModule],
  templateUrl: './create-group.component.html',
  styleUrl: './create-group.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateGroupComponent extends DialogContent<CreateGroupData, CreateGroupResult> {
  /**
   * filter makes a new array, so sorting does not reorder the opener's items.
   */
  protected readonly candidates = this.data.items
    .filter((item) => !item.accessOnlyFromCollar)
    .sort((first, second) => naturalOrder.compare(first.name ?? '', second.name ?? '') || first.id - second.id);

  private readonly offeredIds = new Set(this.candidates.map(({ id }) => id));
  private readonly selectedIds = this.data.selectedItemsIds ?? [];

  /**
   * Validators.required also rejects an empty array, so a group needs at least one member.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    name: ['', Validators.required],
    label: '',
    description: '',
    // An id that has no entry in the list could neither be seen nor unticked, and must not become a member.
    membersIds: [this.selectedIds.filter((id) => this.offeredIds.has(id)), Validators.required],
  });

  /**
   * With an invalid form nothing happens and the dialog stays open.
   */
  protected apply(): void {
    if (this.form.valid) {
      this.close({ group: { id: null, ...this.form.getRawValue() } });
    }
  }

  protected cancel(): void {
    // Ids that the list could not show are handed back untouched: with 4 selected but not offered
    // and 1 ticked, the result is [4, 1].
    const notOffered = this.selectedIds.filter((id) => !this.offeredIds.has(id));
    this.close({ selectedItemsIds: [...notOffered, ...this.form.controls.membersIds.value] });
  }
}
