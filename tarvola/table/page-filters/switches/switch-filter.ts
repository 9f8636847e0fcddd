import { Directive } from '@angular/core';
import { FilterBaseComponent } from '../base/filter-base.component';

/** A filter without a body: its switch is its value. */
@Directive()
export abstract class SwitchFilter extends FilterBaseComponent {
  protected readonly tooltip: string = '';
}
