import { Injectable, signal, untracked } from '@angular/core';

export const sameList = (first: readonly number[], second: readonly number[]) =>
  first.length === second.length && first.every((id, index) => id === second[index]);

/** The ids of the selected items of all kinds, for code that the items themselves come from. */
@Injectable({ providedIn: 'root' })
export class SelectedIds {
  private readonly selected = signal<readonly number[]>([], { equal: sameList });

  /** In the order in which they were selected. */
  readonly all = this.selected.asReadonly();

  set(ids: readonly number[]): void {
    this.selected.set([...new Set(ids)]);
  }

  add(ids: readonly number[]): void {
    this.set([...untracked(this.selected), ...ids]);
  }
}
