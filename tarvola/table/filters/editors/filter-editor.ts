/*
 * Gives the editors a common contract: the value comes in as an input, and changes leave as events
 * without altering it here.
 */
import { Directive, input, output } from '@angular/core';

@Directive()
export abstract class FilterEditor<Value> {
  readonly title = input.required<string>();
  readonly value = input<Value>();

  readonly valueChange = output<Value | undefined>();
}

/** An editor that the panel opens and closes. */
@Directive()
export abstract class ExpandableFilterEditor<Value> extends FilterEditor<Value> {
  readonly expanded = input.required<boolean>();

  readonly toggled = output();
}
