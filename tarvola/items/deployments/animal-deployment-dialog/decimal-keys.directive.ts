import { Directive, ElementRef, inject, input } from '@angular/core';

const editingKeys = ['Backspace', 'Delete', 'Home', 'End', 'ArrowLeft', 'ArrowRight', 'Tab'];

/** Lets only the keys of one decimal number into a text field. */
@Directive({
  selector: 'input[quillmarkDecimalKeys]',
  host: { autocomplete: 'off', '(keydown)': 'onKeydown($event)' },
})
export class DecimalKeysDirective {
  readonly quillmarkDecimalKeys = input.required<'signed' | 'unsigned'>();

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected onKeydown(event: KeyboardEvent): void {
    const { key } = event;
    if (event.ctrlKey || event.metaKey || editingKeys.includes(key) || /^\d$/.test(key)) return;
    const isAllowedOnce = key === '.' || (key === '-' && this.quillmarkDecimalKeys() === 'signed');
    if (!isAllowedOnce || this.field.value.includes(key)) event.preventDefault();
  }
}
