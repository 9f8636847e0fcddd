/*
 * Works out which rows a click highlights and writes them to the selection service, which holds
 * the highlight itself. Between clicks the controller keeps just two anchors: where a Shift range
 * to add starts, and where one to remove starts. Rows are compared by identity, so `order` has to
 * contain the same objects as the highlight.
 */
import { getNearestHighlightedRow, stretchBetween } from './ranges';
import type { RowId, TableSelectionService } from './table-selection.service';

export type Modifiers = Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>;

/** Turns plain, Ctrl and Shift clicks into a list of highlighted rows. */
export class MultiHighlightController<Row> {
  private selectionAnchor?: Row;
  private deselectionAnchor?: Row;

  constructor(private readonly selection: TableSelectionService<RowId, Row>) {}

  handleClick(row: Row, { shiftKey, ctrlKey, metaKey }: Modifiers, order: readonly Row[]): void {
    const isHighlighted = this.selection.highlightedRowsSet().has(row);
    if (shiftKey) {
      // Shift on a highlighted row removes a range. If that finds no stretch, the click falls back
      // to adding one, which also discards the stale deselection anchor.
      if (!isHighlighted || !this.removeRange(row, order)) this.addRange(row, order);
    } else if (!ctrlKey && !metaKey) {
      this.addOne(row, []);
    } else if (isHighlighted) {
      this.deselectionAnchor = row;
      // The row added last among those left becomes the new start; with none left the anchor is
      // undefined.
      this.selectionAnchor = this.remove([row]).at(-1);
    } else {
      this.addOne(row, this.selection.highlightedRows());
    }
  }

  resetAnchors(): void {
    this.selectionAnchor = undefined;
    this.deselectionAnchor = undefined;
  }

  private addOne(row: Row, kept: readonly Row[]): void {
    this.highlight([...kept, row], row);
    this.selectionAnchor = row;
    this.deselectionAnchor = undefined;
  }

  private addRange(row: Row, order: readonly Row[]): void {
    const highlighted = this.selection.highlightedRowsSet();
    const anchor = this.selectionAnchor;
    const isAnchorUsable = anchor !== undefined && highlighted.has(anchor) && order.includes(anchor);
    // An anchor that is no longer highlighted or listed is replaced by the nearest highlighted
    // row; with none of those, the range is the clicked row alone.
    const start = isAnchorUsable ? anchor : (getNearestHighlightedRow(row, order, highlighted) ?? row);
    // Existing rows come first in the Set, so they keep their places and the new ones follow in
    // table order.
    this.highlight([...new Set([...highlighted, ...stretchBetween(order, start, row)])], row);
    this.selectionAnchor = start;
    this.deselectionAnchor = undefined;
  }

  /** False when the anchor has left the table. */
  private removeRange(row: Row, order: readonly Row[]): boolean {
    // Without an earlier anchor the stretch is the clicked row alone, and that row anchors the
    // next removal.
    this.deselectionAnchor ??= row;
    const stretch = stretchBetween(order, this.deselectionAnchor, row);
    if (stretch.length === 0) return false;
    const remaining = this.remove(stretch);
    // An anchor inside the removed stretch is no longer highlighted, so the next range has to
    // start from a row that still is.
    if (this.selectionAnchor !== undefined && stretch.includes(this.selectionAnchor)) {
      this.selectionAnchor = getNearestHighlightedRow(row, order, new Set(remaining));
    }
    return true;
  }

  private remove(rows: readonly Row[]): Row[] {
    const removed = new Set(rows);
    const remaining = this.selection.highlightedRows().filter((row) => !removed.has(row));
    this.highlight(remaining, remaining.at(-1));
    return remaining;
  }

  private highlight(rows: Row[], current: Row | undefined): void {
    this.selection.highlightedRows.set(rows);
    this.selection.highlightedRow.set(current ?? null);
  }
}
