import { Injectable, signal } from '@angular/core';

/**
 * A check list that edits several items at once: a selected row applies to all of them, an indeterminate one to some.
 * Each dialog provides its own.
 */
@Injectable()
export class ChecklistSelectionService<Id = number> {
  readonly selection = signal<ReadonlySet<Id>>(new Set());
  readonly indeterminate = signal<ReadonlySet<Id>>(new Set());
  readonly initSelection = signal<ReadonlySet<Id>>(new Set());
  readonly initIndeterminate = signal<ReadonlySet<Id>>(new Set());

  /** Fills the list; later changes are measured against this state. */
  updateSelection(selectedIds: readonly Id[], indeterminateIds: readonly Id[]): void {
    this.selection.set(new Set(selectedIds));
    this.initSelection.set(this.selection());
    this.indeterminate.set(new Set(indeterminateIds));
    this.initIndeterminate.set(this.indeterminate());
  }

  toggleCheckbox(id: Id): void {
    this.selection.update((ids) => ids.symmetricDifference(new Set([id])));
    this.indeterminate.update((ids) => ids.difference(new Set([id])));
  }

  deselectAll(): void {
    this.selection.set(new Set());
    this.indeterminate.set(new Set());
  }

  isSelected(id: Id): boolean {
    return this.selection().has(id);
  }

  isIndeterminate(id: Id): boolean {
    return this.indeterminate().has(id);
  }

  getDeleted(): Id[] {
    return [...this.initSelection()].filter((id) => !this.isSelected(id));
  }

  /** The rows that now apply to all items and did not before. */
  getAdded(): Id[] {
    return [...this.selection()].filter(
      (id) => !this.initSelection().has(id) || (this.initIndeterminate().has(id) && !this.isIndeterminate(id)),
    );
  }

  isChecklistUpdated(): boolean {
    return (
      this.indeterminate().size !== this.initIndeterminate().size ||
      this.getDeleted().length > 0 ||
      this.getAdded().length > 0
    );
  }
}
