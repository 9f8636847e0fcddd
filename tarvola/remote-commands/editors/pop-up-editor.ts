import { Directive, effect, input, output, signal } from '@angular/core';
import type { DraftRule } from '../model/rule-map';

/** Base of the fields in a header's pop-up. They show what is stored, and are the user's while the pop-up is open. */
@Directive()
export abstract class PopUpEditor<Stored = DraftRule, Edit = Stored> {
  readonly stored = input.required<Stored>();
  readonly readonly = input(false);

  readonly edited = output<Edit>();

  private readonly isOpen = signal(false);

  constructor() {
    // A choice that was left half made, such as "Temporary" without dates, gives way to what is stored.
    effect(() => {
      if (!this.isOpen()) this.show(this.stored());
    });
  }

  protected onOpenChange(isOpen: boolean): void {
    if (!isOpen) this.apply();
    this.isOpen.set(isOpen);
  }

  protected abstract show(stored: Stored): void;

  /** For fields that only make a value together: hands over what was typed, now that the pop-up closes. */
  protected apply(): void {}
}
