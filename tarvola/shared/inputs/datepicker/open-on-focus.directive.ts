import { Directive, input } from '@angular/core';

/** Opens the given calendar when its field gets the focus. */
@Directive({ selector: 'input[quillmarkOpenOnFocus]', host: { '(focus)': 'onFocus()' } })
export class OpenOnFocusDirective {
  readonly quillmarkOpenOnFocus = input.required<{ open(): void } | undefined>();

  /** A closing calendar hands the focus back to the field, which must not open it again. */
  private isFocusReturning = false;

  protected onFocus(): void {
    const calendar = this.isFocusReturning ? undefined : this.quillmarkOpenOnFocus();
    this.isFocusReturning = calendar !== undefined;
    calendar?.open();
  }
}
