/*
 * Lets subclasses share one drop-down template by supplying the options and, where needed,
 * overriding two flags.
 */
import { Directive } from '@angular/core';
import { FilterBaseComponent } from '../base/filter-base.component';
import type { FilterOption } from '../filter-option-lists';

/** A filter whose body is one drop-down. */
@Directive()
export abstract class SelectFilter extends FilterBaseComponent {
  /**
   * The `boolean` annotation matters: a bare readonly `false` would have that literal type, and no
   * subclass could override it with `true`.
   */
  protected readonly isMultiple: boolean = false;
  protected readonly hasSwitch: boolean = true;

  protected abstract options(): readonly FilterOption[];
}
