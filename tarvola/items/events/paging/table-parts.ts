/*
 * Supplies the configuration and header buttons that event tables share. The configuration takes
 * the filters made elsewhere, and the buttons get their state from signals through callbacks, so
 * they follow the count, the window width and the chosen tab without being built again.
 */
import { inject, type Signal } from '@angular/core';
import type { AnyEventDto } from '#common/records/events/any-event';
import { MobileService } from '#web/core/services/mobile.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableHeaderIconButton } from '#web/table/config/datatable-config';
import type { DatatableFilterConfig } from '#web/table/filters/datatable-filter';
import { MobileCollarsSelectionComponent } from '../../tree/mobile-collars-selection/mobile-collars-selection.component';
import { TreeSelectionService } from '../../tree/tree-selection.service';
import type { EventFilter } from '../filters/request-filters';

/** What all tables of events and positions have in common. */
export function pagedTableConfig(filters: readonly EventFilter[], filterWidth?: number) {
  const filter: DatatableFilterConfig<AnyEventDto> = {
    filters,
    position: 'right',
    width: filterWidth,
    hasApplyButton: true,
    saveStateInSession: true,
  };
  return { compact: true, select: { doMultiHighlight: true }, filter };
}

export function exportButton(count: Signal<number>, onClick: () => void): DatatableHeaderIconButton {
  // Written as a negated comparison so that a count that is not a number disables the button as
  // well as 0 does.
  return { icon: 'file_download', hoverText: 'Export', isDisabled: () => !(count() > 0), onClick };
}

/** Stands in for the item tree in a narrow window. */
export function injectSelectionButton(
  type: 'events' | 'trap-events',
  { hideAnimal = false } = {},
): DatatableHeaderIconButton {
  // These calls need an injection context, so the function must run while a component or service
  // is being created.
  const dialogService = inject(DialogService);
  const treeSelection = inject(TreeSelectionService);
  const isNarrow = inject(MobileService).isOn;
  return {
    id: 'list',
    icon: 'list',
    hoverText: 'Select Data',
    orderIndex: 0,
    doHide: () => !isNarrow(),
    // The tab is read at the click, so the dialog opens on the current one. Switching tabs inside
    // it is passed back to the tree selection.
    onClick: () =>
      dialogService.open(MobileCollarsSelectionComponent, {
        data: { type, hideAnimal, dialogTitle: 'Select Data', activeTabIndex: treeSelection.tabIndex() },
        afterOpened: (dialog) =>
          dialog.collarsAnimalsToggle.subscribe((change) => treeSelection.onMatTabChange(change)),
      }),
  };
}
