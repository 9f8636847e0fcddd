import { Subject } from 'rxjs';

/** Ids in the order they were added. The list operations exist because a large selection overflows a call's arguments. */
export class SelectionSet<Id> {
  /** Emits once, synchronously, for each call that changed the set. */
  readonly changed = new Subject<void>();

  private readonly ids = new Set<Id>();

  constructor(private readonly mode: 'multiple' | 'single') {}

  get selected(): Id[] {
    return [...this.ids];
  }

  isSelected(id: Id): boolean {
    return this.ids.has(id);
  }

  select(...ids: Id[]): void {
    this.selectAll(ids);
  }

  deselect(...ids: Id[]): void {
    this.deselectAll(ids);
  }

  selectAll(ids: readonly Id[]): void {
    if (this.mode === 'single' && ids.length > 1) throw new Error('A single selection takes only one id');
    if (ids.every((id) => this.ids.has(id))) return;
    if (this.mode === 'single') this.ids.clear();
    for (const id of ids) this.ids.add(id);
    this.changed.next();
  }

  deselectAll(ids: readonly Id[]): void {
    const size = this.ids.size;
    for (const id of ids) this.ids.delete(id);
    if (this.ids.size < size) this.changed.next();
  }

  toggle(id: Id): void {
    if (this.ids.has(id)) {
      this.deselect(id);
    } else {
      this.select(id);
    }
  }

  clear(): void {
    this.deselectAll(this.selected);
  }
}
