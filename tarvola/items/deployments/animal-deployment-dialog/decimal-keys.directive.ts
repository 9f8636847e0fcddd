import { Directive, ElementRef, inject, input } from '@angular/core';

const editingKeys = ['Backspace', 'Delete', 'Home', 'End', 'ArrowLeft', 'ArrowRight', 'Tab'];

/** Lets only the keys of one decimal number into a text field. */
@Directive({
  selector: 'input[quillmarkDecimalKeys]',
  host: { autocomplete: 'off', 'data-decimal': '', '(keydown)': 'onKeydown($event)' },
})
export class DecimalKeysDirective {
  readonly quillmarkDecimalKeys = input.required<'signed' | 'unsigned'>();

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected onKeydown(event: KeyboardEvent): void {
    const { field } = this;
    // The comma enters the decimal point.
    const key = event.key === ',' ? '.' : event.key;
    if (event.ctrlKey || event.metaKey || editingKeys.includes(key) || /^\d$/.test(key)) return;
    // What is selected gives way to the key.
    const kept = field.value.slice(0, field.selectionStart ?? 0) + field.value.slice(field.selectionEnd ?? 0);
    const isAllowedOnce = key === '.' || (key === '-' && this.quillmarkDecimalKeys() === 'signed');
    if (!isAllowedOnce || kept.includes(key)) event.preventDefault();
  }
}
