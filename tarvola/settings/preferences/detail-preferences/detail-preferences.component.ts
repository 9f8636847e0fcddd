/*
 * Edits how many positions the map displays, in a form that the parent owns.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { maxValue } from '../forms/filter-form';
import type { PreferencesForms } from '../forms/preferences-forms';

@Component({
  selector: 'quillmark-detail-preferences',
  imports: [MatInputModule, ReactiveFormsModule],
  template: `
    <mat-form-field [formGroup]="detailPreferencesForm()">
      <mat-label>Number of positions displayed on map</mat-label>
      <input matInput type="number" min="1" formControlName="detailPositionCount" [max]="maxValue" />
    </mat-form-field>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DetailPreferencesComponent {
  /**
   * The control itself accepts whole numbers from 1 to maxValue, and the min and max in the
   * template repeat those bounds for the browser's number field. An empty field is valid and is
   * saved as no value.
   */
  readonly detailPreferencesForm = input.required<PreferencesForms['detailPreferencesForm']>();

  protected readonly maxValue = maxValue;
}
