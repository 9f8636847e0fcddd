/*
 * Holds what the dashboard tables have in common. A subclass supplies its config and loading
 * state, and the base adds paging, search, sorting, selection and row actions. Records and their
 * ids come in as inputs. Ticks already in the tree become the table's initial selection, and a
 * single selection in the table moves the map. Row actions and the sidebar lead on to the
 * positions, map or detail pages with the chosen items.
 */
import { computed, Directive, effect, inject, input, linkedSignal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { clamp } from '#common/clamp';
import type { AnimalDashboardDto, CollarDashboardDto } from '#common/records/items/dashboard';
import { MobileService } from '#web/core/services/mobile.service';
import { ItemColumnsService } from '#web/item-pages/lists/shared/item-columns.service';
import { syncTreeSelectionFromDatatable } from '#web/item-pages/lists/shared/tree-ticks';
import type { FilterKind } from '#web/items/filters/saved-filters';
import { ItemService } from '#web/items/item/item.service';
import { intersectIds } from '#web/items/selection/item-id-set-helpers';
import { MultiItemActionService } from '#web/items/selection/multi-item-action.service';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { DashboardService } from '#web/items/user/dashboard.service';
import { itemColumns } from '#web/items/widgets/item-columns';
import { MapService } from '#web/map/library/map.service';
import { Translator } from '#web/shared/format/translator';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig, DatatableRowAction } from '#web/table/config/datatable-config';
import { TableSelectionService } from '#web/table/selection/table-selection.service';

export type DashboardRecord = CollarDashboardDto & AnimalDashboardDto;

/**
 * The tuple also gives onSidebarAction its parameter type. A name added here needs a branch there,
 * since what is neither 'viewDetails' nor 'showData' ends up on the map.
 */
const multiSelectActions = ['showData', 'showOnMap', 'viewDetails'] as const;

/** What the filter chips and a table with its usual columns need beside the map. */
const widthBesideMapPx = 908;

/**
 * The cell shows an age, which changes as time passes, so the hover text gives the UTC time and
 * the export goes back to the translator of the shared column that is spread in here.
 */
export const receptionAgeColumn: DatatableColumn<DashboardRecord> = {
  ...itemColumns.lastReception,
  translator: (row) => Translator.formatDateDistance(row.lastReception),
  csvTranslator: itemColumns.lastReception.translator,
  cellHoverText: (row) => Translator.utcDate(row.lastReception),
};

/** A dashboard's table, with the map beside it or, while rows are ticked, the actions on them. */
@Directive()
export abstract class ItemsDashboard {
  readonly data = input.required<readonly DashboardRecord[]>();
  /**
   * Limits the inherited ticks to items that the dashboard's filter has let through.
   */
  readonly dataIds = input.required<readonly number[]>();
  /** The label of the filter that selected the records. */
  readonly dashboardfilter = input('');

  /**
   * A subclass sets this after the base constructor has run, so the base may read it only lazily,
   * as datatableConfig does.
   */
  protected abstract readonly config: DatatableConfig<DashboardRecord>;
  protected abstract readonly isLoading: () => boolean;

  protected readonly columns = inject(ItemColumnsService);
  protected readonly dashboardService = inject(DashboardService);
  protected readonly tableSelection = inject(TableSelectionService);
  protected readonly isNarrow = inject(MobileService).isOn;
  private readonly router = inject(Router);
  private readonly itemService = inject(ItemService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly multiItemActions = inject(MultiItemActionService);

  /** Half of the window, or down to a third where the table would not fit into the rest. */
  protected readonly initialMapPercent = clamp(100 - (100 * widthBesideMapPx) / window.innerWidth, 33, 50);
  protected readonly multiSelectActions = multiSelectActions;
  /** Another filter starts with its first page. */
  protected readonly pageIndex = linkedSignal({ source: this.dashboardfilter, computation: () => 0 });
  protected readonly selectedCount = computed(() => this.itemService.getTableSelected(this.kind).length);

  /**
   * The subclass config is spread first, so the settings below win over keys of the same name. The
   * tree's ticks are read untracked because they are just a starting point: ticking a row later
   * must not rebuild the whole config.
   */
  protected readonly datatableConfig = computed((): DatatableConfig<DashboardRecord> => ({
    ...this.config,
    pagination: { internal: true },
    search: { internal: true },
    sort: { internal: true, initial: { column: 'lastReception', direction: 'desc' } },
    select: { key: 'id', initial: untracked(() => this.inheritedTreeSelection()), disableSortInitialToTop: true },
    // Rows are identified by id, so reloaded records with the same ids keep their rendered rows.
    trackBy: (_index, { id }) => id,
    rowActions: this.rowActions(),
  }));

  constructor(protected readonly kind: FilterKind) {
    // What the page before left ticked must not hide the map.
    this.tableSelection.deselectAll();
    syncTreeSelectionFromDatatable(kind);
    const mapService = inject(MapService);
    // Follows the single selection alone. Signals that the map service may read are kept out by
    // untracked, so they cannot trigger another zoom. The effect also runs once at the start, when
    // an undefined selection resets the zoom. Comparing with undefined lets an id of 0 still count
    // as a selection.
    effect(() => {
      const id = this.tableSelection.singleSelectionSignal();
      untracked(() => (id === undefined ? mapService.resetZoom() : mapService.zoomToItem(Number(id))));
    });
  }

  /**
   * Acts on the ticked rows of this kind: 'showData' leads to 'positions', 'showOnMap' to 'map',
   * and the details have a call of their own.
   */
  protected onSidebarAction(action: (typeof multiSelectActions)[number]): void {
    if (action === 'viewDetails') this.multiItemActions.navigateToDetails(this.kind);
    else this.multiItemActions.navigateTo(this.kind, action === 'showData' ? 'positions' : 'map');
  }

  /**
   * Drops ticks on items that this dashboard does not list. With 3, 7 and 9 ticked in the tree and
   * 7, 9 and 12 in dataIds, 7 and 9 remain.
   */
  private inheritedTreeSelection(): number[] {
    return intersectIds(this.treeSelection.selectedIdsFor(this.kind), this.dataIds());
  }

  private rowActions(): DatatableRowAction<DashboardRecord>[] {
    // Takes a path and returns the click handler for it, so both row actions below share the same
    // steps.
    const showOn =
      (path: string) =>
      ({ id }: DashboardRecord) => {
        // Replaces the tree's whole selection with this one item. Selection and tab are set before
        // the navigation, so the page that opens finds them in place.
        this.treeSelection.setSelection([id]);
        this.treeSelection.selectTab(this.kind);
        void this.router.navigateByUrl(path);
      };
    return [
      { label: 'Show data', matIcon: 'table_chart', onClick: showOn('/positions') },
      { label: 'Show on map', matIcon: 'map', onClick: showOn('/map') },
      {
        label: 'View details',
        matIcon: 'view_compact_alt',
        // The details page receives the id through the navigation state, so this action leaves the
        // tree's selection alone.
        onClick: ({ id }) =>
          void this.router.navigateByUrl(ItemTypeHelper.toRoute(this.kind), { state: { initialSelection: [id] } }),
      },
    ];
  }
}
