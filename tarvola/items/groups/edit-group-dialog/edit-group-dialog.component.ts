/*
 * Edits the name, label and description of a group and closes with a changed copy, leaving the
 * original for the caller to compare with. A group held as reader is flagged for the template.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import type { GroupDto } from '#common/records/items/item';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

@Component({
  selector: 'quillmark-edit-group-modal',
  imports: [CardComponent, DialogActionsComponent, MatInputModule, ReactiveFormsModule],
  templateUrl: './edit-group-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EditGroupDialogComponent extends DialogContent<GroupDto, GroupDto> {
  protected readonly isReader = this.data.role === 'READER';
  protected readonly form = inject(NonNullableFormBuilder).group({
    name: [this.data.name ?? '', Validators.required],
    label: this.data.label ?? '',
    description: this.data.description ?? '',
  });

  protected apply(): void {
    // The form values come last to override the old ones, while the id, members and other fields
    // carry over. Without a name the dialog stays open.
    if (this.form.valid) this.close({ ...this.data, ...this.form.getRawValue() });
  }
}
