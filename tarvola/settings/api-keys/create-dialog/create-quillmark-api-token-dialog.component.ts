/*
 * Asks for the name of a new API key and closes with it as `{ label }`. The form's validators
 * decide whether `submit` may close the dialog, and the caller creates the key from the result.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

interface NamingData {
  title: string;
  message: string;
  confirmText?: string;
}

@Component({
  selector: 'quillmark-create-quillmark-api-token-dialog',
  imports: [CardComponent, DialogActionsComponent, MatInputModule, ReactiveFormsModule],
  templateUrl: './create-quillmark-api-token-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateQuillmarkApiTokenDialogComponent extends DialogContent<NamingData, { label: string }> {
  /**
   * `required` and `minLength` accept three spaces, so the pattern is what demands at least one
   * visible character. `nonNullable` keeps the label a string, which `submit` relies on when it
   * trims.
   */
  protected readonly form = new FormGroup({
    label: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.minLength(3), Validators.maxLength(100), Validators.pattern(/\S/)],
    }),
  });

  protected submit(): void {
    // With an invalid form nothing happens and the dialog stays open.
    if (this.form.valid) this.close({ label: this.form.getRawValue().label.trim() });
  }
}
