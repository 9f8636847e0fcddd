/*
 * Shows the collar table and sets up what can be done from it: the actions of a row, the buttons
 * of the header and the guided tour. The fixed part of the table's configuration is built once,
 * and `datatableConfig` joins it with the columns and the saved filter, which are signals. Field
 * order matters here, because initializers run from top to bottom and the later ones use the
 * services, `requests` and `ticked` declared above them. Some actions need more than a row holds,
 * and these fetch the full collar first.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { catchError, of } from 'rxjs';
import type { CollarDto } from '#common/records/items/device';
import type { ItemDto } from '#common/records/items/item';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { DeploymentService } from '#web/items/deployments/deployment.service';
import { ItemService } from '#web/items/item/item.service';
import { isAtLeastDeviceManager } from '#web/items/shares/role-tests';
import { hasTelemetry } from '#web/shared/devices/has-telemetry';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableDataPageService } from '#web/table/rows/datatable-data-page.service';
import { TarvolaTourGuideService } from '#web/tours/tarvola-tour-guide.service';
import { CollarDetailsLayoutComponent } from '../../details/collar/collar-details-layout/collar-details-layout.component';
import { TickedItems } from '../multi-select/ticked-items';
import { isReader, ItemActionsService } from '../shared/item-actions.service';
import { ItemListComponent } from '../shared/item-list/item-list.component';
import { listConfig, sortedByName } from '../shared/list-config';
import { RowRequests } from '../shared/row-requests';
import { savedFilterConfig } from '../shared/saved-filter-config';
import { selectionSharedWithTree } from '../shared/tree-ticks';
import { collarColumns } from './collar-columns';
import { CollarTelemetryExportService } from './collar-telemetry-export.service';

@Component({
  selector: 'quillmark-collars-page',
  imports: [CollarDetailsLayoutComponent, ItemListComponent],
  templateUrl: './collars-page.component.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarsPageComponent {
  private readonly router = inject(Router);
  /**
   * Kept as a field because `startTour` runs on a click, outside the injection context that
   * `takeUntilDestroyed` would otherwise need.
   */
  private readonly destroyRef = inject(DestroyRef);
  private readonly collars = inject(ItemEntityServices).collar;
  private readonly itemService = inject(ItemService);
  private readonly deploymentService = inject(DeploymentService);
  private readonly telemetryExport = inject(CollarTelemetryExportService);
  private readonly tours = inject(TarvolaTourGuideService);
  private readonly tablePage = inject<DatatableDataPageService<CollarDto>>(DatatableDataPageService);
  private readonly actions = inject(ItemActionsService);
  /**
   * One instance serves both the role column and the row actions, so the two work on the same
   * requests. It has to stand above `columns` and `config`.
   */
  private readonly requests = new RowRequests('collar');
  private readonly filter = savedFilterConfig('collar');
  private readonly columns = collarColumns(this.requests);
  /**
   * Leads from a collar's id to the id of its animal, and decides between the two animal actions
   * below.
   */
  private readonly animalIds = this.itemService.deployMap.collar;

  /**
   * Stands above `config`, which takes its button from here.
   */
  protected readonly ticked = new TickedItems('collar');

  /**
   * The type leaves out `columns`, since they can change while the page is open and are added in
   * `datatableConfig`.
   */
  private readonly config: Omit<DatatableConfig<CollarDto>, 'columns'> = {
    ...listConfig,
    uniqueId: 'collars_tarvola',
    title: 'Collars',
    sort: sortedByName,
    select: selectionSharedWithTree('collar'),
    rowActions: [
      ...this.actions.airtime('collar'),
      {
        label: 'Show animal',
        matIcon: 'pets',
        // Counterpart of "Assign Animal": a collar with an animal offers the way to it, one
        // without offers the assignment, unless the user is a reader. The two are never shown
        // together.
        doHide: ({ id }) => !this.animalIds().has(id),
        onClick: ({ id }) => void this.router.navigateByUrl(ItemTypeHelper.toRoute('animal', this.animalIds().get(id))),
      },
      {
        label: 'Assign Animal',
        matIcon: 'add_link',
        doHide: (row) => isReader(row) || this.animalIds().has(row.id),
        onClick: ({ id }) => this.deploymentService.animalDeploymentModal({ collarId: id, type: 'assignAnimal' }),
      },
      this.actions.share('collar'),
      ...this.requests.rowActions({
        // From device manager upwards there is no request to make, as `requestHigherRole` asks for
        // that role at the most.
        isPossible: ({ role }) => !isAtLeastDeviceManager(role),
        request: (row) => this.requestHigherRole(row),
      }),
      this.actions.editDevice('collar'),
      {
        label: 'Export Telemetry JSON',
        matIcon: 'download',
        doDisable: () => !this.telemetryExport.canExportTelemetry(),
        onClick: (row) => this.telemetryExport.exportTelemetryData(row),
      },
      this.actions.changeOwner('collar'),
    ],
    headerIconButtons: [
      { ...this.actions.importDevices('collar'), orderIndex: 7 },
      // The guided tour knows the button by this spelling.
      { ...this.actions.manageGroups('collar'), id: 'mange-groups', orderIndex: 6 },
      {
        icon: 'info',
        hoverText: 'Collars Tour Guide',
        inMobileDropdown: true,
        isDisabled: this.tablePage.hasNoData,
        onClick: () => this.startTour(),
      },
      this.ticked.multiManageButton,
    ],
  };

  /**
   * Recomputed when the columns or the filter change. The row actions and buttons stay the same
   * objects, as they come from the fixed part.
   */
  protected readonly datatableConfig = computed(() => ({
    ...this.config,
    columns: this.columns(),
    filter: this.filter(),
  }));

  constructor() {
    // Just the presence of the parameter counts, its value is not read. The snapshot is looked at
    // once, so a later change of the address does not open the import again.
    if (inject(ActivatedRoute).snapshot.queryParamMap.has('noAccessToCollarId'))
      this.itemService.importDevice('collar');
  }

  /** The rows of a list may lack the telemetry, so the collar that the tour will open is fetched first. */
  private startTour(): void {
    // Open details have tables of their own, whose rows then stand in `tablePage`; the tour stays with those details.
    if (document.querySelector('quillmark-collar-details-layout')) {
      // The second argument tells the tour whether the open details have a telemetry tab, judged
      // by what is in the DOM at this moment.
      this.tours.showCollarsTourGuide(true, document.querySelector('#telemetry-tab') !== null);
      return;
    }
    // Undefined when the table's page is empty.
    const row = this.tablePage.dataPage().at(0);
    // An empty page and a row with telemetry go on at once, other rows wait for the fetch. If that
    // fails, the row itself is used, so the tour still starts, with true for the collar and false
    // for its telemetry.
    const collar = !row || hasTelemetry(row) ? of(row) : this.collars.getByKey(row.id).pipe(catchError(() => of(row)));
    // Leaving the page before the fetch ends drops the subscription, so no tour starts on another
    // page.
    collar
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((first) => this.tours.showCollarsTourGuide(first !== undefined, hasTelemetry(first)));
  }

  /**
   * Raises the role by one request at a time: a reader asks for DATA_MANAGER in a dialog, anyone
   * else to whom the action is offered asks for DEVICE_MANAGER after a confirmation.
   */
  private requestHigherRole(collar: ItemDto): void {
    const ids = [collar.id];
    if (isReader(collar)) {
      this.itemService.openRequestDevicePermissionModal([{ target: 'collar', ids, requestedRole: 'DATA_MANAGER' }]);
    } else {
      this.itemService.confirmAndRequestPermission('collar', ids, 'DEVICE_MANAGER');
    }
  }
}
