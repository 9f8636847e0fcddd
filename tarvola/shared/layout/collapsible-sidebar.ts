import { Directive, output, signal } from '@angular/core';

/** A panel at the left of a page that the user can fold away. */
@Directive()
export abstract class CollapsibleSidebar {
  /** True when the panel has just been hidden. */
  readonly sidebarToggle = output<boolean>();

  readonly isLeftSidebarHidden = signal(false);

  toggleLeftSidebarVisibility(): void {
    this.open(!this.isLeftSidebarHidden());
  }

  open(hidden: boolean): void {
    this.isLeftSidebarHidden.set(hidden);
    this.sidebarToggle.emit(hidden);
  }
}
