/*
 * Shows a filter form that its parent owns and writes the user's choice of mode into it. The
 * values and their validation live in the form passed in, so nothing is stored or saved here. The
 * same component serves other filter forms, because the threshold form is an optional second
 * input.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { ErrorStateMatcher } from '@angular/material/core';
import { MatDatepickerModule } from '@angular/material/datepicker';
import { MatInputModule } from '@angular/material/input';
import { MatRadioModule } from '@angular/material/radio';
import { MatSelectModule } from '@angular/material/select';
import { FormLevelErrorStateMatcher } from '#web/shared/forms/form-level-error-state-matcher';
import { CalendarHeaderDirective } from '#web/shared/inputs/calendar-header/calendar-header.directive';
import { type FilterForm, type FilterMode, maxValue, recentUnits } from '../forms/filter-form';
import type { PreferencesForms } from '../forms/preferences-forms';

/** Edits a default position filter and, for the dashboard, the two last-reception thresholds. */
@Component({
  selector: 'quillmark-dashboard-preferences',
  imports: [
    CalendarHeaderDirective,
    MatDatepickerModule,
    MatInputModule,
    MatRadioModule,
    MatSelectModule,
    ReactiveFormsModule,
  ],
  providers: [{ provide: ErrorStateMatcher, useClass: FormLevelErrorStateMatcher }],
  templateUrl: './dashboard-preferences.component.html',
  styleUrl: './dashboard-preferences.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DashboardPreferencesComponent {
  readonly preferencesForm = input.required<FilterForm>();
  /**
   * Undefined where a filter is edited without the thresholds.
   */
  readonly lastReceptionForm = input<PreferencesForms['lastReceptionForm']>();

  protected readonly maxValue = maxValue;
  /**
   * Pairs such as ['d', 'Days']: the code that the record stores comes first, its label second.
   */
  protected readonly units = Object.entries(recentUnits);
  /**
   * Reports an error as soon as the control is invalid, without waiting for it to be touched. A
   * missing control counts as free of errors.
   */
  protected readonly whileInvalid: ErrorStateMatcher = { isErrorState: (control) => control?.invalid ?? false };
  /**
   * The names must match the controls of lastReceptionForm.
   */
  protected readonly thresholds = [
    { name: 'lastReceptionSmallXDays', label: 'Last Reception Less Than X Days' },
    { name: 'lastReceptionBigXDays', label: 'Last Reception More Than X Days' },
  ];

  protected onFilterSelected(mode: FilterMode): void {
    const { filterMode } = this.preferencesForm().controls;
    // Choosing the current mode again must not make the form dirty, or it would be treated as an
    // edit.
    if (mode === filterMode.value) return;
    filterMode.setValue(mode);
    // setValue from code leaves the dirty flag alone. Without this line PreferencesForms would not
    // recognise the new mode as an edit and would drop it when a stored record arrives.
    filterMode.markAsDirty();
  }
}
