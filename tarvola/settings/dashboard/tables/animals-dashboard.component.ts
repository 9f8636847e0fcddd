/*
 * Supplies the animal version of the dashboard table: its loading state and its columns.
 * Everything else comes from `ItemsDashboard`, including the dashboard service and the column
 * builders used here, and the template is the generic `items-dashboard.html`.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { itemColumns, mortalityStatusHint } from '#web/items/widgets/item-columns';
import { MapPageComponent } from '#web/map-pages/map-page/map-page.component';
import { Translator } from '#web/shared/format/translator';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import { MultiSelectSidebarComponent } from '#web/shared/layout/multi-select-sidebar/multi-select-sidebar.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { type DashboardRecord, ItemsDashboard, receptionAgeColumn } from './items-dashboard';

@Component({
  selector: 'quillmark-animals-dashboard',
  imports: [DatatableComponent, LayoutWithSidebarComponent, MapPageComponent, MultiSelectSidebarComponent],
  templateUrl: './items-dashboard.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalsDashboardComponent extends ItemsDashboard {
  /**
   * Field initialisers run after the base constructor, so `dashboardService` and `columns` from
   * the base class can be used here and below.
   */
  protected readonly isLoading = this.dashboardService.isAnimalLoading;

  /**
   * The order of the array and the column ids are independent: colour has id 2 but stands seventh,
   * after the current collar. Each shared definition is spread into a new object with `columnId`
   * last, so the id given here wins over any in the definition and the shared object stays
   * unchanged. When adding a column, pick an id that is not yet in the list.
   */
  protected readonly config: DatatableConfig<DashboardRecord> = {
    uniqueId: 'animals_tarvola_dashboard',
    title: 'Active Animals',
    columns: [
      { ...itemColumns.tickBox, columnId: 0 },
      { ...itemColumns.animalName, columnId: 1 },
      { ...itemColumns.description, columnId: 3 },
      { ...itemColumns.personalNotes, columnId: 4 },
      { ...itemColumns.sex, columnId: 5 },
      { ...this.columns.currentCollar, columnId: 6 },
      { ...this.columns.color('animal', 'color'), columnId: 2 },
      { ...receptionAgeColumn, columnId: 7 },
      {
        columnId: 14,
        fieldName: 'lastPosMortStatus',
        headerName: 'Status',
        headerHoverText: mortalityStatusHint,
        translator: Translator.animalMortalityStatus,
      },
    ],
  };

  /**
   * Tells the base class which kind of item this table shows.
   */
  constructor() {
    super('animal');
  }
}
