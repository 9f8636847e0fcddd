/*
 * Hands the form it receives from its parent to the template, together with the browser's current
 * offset; it saves nothing itself.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatRadioModule } from '@angular/material/radio';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';
import { DateTime } from 'luxon';
import { TimezonePickerComponent } from '#web/shared/inputs/timezone-picker/timezone-picker.component';
import type { PreferencesForms } from '../forms/preferences-forms';

/** Whether tables show local times, and in which zone. */
@Component({
  selector: 'quillmark-timezone-preferences',
  imports: [MatRadioModule, MatSlideToggleModule, ReactiveFormsModule, TimezonePickerComponent],
  templateUrl: './timezone-preferences.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TimezonePreferencesComponent {
  readonly timezonePreferencesForm = input.required<PreferencesForms['timezonePreferencesForm']>();

  /**
   * `ZZ` formats the offset, as in "+02:00". It is taken once, when the component is created, and
   * holds for that moment: a zone with summer time gives another value in winter.
   */
  protected readonly browserTimezone = DateTime.now().toFormat('ZZ');
}
