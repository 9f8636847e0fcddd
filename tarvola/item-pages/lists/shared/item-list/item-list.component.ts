/*
 * Lays out a table of items with a side bar that depends on the selection. The page passes in the
 * table configuration and its ticked items, whose kind picks the cached collection to show. From
 * the table's selection the computed signals derive either one id for the details template or the
 * state for acting on several rows, and the single id takes precedence. A click on a row matters
 * here just in a narrow window, where no side bar is shown and the router opens the item instead.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, contentChild, inject, input, TemplateRef } from '@angular/core';
import { Router } from '@angular/router';
import type { AnyItemDto } from '#common/records/items/any-item';
import { MobileService } from '#web/core/services/mobile.service';
import { loadOrder } from '#web/items/cache/data-changes.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { MovebankService } from '#web/items/movebank/movebank.service';
import { DashboardService } from '#web/items/user/dashboard.service';
import { EsriService } from '#web/map/esri/esri.service';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import { MultiSelectSidebarComponent } from '#web/shared/layout/multi-select-sidebar/multi-select-sidebar.component';
import { SideBarService } from '#web/shared/layout/side-bar.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import type { TickedItems } from '../../multi-select/ticked-items';

/**
 * All cached items of a kind as a table, beside the details of one row or the actions on several. The details come as
 * `<ng-template #details let-id>`; a narrow window opens the item's own page instead.
 */
@Component({
  selector: 'quillmark-item-list',
  imports: [DatatableComponent, LayoutWithSidebarComponent, MultiSelectSidebarComponent, NgTemplateOutlet],
  templateUrl: './item-list.component.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ItemListComponent {
  readonly datatableConfig = input.required<DatatableConfig<AnyItemDto>>();
  readonly ticked = input.required<TickedItems>();

  private readonly router = inject(Router);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly tableSelection = inject(TableSelectionService);
  private readonly isNarrow = inject(MobileService).isOn;
  /** The dashboard's records stand in for the rows at first, and the columns look beyond them. */
  private readonly loads = [
    inject(DashboardService).isLoading,
    ...loadOrder.map((kind) => this.itemEntityServices.of(kind).isLoadingList),
    inject(AnimalSpeciesService).animalSpecies.isLoading,
    inject(MovebankService).account.isLoading,
    inject(EsriService).esri.isLoading,
  ];

  /**
   * Undefined when the page supplies no details template. Then no single id is derived, no side
   * bar opens for one row, and a click in a narrow window does not navigate.
   */
  protected readonly details = contentChild('details', { read: TemplateRef });
  protected readonly collection = computed(() => this.itemEntityServices.of(this.ticked().kind));
  /**
   * Stops at the first load still running. That is enough for the computed signal, since the
   * result cannot change before that one does.
   */
  protected readonly isLoading = computed(() => this.loads.some((isLoading) => isLoading()));
  /**
   * The selection is turned into a number to match the keys of the map. An id that the collection
   * does not hold, for example one not loaded yet, gives undefined, so the details template is not
   * given an id without an item.
   */
  protected readonly singleId = computed(() => {
    const id = Number(this.tableSelection.singleSelectionSignal());
    return this.details() && this.collection().byId().has(id) ? id : undefined;
  });
  /**
   * Needs at least two ticked items. A single tick without a details template therefore opens
   * nothing.
   */
  protected readonly hasMultipleSideBar = computed(
    () => this.singleId() === undefined && this.ticked().items().length > 1,
  );
  protected readonly hasSideBar = computed(
    () => !this.isNarrow() && (this.singleId() !== undefined || this.hasMultipleSideBar()),
  );

  constructor() {
    // What the page before left selected must not open the side bar.
    this.tableSelection.deselectAll();
    inject(SideBarService).isOn.set(true);
  }

  /**
   * In a wide window this does nothing, because the side bar follows the table's selection and not
   * the click.
   */
  protected onRowClicked({ id }: AnyItemDto): void {
    if (this.isNarrow() && this.details())
      void this.router.navigateByUrl(ItemTypeHelper.toRoute(this.ticked().kind, id));
  }
}
