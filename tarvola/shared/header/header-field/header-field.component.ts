/*
 * Lets the user edit one value and hands each choice to the caller by two ways: first into the
 * caller's form control, then through `valueChange`. Choices that end the editing also emit
 * `isClosedChange`. Chips are gathered in a signal of their own, which both narrows the options on
 * offer and supplies the list that is written.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatChipsModule } from '@angular/material/chips';
import { MatDatepickerModule, MatDatepicker } from '@angular/material/datepicker';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatListModule } from '@angular/material/list';
import { MatRadioModule } from '@angular/material/radio';
import { MatSelectModule } from '@angular/material/select';
import type { MatOptionSelectionChange } from '@angular/material/core';
import type { DateTime } from 'luxon';
import { CalendarHeaderDirective } from '../../inputs/calendar-header/calendar-header.directive';

export interface HeaderFieldOption {
  label: string;
  value: unknown;
}

export type HeaderFieldType = 'list' | 'select' | 'multi' | 'autocomplete' | 'chips' | 'radio' | 'number' | 'date';

/** One editor inside a header item. It writes into the caller's control; the date kind writes Luxon dates. */
@Component({
  selector: 'quillmark-header-field',
  imports: [
    CalendarHeaderDirective,
    MatAutocompleteModule,
    MatChipsModule,
    MatDatepickerModule,
    MatIconModule,
    MatInputModule,
    MatListModule,
    MatRadioModule,
    MatSelectModule,
    ReactiveFormsModule,
  ],
  templateUrl: './header-field.component.html',
  styleUrl: './header-field.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderFieldComponent {
  readonly label = input<string>();
  readonly type = input<HeaderFieldType>();
  readonly min = input<number>();
  readonly max = input<number>();
  readonly minDate = input<DateTime | string | null>();
  readonly maxDate = input<DateTime | string | null>();
  readonly options = input<readonly HeaderFieldOption[]>([]);
  readonly control = input.required<FormControl>();
  /** Only a trigger: each change makes the autocomplete box show the control's value again. */
  readonly value = input<unknown>();
  /** Unused here; it lets callers write `[(isClosed)]`. */
  readonly isClosed = input<boolean>();

  readonly valueChange = output<unknown>();
  /** True after a choice that ends the editing. */
  readonly isClosedChange = output<boolean>();

  /**
   * Kept apart from the caller's `control`: this class fills it from there but never copies it
   * back, so text typed into it is not taken for a choice.
   */
  protected readonly inputFormControl = new FormControl<unknown>(null);
  protected readonly chipsOptions = signal<unknown[]>([]);
  /**
   * Takes chosen chips off the offer. `includes` compares objects by identity, so object values
   * must be the very instances that the options hold.
   */
  protected readonly filteredOptions = computed(() =>
    this.options().filter((option) => !this.chipsOptions().includes(option.value)),
  );
  protected readonly testId = computed(() => `header-field-${this.label() ?? ''}`);

  private readonly calendar = viewChild(MatDatepicker);

  constructor() {
    effect(() => {
      // Read only to make the effect depend on it; the result is not needed. A different `control`
      // reruns the effect too.
      this.value();
      const control = this.control();
      untracked(() => this.inputFormControl.setValue(control.value));
    });
  }

  setFocusDatePicker(): void {
    this.calendar()?.open();
  }

  /**
   * Compares as text, so a control holding "2" still finds the option whose value is 2. Without a
   * match the value shows as itself, 7 as "7", and null as nothing. The arrow function keeps
   * `this` when it is passed on as a bare function.
   */
  protected readonly displayFn = (value: unknown): string =>
    this.options().find((option) => String(option.value) === String(value))?.label ?? String(value ?? '');

  protected readonly showNothing = (): string => '';

  /**
   * The value is written and reported before the closing is, so whoever reacts to the closing
   * finds the control up to date.
   */
  protected onSelectItem(value: unknown): void {
    this.optionSelected(value);
    this.isClosedChange.emit(true);
  }

  /** Unlike the drop-down's own change event, this also reports a click on the option that is already chosen. */
  protected onDropDownOption({ isUserInput, source }: MatOptionSelectionChange<unknown>): void {
    // When another option is chosen, the old one reports its deselection as well, with
    // `isUserInput` false. Without this test the old value would be written too.
    if (isUserInput) {
      this.onSelectItem(source.value);
    }
  }

  protected optionSelected(value: unknown): void {
    this.write(value);
    this.valueChange.emit(value);
  }

  protected chipOptionSelected(value: unknown): void {
    this.chipsOptions.update((values) => [...values, value]);
    this.write(this.chipsOptions());
    // The control gets the whole list, listeners only the new chip: choosing 2 after 1 writes [1,
    // 2] and reports 2.
    this.valueChange.emit(value);
  }

  protected removeChip(value: unknown): void {
    // Builds a new array, as a signal notifies its readers only when the reference changes.
    this.chipsOptions.update((values) => values.filter((other) => other !== value));
    this.write(this.chipsOptions());
  }

  private write(value: unknown): void {
    // `setValue` from code leaves a control pristine. Marking it first lets listeners to the value
    // change already see it dirty.
    this.control().markAsDirty();
    this.control().setValue(value);
  }
}
