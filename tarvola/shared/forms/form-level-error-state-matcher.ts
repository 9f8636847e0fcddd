import type { AbstractControl, FormGroupDirective, NgForm } from '@angular/forms';
import type { ErrorStateMatcher } from '@angular/material/core';

/** Shows a field as faulty while its form is invalid, for rules that span several fields. */
export class FormLevelErrorStateMatcher implements ErrorStateMatcher {
  isErrorState(_control: AbstractControl | null, form: FormGroupDirective | NgForm | null): boolean {
    return form?.invalid ?? false;
  }
}
