import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { optionalNumber } from '#web/shared/forms/optional-number';

/** Shows a number in a field, but leaves a text that already means it, such as "-0" on the way to "-0.5". */
@Directive({ selector: 'input[tableNumber]' })
export class NumberFieldDirective {
  readonly tableNumber = input.required<number | undefined>();

  constructor() {
    const field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    effect(() => {
      if (optionalNumber(field.value) !== this.tableNumber()) field.value = String(this.tableNumber() ?? '');
    });
  }
}
