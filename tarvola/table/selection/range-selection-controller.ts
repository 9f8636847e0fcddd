/*
 * Computes which further ids a checkbox click ticks or unticks; the caller applies the result.
 * Ticking and unticking have separate anchors, kept here between clicks, and a tick discards the
 * deselection anchor. A click without Shift yields no range and just sets the anchor for the next
 * one.
 */
import { nearestSelectedId, selectionRangeBetween } from './ranges';

/** Turns Shift-clicks on row checkboxes into ranges. */
export class RangeSelectionController<Id> {
  private lastRangeSelectionId?: Id;
  private lastRangeDeselectionId?: Id;

  /** The clicked box has already toggled its own id in `selectedIds`. */
  handleToggle(
    id: Id,
    shiftKey: boolean,
    checked: boolean,
    orderedIds: readonly Id[],
    selectedIds: readonly Id[],
  ): { toSelect: Id[]; toDeselect: Id[] } {
    const others = new Set(selectedIds);
    // With the clicked id left in, it would count as part of the selection, and `shiftAnchor`
    // could not tell that it lies outside.
    others.delete(id);
    return checked
      ? { toSelect: this.tick(id, shiftKey, orderedIds, others), toDeselect: [] }
      : { toSelect: [], toDeselect: this.untick(id, shiftKey, orderedIds, others) };
  }

  resetAnchors(): void {
    this.lastRangeSelectionId = undefined;
    this.lastRangeDeselectionId = undefined;
  }

  private tick(id: Id, shiftKey: boolean, orderedIds: readonly Id[], others: ReadonlySet<Id>): Id[] {
    // Read before the anchors change below, because `shiftAnchor` may fall back on the previous
    // `lastRangeSelectionId`.
    const anchor = shiftKey ? this.shiftAnchor(id, orderedIds, others) : undefined;
    this.lastRangeDeselectionId = undefined;
    this.lastRangeSelectionId = shiftKey ? (this.lastRangeSelectionId ?? id) : id;
    return selectionRangeBetween(orderedIds, anchor, id);
  }

  private untick(id: Id, shiftKey: boolean, orderedIds: readonly Id[], others: ReadonlySet<Id>): Id[] {
    const anchor = shiftKey ? this.lastRangeDeselectionId : undefined;
    // Shift keeps the first anchor: after unticking 5, Shift on 2 clears 2–5 and a further
    // Shift-click still measures from 5.
    this.lastRangeDeselectionId = anchor ?? id;
    if (id === this.lastRangeSelectionId) {
      this.lastRangeSelectionId = nearestSelectedId(orderedIds, id, others);
    }
    return selectionRangeBetween(orderedIds, anchor, id);
  }

  /** A click outside the selection reaches to its far end, which also fills the gaps in it. */
  private shiftAnchor(id: Id, orderedIds: readonly Id[], others: ReadonlySet<Id>): Id | undefined {
    const position = orderedIds.indexOf(id);
    const first = orderedIds.findIndex((candidate) => others.has(candidate));
    const last = orderedIds.findLastIndex((candidate) => others.has(candidate));
    if (position < 0 || first < 0) return this.lastRangeSelectionId;
    // With 3–7 ticked, a click on 1 takes 7 as its anchor and ticks 1–7.
    if (position < first) return orderedIds[last];
    if (position > last) return orderedIds[first];
    // The click fell in a gap: with 1, 2 and 9 ticked and 2 as the last anchor, Shift on 4 ticks
    // 2–4.
    return this.lastRangeSelectionId ?? orderedIds[first];
  }
}
