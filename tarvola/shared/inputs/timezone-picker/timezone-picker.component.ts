/*
 * The caller's form control holds both the typed text and the chosen name, so the component keeps
 * no copy of its own. `text` follows the control, `filteredOptions` follows `text`, and `write`
 * puts a name back into the control, which starts the same round again. The trigger tells whether
 * Enter belongs to the autocomplete or to this component.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';
import { startWith, switchMap } from 'rxjs';
import { getSupportedTimezones } from '../../dates/timezones';
import { containing } from '../../format/containing';

/** Chooses a time-zone name with type-ahead. */
@Component({
  selector: 'quillmark-timezone-picker',
  imports: [
    MatAutocompleteModule,
    MatButtonModule,
    MatIconModule,
    MatInputModule,
    MatTooltipModule,
    ReactiveFormsModule,
  ],
  templateUrl: './timezone-picker.component.html',
  host: { class: 'row' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TimezonePickerComponent {
  readonly control = input.required<FormControl<string | null | undefined>>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });

  private readonly names = getSupportedTimezones().map((zone) => zone.name);
  private readonly trigger = viewChild.required(MatAutocompleteTrigger);

  /**
   * `valueChanges` reports later changes only, so `startWith` supplies the present value.
   * `switchMap` drops the old control when the caller passes another one.
   */
  protected readonly text = toSignal(
    toObservable(this.control).pipe(switchMap((control) => control.valueChanges.pipe(startWith(control.value)))),
  );

  protected readonly filteredOptions = computed(() => this.names.filter(containing(this.text() ?? '')));

  constructor() {
    effect(() => {
      const control = this.control();
      const disabled = this.disabled();
      // The input decides the control's state, so a control that arrives disabled is enabled
      // unless `disabled` is set. Both calls notify subscribers at once; `untracked` keeps signals
      // read there from becoming dependencies of this effect.
      untracked(() => (disabled ? control.disable() : control.enable()));
    });
  }

  /** Enter takes the first suggestion, unless the user has moved to another one. */
  protected selectOption(event: Event): void {
    const trigger = this.trigger();
    if (event.defaultPrevented || (trigger.panelOpen && trigger.activeOption)) {
      return;
    }
    // Keeps Enter from submitting a surrounding form, even when nothing matches.
    event.preventDefault();
    const [first] = this.filteredOptions();
    if (first) {
      this.write(first);
      trigger.closePanel();
    }
  }

  protected write(name: string): void {
    // `setValue` from code does not mark a control as dirty. Marking it first means that
    // subscribers to the value already see it as changed by the user.
    this.control().markAsDirty();
    this.control().setValue(name);
  }
}
