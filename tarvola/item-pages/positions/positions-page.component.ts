/*
 * Shows positions page by page for the items selected in the tree. The table state combines that
 * selection with filters and paging into two queries, which effects write into the position
 * service; the service's page and count then come back as the data of the view. Export and import
 * start from the header buttons and reuse the same columns and configuration as the table. The
 * field order matters, since the configuration reads the state, the columns and the count while it
 * is being built.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import type { AnyEventDto } from '#common/records/events/any-event';
import { RoadService } from '#web/core/bridge/road.service';
import { MobileService } from '#web/core/services/mobile.service';
import { CsvImportService } from '#web/file-import/csv-import.service';
import { StandardEventColumns } from '#web/items/events/columns/standard-event-columns';
import { PagedTableState } from '#web/items/events/paging/paged-table-state';
import { PagedTableComponent } from '#web/items/events/paging/paged-table/paged-table.component';
import { exportButton, injectSelectionButton, pagedTableConfig } from '#web/items/events/paging/table-parts';
import { ItemService } from '#web/items/item/item.service';
import { PositionRestService } from '#web/items/positions/position-rest.service';
import { PositionService } from '#web/items/positions/position.service';
import { isAtLeastDataManager } from '#web/items/shares/role-tests';
import { TreePageComponent } from '#web/items/tree/tree-page/tree-page.component';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { UserService } from '#web/items/user/user.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ExportCsvTypeOptionsComponent } from '#web/shared/dialogs/export-options/export-csv-type-options.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import type { MultipleFileOptions } from '#web/table/export/datatable-exporter';
import { TarvolaTourGuideService } from '#web/tours/tarvola-tour-guide.service';
import { injectShowOnMapAction } from '../events/show-on-map-action';
import { positionColumns } from './position-columns';
import { positionFilters } from './position-filters';

/** The positions of the collars or animals that are ticked in the tree. */
@Component({
  selector: 'quillmark-positions-page',
  imports: [PagedTableComponent, TreePageComponent],
  templateUrl: './positions-page.component.html',
  host: { style: 'display: block; height: 100%' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PositionsPageComponent {
  private readonly positionService = inject(PositionService);
  private readonly transport = inject(PositionRestService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly itemService = inject(ItemService);
  private readonly importService = inject(CsvImportService);
  private readonly tours = inject(TarvolaTourGuideService);
  private readonly dialogService = inject(DialogService);
  private readonly road = inject(RoadService);
  private readonly userPreferences = inject(UserService).userPreferences;
  private readonly columns = positionColumns(inject(StandardEventColumns), this.road.isLocal);

  /**
   * Looks at all the user's cached collars, not just the ticked ones. One with a sufficient role
   * is enough, and with no collars at all the import stays disabled.
   */
  private readonly isImportDisabled = computed(
    () => ![...this.itemService.idMap.collar().values()].some(({ role }) => isAtLeastDataManager(role)),
  );

  protected readonly page = this.positionService.positionPage;
  protected readonly count = this.positionService.positionCount;

  /**
   * The selection is passed as functions, so the state reads the current tab and ids whenever it
   * builds a query. Invalid positions are included at the start.
   */
  protected readonly state = new PagedTableState(
    () => ({ itemType: this.treeSelection.tab(), ids: this.treeSelection.ids() }),
    () => 'acquisitionTime',
    { showInvalidPositions: true },
  );

  /**
   * Some entries call inject functions directly, which works because field initialisers run in the
   * injection context of the component.
   */
  protected readonly config: DatatableConfig<AnyEventDto> = {
    ...pagedTableConfig(positionFilters(this.state.filterState, this.road.isLocal), 230),
    uniqueId: 'positions_tarvola',
    title: 'Positions',
    columns: this.columns,
    rowActions: [{ ...injectShowOnMapAction(), doHide: ({ isValid }) => !isValid }],
    headerIconButtons: [
      {
        icon: 'upload',
        hoverText: this.road.isDesktop ? 'Import from CSV or KPF file' : 'Import from KPF file',
        disabledHoverText: 'Need Data Manager permission on at least one collar',
        isDisabled: this.isImportDisabled,
        doHide: inject(MobileService).isOn,
        onClick: () => this.import(),
      },
      { ...exportButton(this.count.value, () => this.export()), id: 'export-csv' },
      {
        icon: 'info',
        hoverText: 'Positions Tour Guide',
        // Written as a negation so that a count not loaded yet also disables the button: undefined
        // > 0 is false, whereas a test for <= 0 would be false too and leave it enabled.
        isDisabled: () => !(this.count.value() > 0),
        onClick: () => this.tours.showPositionsTourGuide(),
      },
      injectSelectionButton('events'),
    ],
  };

  constructor() {
    // Page and count have an effect each, so a change that affects one query alone does not set
    // the parameters of the other.
    effect(() => this.positionService.positionPageParams.set(this.state.pageQuery()));
    effect(() => this.positionService.positionCountParams.set(this.state.countQuery()));
  }

  private export(): void {
    // Groups the exported positions by the animal of the deployment they belong to. A position
    // without a deployment has undefined as its group. Animal 12 gives the title 'Animal12-'.
    const byAnimal: MultipleFileOptions<AnyEventDto> = {
      groupBy: (position) => this.itemService.findAnimalDeploymentOfEvent(position)?.animalId,
      titleName: (animalId) => `Animal${animalId}-`,
    };
    this.dialogService.open(ExportCsvTypeOptionsComponent, {
      // Runs after the dialog is confirmed, so the preferences and the tab are those of that
      // moment. The state supplies type, ids and request, and the transport fetches the positions
      // in portions. Grouping by animal applies on the animal tab alone.
      afterConfirm: (exportOptions) =>
        this.state.exportAll(({ itemType, ids, request }) => this.transport.portions(itemType, ids, request), {
          exportOptions,
          datatableConfig: this.config,
          userPreferences: this.userPreferences(),
          multipleFileOptions: this.treeSelection.tab() === 'animal' ? byAnimal : undefined,
        }),
    });
  }

  private import(): void {
    // On the animal tab the ids belong to animals and must not be taken for collars. The fallback
    // needs exactly one selected collar: [5] gives 5, while [5, 8] gives undefined because the
    // choice would be ambiguous.
    const collarIds = this.treeSelection.tab() === 'collar' ? this.treeSelection.ids() : [];
    // The table's columns also carry the import specs, so changing a column can change what an
    // import accepts. CSV is limited to the desktop, in line with the button's hover text.
    this.importService.do('Position', this.columns, {
      allowCsv: this.road.isDesktop,
      allowKpf: true,
      deviceIdFallback: collarIds.length === 1 ? collarIds[0] : undefined,
    });
  }
}
