import { afterRenderEffect, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';
import type { MemberTarget } from '#common/channel/item-help-generic';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { isSameIdSet } from '#web/items/selection/item-id-set-helpers';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import type { DatatableSelectConfig } from '#web/table/config/datatable-config';
import { TableSelectionService } from '#web/table/selection/table-selection.service';

/** Makes the ticked rows the item selection of their kind, for as long as the calling component lives. */
export function syncTreeSelectionFromDatatable(kind: MemberTarget, isListed: (id: number) => boolean): void {
  const ticks = inject(TableSelectionService).selectionSignal;
  const treeSelection = inject(TreeSelectionService);
  // After rendering: until the table has started, the ticks are still those of the page before.
  afterRenderEffect(() => {
    const ticked = ticks().map(Number);
    untracked(() => {
      const ids = ticked.filter(isListed);
      if (!isSameIdSet(ids, treeSelection.selectedIdsFor(kind))) treeSelection.setSelectionFor(kind, ids);
    });
  });
}

/**
 * The selection of a list that starts with the ids it was sent, else with the item selection, and then leads it. Their rows
 * come first: what the list's actions are about must be in sight.
 */
export function selectionSharedWithTree(kind: MemberTarget): DatatableSelectConfig {
  const { byId } = inject(ItemEntityServices).of(kind);
  syncTreeSelectionFromDatatable(kind, (id) => byId().has(id));
  const initialSelection: unknown = inject(Router).currentNavigation()?.extras.state?.['initialSelection'];
  const initial = Array.isArray(initialSelection)
    ? initialSelection.map(Number)
    : inject(TreeSelectionService).selectedIdsFor(kind);
  return { key: 'id', initial };
}
