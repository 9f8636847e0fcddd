import { computed, Injectable, signal } from '@angular/core';
import { SelectionSet } from './selection-set';

export type RowId = number | string;

/** Which rows are selected or highlighted. One instance serves all tables, unless a page provides its own. */
@Injectable({ providedIn: 'root' })
export class TableSelectionService<Id extends RowId = RowId, Row = unknown> {
  readonly selection = new SelectionSet<Id>('multiple');
  readonly singleSelection = new SelectionSet<Id>('single');

  readonly selectionSignal = signal<Id[]>([]);
  readonly singleSelectionSignal = signal<Id | undefined>(undefined);
  readonly selectionLength = computed(() => this.selectionSignal().length);
  readonly hasSingle = computed(() => Boolean(this.singleSelectionSignal()));
  readonly hasMultiple = computed(() => this.selectionLength() > 1);

  /** In a table that highlights several rows, the one touched last. */
  readonly highlightedRow = signal<Row | null>(null);
  readonly highlightedRows = signal<Row[]>([]);
  readonly highlightedRowsSet = computed(() => new Set(this.highlightedRows()));

  private readonly selectedIds = computed(() => new Set(this.selectionSignal()));

  constructor() {
    this.selection.changed.subscribe(() => this.selectionSignal.set(this.selection.selected));
    this.singleSelection.changed.subscribe(() => this.singleSelectionSignal.set(this.singleSelection.selected[0]));
  }

  toggleCheckbox(id: Id): void {
    this.selection.toggle(id);
    this.updateSingleSelection();
  }

  selectMultiple(ids: readonly Id[]): void {
    this.selection.selectAll(ids);
    this.updateSingleSelection();
  }

  deselectMultiple(ids: readonly Id[]): void {
    this.selection.deselectAll(ids);
    this.updateSingleSelection();
  }

  /** For rows that are gone: the details of another row stay open, and none take the place of those that close. */
  drop(ids: readonly Id[]): void {
    const hadSingle = this.hasSingle();
    const tickCount = this.selectionLength();
    this.singleSelection.deselectAll(ids);
    this.selection.deselectAll(ids);
    if (!hadSingle && this.selectionLength() < tickCount) this.updateSingleSelection();
  }

  clearSelection(): void {
    this.selection.clear();
    this.singleSelection.clear();
  }

  clearHighlight(): void {
    this.highlightedRow.set(null);
    this.highlightedRows.set([]);
  }

  deselectAll(): void {
    this.clearSelection();
    this.clearHighlight();
  }

  isSelected(id: Id | undefined): boolean {
    return id !== undefined && this.selectedIds().has(id);
  }

  isSingleSelected(id: Id | undefined): boolean {
    return id !== undefined && this.singleSelectionSignal() === id;
  }

  /** A table has a current row exactly while one row is ticked. */
  updateSingleSelection(): void {
    const ids = this.selection.selected;
    if (ids.length === 1) {
      this.singleSelection.select(ids[0]);
    } else {
      this.singleSelection.clear();
    }
  }
}
