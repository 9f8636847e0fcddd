import { afterRenderEffect, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';
import type { MemberTarget } from '#common/channel/item-help-generic';
import { isSameIdSet } from '#web/items/selection/item-id-set-helpers';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import type { DatatableSelectConfig } from '#web/table/config/datatable-config';
import { TableSelectionService } from '#web/table/selection/table-selection.service';

/** Makes the ticked rows the item selection of their kind, for as long as the calling component lives. */
export function syncTreeSelectionFromDatatable(kind: MemberTarget): void {
  const ticks = inject(TableSelectionService).selectionSignal;
  const treeSelection = inject(TreeSelectionService);
  // After rendering: until the table has started, the ticks are still those of the page before.
  afterRenderEffect(() => {
    const ids = ticks().map(Number);
    untracked(() => {
      if (!isSameIdSet(ids, treeSelection.selectedIdsFor(kind))) treeSelection.setSelectionFor(kind, ids);
    });
  });
}

/**
 * The selection of a list that starts with the ids it was sent, whose rows come first, else with the item selection, and
 * then leads that.
 */
export function selectionSharedWithTree(kind: MemberTarget): DatatableSelectConfig {
  syncTreeSelectionFromDatatable(kind);
  const navigation = inject(Router).currentNavigation();
  // The browser keeps what an entry of its history was sent. Going back to it sends nothing.
  const initialSelection: unknown =
    navigation?.trigger === 'imperative' && navigation.extras.state?.['initialSelection'];
  return Array.isArray(initialSelection)
    ? { key: 'id', initial: initialSelection.map(Number) }
    : { key: 'id', initial: inject(TreeSelectionService).selectedIdsFor(kind), disableSortInitialToTop: true };
}
