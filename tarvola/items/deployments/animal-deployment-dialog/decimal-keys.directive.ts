import { Directive, ElementRef, inject, input } from '@angular/core';

const editingKeys = ['Backspace', 'Delete', 'Home', 'End', 'ArrowLeft', 'ArrowRight', 'Tab'];

/** Lets only the keys of one decimal number into a text field. A comma enters the decimal point. */
@Directive({
  selector: 'input[quillmarkDecimalKeys]',
  host: { autocomplete: 'off', '(keydown)': 'onKeydown($event)' },
})
export class DecimalKeysDirective {
  readonly quillmarkDecimalKeys = input.required<'signed' | 'unsigned'>();

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected onKeydown(event: KeyboardEvent): void {
    const { field } = this;
    const key = event.key === ',' ? '.' : event.key;
    if (event.ctrlKey || event.metaKey || editingKeys.includes(key) || /^\d$/.test(key)) return;
    // What is selected gives way to the key.
    const start = field.selectionStart ?? 0;
    const end = field.selectionEnd ?? 0;
    const kept = field.value.slice(0, start) + field.value.slice(end);
    const isAllowedOnce = key === '.' || (key === '-' && this.quillmarkDecimalKeys() === 'signed');
    if (!isAllowedOnce || kept.includes(key)) {
      event.preventDefault();
    } else if (key !== event.key) {
      event.preventDefault();
      field.setRangeText(key, start, end, 'end');
      field.dispatchEvent(new Event('input', { bubbles: true }));
    }
  }
}
