import { Directive, effect, input, output, untracked } from '@angular/core';
import type { DraftRule } from '../../model/rule-map';

/** Base of the pop-up editors in a rule's title row. */
@Directive()
export abstract class RuleSetting<Rule = DraftRule> {
  readonly rule = input.required<Rule>();
  readonly readonly = input(false);

  /** The fields of the rule that were edited. */
  readonly edited = output<Rule>();

  private isOpen = false;

  constructor() {
    // An open pop-up keeps its choices: the stored rule cannot tell "Custom" of one day from "Daily".
    effect(() => {
      const rule = this.rule();
      if (!this.isOpen) untracked(() => this.show(rule));
    });
  }

  /** A choice that was left half made, such as "Temporary" without dates, gives way to what is stored. */
  protected onOpenChange(isOpen: boolean): void {
    this.isOpen = isOpen;
    if (!isOpen) this.show(this.rule());
  }

  /** Copies the rule into the form. */
  protected abstract show(rule: Rule): void;
}
