/*
 * Supplies the collar variant of the dashboard table: its columns, its CSV export and a header
 * button that starts a tour, gathered in one config object. The base class merges that object with
 * its own paging, sorting, selection and row actions. The constructor passes the kind 'collar',
 * which the base uses for selection and navigation, and starts the general tour where RoadService
 * does not report a desktop.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RoadService } from '#web/core/bridge/road.service';
import { itemColumns, mortalityStatusHint } from '#web/items/widgets/item-columns';
import { MapPageComponent } from '#web/map-pages/map-page/map-page.component';
import { Translator } from '#web/shared/format/translator';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import { MultiSelectSidebarComponent } from '#web/shared/layout/multi-select-sidebar/multi-select-sidebar.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TarvolaTourGuideService } from '#web/tours/tarvola-tour-guide.service';
import { type DashboardRecord, ItemsDashboard, receptionAgeColumn } from './items-dashboard';

@Component({
  selector: 'quillmark-collars-dashboard',
  imports: [DatatableComponent, LayoutWithSidebarComponent, MapPageComponent, MultiSelectSidebarComponent],
  templateUrl: './items-dashboard.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarsDashboardComponent extends ItemsDashboard {
  private readonly tours = inject(TarvolaTourGuideService);

  /**
   * Holds the function itself and not its result, so whoever calls it gets the current loading
   * state.
   */
  protected readonly isLoading = this.dashboardService.isCollarLoading;

  /**
   * The initialiser can read this.columns because the fields of the base class are set before
   * those of a subclass. Column ids are independent of the order in the array: the colour column
   * has 3 and stands before the name column with 2.
   */
  protected readonly config: DatatableConfig<DashboardRecord> = {
    uniqueId: 'dashboard_collar_tarvola',
    title: 'Active Collars',
    csvExport: true,
    headerIconButtons: [
      {
        id: 'dashboard-tourguide-button',
        icon: 'info',
        hoverText: 'Dashboard Tour Guide',
        // The required input has no value yet while the fields are initialised, and reading it
        // then would throw. Inside a function it is read later, when the button is shown.
        isDisabled: () => this.data().length === 0,
        onClick: () => this.tours.showDashboardTourGuide(),
      },
    ],
    columns: [
      { ...itemColumns.tickBox, columnId: 0 },
      { ...itemColumns.deviceId, columnId: 1, headerName: 'Collar ID' },
      { ...this.columns.color('collar', 'color'), columnId: 3, disableSort: true },
      { ...itemColumns.deviceName, columnId: 2, headerName: 'Collar Name', hide: true },
      { ...itemColumns.personalNotes, columnId: 5, hide: true },
      { ...itemColumns.comType, columnId: 6, hide: true },
      { ...receptionAgeColumn, columnId: 8 },
      {
        columnId: 16,
        fieldName: 'lastPosMortStatus',
        headerName: 'Status',
        headerHoverText: mortalityStatusHint,
        translator: (row) => Translator.mortalityStatusShort(row.lastPosMortStatus),
      },
      { ...itemColumns.users, columnId: 17, hide: true },
      { ...this.columns.currentAnimal, columnId: 11, hide: true },
      {
        columnId: 25,
        fieldName: 'networkStatus',
        translator: (row) => Translator.networkStatus(row.networkStatus),
        hide: true,
      },
      { columnId: 23, fieldName: 'deviceType' },
      { ...itemColumns.mainVoltage, columnId: 20, fieldName: 'lastPosMainV' },
    ],
  };

  constructor() {
    super('collar');
    // The tours field exists only once super() has returned, so this line cannot move above it.
    if (!inject(RoadService).isDesktop) this.tours.showGeneralWebTourGuide();
  }
}
