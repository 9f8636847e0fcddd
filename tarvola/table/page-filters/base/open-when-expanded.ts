import { effect, type Signal } from '@angular/core';
import { MatSelect } from '@angular/material/select';
import { afterDrawing } from '../../filter-controls/after-drawing';

/** Saves a click: the list opens as soon as its filter shows. */
export function openWhenExpanded(isExpanded: Signal<boolean>, select: Signal<MatSelect>): void {
  const later = afterDrawing();
  effect(() => {
    if (!isExpanded()) return;
    later(() => {
      select().focus();
      select().open();
    });
  });
}
