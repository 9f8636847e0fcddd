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

const naturalOrder = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

@Component({
  selector: 'quillmark-create-group',
  imports: [CardComponent, DialogActionsComponent, MatInputModule, MatListModule, ReactiveFormsModule],
  templateUrl: './create-group.component.html',
  styleUrl: './create-group.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateGroupComponent extends DialogContent<CreateGroupData, CreateGroupResult> {
  protected readonly candidates = this.data.items
    .filter((item) => !item.accessOnlyFromCollar)
    .sort((first, second) => naturalOrder.compare(first.name ?? '', second.name ?? '') || first.id - second.id);

  protected readonly form = inject(NonNullableFormBuilder).group({
    name: ['', Validators.required],
    label: '',
    description: '',
    membersIds: [this.preselectedIds(), Validators.required],
  });

  protected apply(): void {
    if (this.form.valid) {
      this.close({ group: { id: null, ...this.form.getRawValue() } });
    }
  }

  protected cancel(): void {
    this.close({ selectedItemsIds: this.form.controls.membersIds.value });
  }

  /** An id that has no entry in the list could neither be seen nor unticked, and must not become a member. */
  private preselectedIds(): number[] {
    const offered = new Set(this.candidates.map((candidate) => candidate.id));
    return (this.data.selectedItemsIds ?? []).filter((id) => offered.has(id));
  }
}
