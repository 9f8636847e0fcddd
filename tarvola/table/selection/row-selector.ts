/*
 * Connects the clicks in a table body with the selection state that its rows show. Row clicks and
 * checkbox toggles are passed to the two controllers or straight to the injected service, and
 * `isInMultiSelect` and `isCurrent` read the outcome back from that service. Alongside, effects
 * tick the initial ids once, drop ids whose rows are gone, and reset the controllers' anchors when
 * nothing is ticked or highlighted.
 */
import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import type { CheckboxToggleEvent } from '../cells/checkbox/datatable-checkbox.component';
import type { DatatableSelectConfig } from '../config/datatable-config';
import { type Modifiers, MultiHighlightController } from './multi-highlight-controller';
import { RangeSelectionController } from './range-selection-controller';
import { getMultiSelectedId, getMultiSelectedIds, rowId } from './row-ids';
import { type RowId, TableSelectionService } from './table-selection.service';

/** Applies one table body's `select` record to the selection service. It is created in the body's injection context. */
export class RowSelector<Row> {
  private readonly service = inject(TableSelectionService);
  private readonly rangeSelectionController = new RangeSelectionController<RowId>();
  private readonly multiHighlightController = new MultiHighlightController(this.service);
  /**
   * A signal rather than a plain flag, so that `idsOnTop` is computed again once the initial ids
   * are ticked.
   */
  private readonly didApplyInitialSelection = signal(false);

  /** The ids whose rows go before all others. */
  readonly idsOnTop = computed(() => {
    const { initial, disableSortInitialToTop } = this.select();
    return this.didApplyInitialSelection() && !disableSortInitialToTop ? initial : undefined;
  });

  private readonly tickableIds = computed(() => new Set(getMultiSelectedIds(this.order(), this.select())));

  constructor(
    private readonly select: Signal<DatatableSelectConfig>,
    private readonly order: () => readonly Row[],
    isLoading: () => boolean,
  ) {
    effect(() => {
      const { initial } = this.select();
      // Untracked, so the effect depends on `select` alone and not on the flag that the call reads
      // and sets.
      untracked(() => this.applyInitialSelection(initial));
    });
    effect(() => {
      const { key, multi, outlastsRows } = this.select();
      // Without ticks, it is for the page to say how long a row's details stay open.
      if (!(key ?? multi) || outlastsRows?.()) return;
      // An empty list during loading says nothing about which rows are gone; dropping ids then
      // would lose the selection on a reload. An empty list after loading does clear it.
      const isWaitingForRows = this.order().length === 0 && isLoading();
      if (!isWaitingForRows) this.deselectAbsent();
    });
    effect(() => {
      // However the ticks were cleared, an old anchor must not remain: with nothing ticked, the
      // next Shift-click would start its range there.
      if (this.service.selectionLength() === 0) this.rangeSelectionController.resetAnchors();
    });
    effect(() => {
      if (this.service.highlightedRows().length === 0) this.multiHighlightController.resetAnchors();
    });
  }

  /** Drops what an earlier table left in the shared service. */
  initSelection(): void {
    // Has to run before the effect that ticks `initial`. Afterwards, clearing would wipe those
    // ticks, and they are not applied a second time.
    const { key, single, multi, doHighlight, doMultiHighlight, initialHighlight } = this.select();
    if (doMultiHighlight) {
      this.service.clearHighlight();
    } else if (doHighlight) {
      // The highlight is an object with just the key, such as `{ id: 7 }`, and not the row itself;
      // `isCurrent` finds the row by comparing ids.
      this.service.highlightedRow.set(key && initialHighlight !== undefined ? { [key]: initialHighlight } : null);
    } else {
      if (key || single) this.service.singleSelection.clear();
      if (key || multi) this.service.selection.clear();
    }
  }

  applyRowSelection(row: Row, modifiers: Modifiers): void {
    const select = this.select();
    if (select.canSelect?.() === false) return;
    if (select.doMultiHighlight) {
      this.multiHighlightController.handleClick(row, modifiers, this.order());
    } else if (select.doHighlight) {
      this.service.highlightedRow.set(row);
    } else {
      const singleId = rowId(row, select.key ?? select.single);
      const multiId = select.multi ? getMultiSelectedId(row, select) : undefined;
      if (singleId !== undefined) this.service.singleSelection.toggle(singleId);
      // The tick comes last because it settles the single selection again. With a shared `key` and
      // 4 ticked, a click on 5 makes 5 single, then two ticks clear that. In reverse order, the
      // toggle would undo the single selection that a first tick had just set.
      if (multiId !== undefined) this.service.toggleCheckbox(multiId);
    }
  }

  handleRangeCheckboxToggle({ selectionId, shiftKey, checked }: CheckboxToggleEvent): void {
    if (selectionId === undefined || this.select().canSelect?.() === false) return;
    const { toSelect, toDeselect } = this.rangeSelectionController.handleToggle(
      selectionId,
      shiftKey,
      checked,
      getMultiSelectedIds(this.order(), this.select()),
      this.service.selectionSignal(),
    );
    // A click without a range leaves both lists empty; calling the service anyway would make it
    // settle the single selection again.
    if (toSelect.length > 0) this.service.selectMultiple(toSelect);
    if (toDeselect.length > 0) this.service.deselectMultiple(toDeselect);
  }

  isInMultiSelect(row: Row): boolean {
    return this.service.isSelected(getMultiSelectedId(row, this.select()));
  }

  /** Whether the row is highlighted or the single selection, whichever the table uses. */
  isCurrent(row: Row): boolean {
    const { key, single, highlightKey, doHighlight, doMultiHighlight } = this.select();
    if (doMultiHighlight) return this.service.highlightedRowsSet().has(row);
    if (!doHighlight) return this.service.isSingleSelected(rowId(row, key ?? single ?? highlightKey));
    const highlighted = this.service.highlightedRow();
    const id = rowId(row, key);
    // Matching by id still finds the row when reloaded data brings new objects. The check for
    // undefined keeps rows without an id from matching a highlight that has none either.
    return highlighted === row || (id !== undefined && id === rowId(highlighted, key));
  }

  /** A row that has left the table would go on taking part in what is done to the selected ones. */
  private deselectAbsent(): void {
    // The single id becomes a list entry or nothing, and `??` keeps an id of 0. It may occur
    // twice, which does no harm when deleting from a set.
    const ids = [...this.service.selectionSignal(), this.service.singleSelectionSignal() ?? []].flat();
    const absentIds = ids.filter((id) => !this.tickableIds().has(id));
    // The reads above are tracked, so dropping ids runs the effect again; that run finds nothing
    // absent, the sets emit nothing, and it ends. The reads inside `drop` add no dependencies.
    untracked(() => this.service.drop(absentIds));
  }

  private applyInitialSelection(initial: readonly RowId[] | undefined): void {
    // An empty list does not use up the one turn, so ids that arrive later are still ticked. Once
    // ids have been applied, a changed `initial` ticks nothing more.
    if (initial?.length && !this.didApplyInitialSelection()) {
      this.service.selectMultiple(initial);
      this.didApplyInitialSelection.set(true);
    }
  }
}
