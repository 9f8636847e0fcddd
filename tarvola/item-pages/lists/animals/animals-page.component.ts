/*
 * Puts together the list of animals: its columns, the actions of a row and the buttons of the
 * header. The configuration is built once and only the filter is merged in later. Clicks are
 * passed on to services, which open the dialogs, delete animals or ask for permissions. Readers
 * get a request for more rights where others get the actions that change an animal.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import type { AnimalDto } from '#common/records/items/animal';
import { DeploymentService } from '#web/items/deployments/deployment.service';
import { ItemService } from '#web/items/item/item.service';
import { MapModalComponent } from '#web/map-pages/map-modal/map-modal.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableDataPageService } from '#web/table/rows/datatable-data-page.service';
import { TarvolaTourGuideService } from '#web/tours/tarvola-tour-guide.service';
import { AnimalDetailsLayoutComponent } from '../../details/animal/animal-details-layout/animal-details-layout.component';
import { TickedItems } from '../multi-select/ticked-items';
import { isReader, ItemActionsService } from '../shared/item-actions.service';
import { ItemListComponent } from '../shared/item-list/item-list.component';
import { listConfig, sortedByName } from '../shared/list-config';
import { RowRequests } from '../shared/row-requests';
import { savedFilterConfig } from '../shared/saved-filter-config';
import { selectionSharedWithTree } from '../shared/tree-ticks';
import { animalColumns } from './animal-columns';

@Component({
  selector: 'quillmark-animals-page',
  imports: [AnimalDetailsLayoutComponent, ItemListComponent],
  templateUrl: './animals-page.component.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalsPageComponent {
  private readonly itemService = inject(ItemService);
  private readonly deploymentService = inject(DeploymentService);
  private readonly tours = inject(TarvolaTourGuideService);
  private readonly tablePage = inject(DatatableDataPageService);
  private readonly dialogService = inject(DialogService);
  private readonly actions = inject(ItemActionsService);
  /**
   * Shared by the role column, which reads the requested share from it, and by the row actions
   * that send requests. One instance has to serve both.
   */
  private readonly requests = new RowRequests('animal');
  private readonly filter = savedFilterConfig('animal');

  protected readonly ticked = new TickedItems('animal');

  /**
   * Uses the fields above while it is being built, so requests, actions and ticked items must be
   * declared before it.
   */
  private readonly config: DatatableConfig<AnimalDto> = {
    ...listConfig,
    uniqueId: 'animals_tarvola',
    title: 'Animals',
    sort: sortedByName,
    select: selectionSharedWithTree('animal'),
    columns: animalColumns(this.requests),
    rowActions: [
      { label: 'Show on map', matIcon: 'map', onClick: ({ id }) => this.onOpenMapModal(id) },
      {
        label: 'Assign Collar',
        hoverText: 'Assign a collar to this animal',
        matIcon: 'add_link',
        // Hidden from readers, and for an animal that already has an entry in the deployment map,
        // so a second collar is not offered.
        doHide: (row) => isReader(row) || this.itemService.deployMap.animal().has(row.id),
        onClick: ({ id }) => this.deploymentService.animalDeploymentModal({ animalId: id, type: 'assignCollar' }),
      },
      {
        label: 'Delete',
        matIcon: 'delete',
        color: 'warn',
        doHide: isReader,
        // The service takes a list of ids, here with a single one.
        onClick: ({ id }) => this.itemService.delete('animal', [id]),
      },
      this.actions.share('animal'),
      {
        label: 'Edit',
        matIcon: 'edit',
        doHide: isReader,
        onClick: ({ id }) => this.deploymentService.animalDeploymentModal({ animalId: id, type: 'edit' }),
      },
      ...this.requests.rowActions({
        isPossible: isReader,
        // Offered to readers only, the reverse of the edit and delete actions; it asks for the
        // data manager role.
        request: ({ id }) => this.itemService.confirmAndRequestPermission('animal', [id], 'DATA_MANAGER'),
      }),
    ],
    headerIconButtons: [
      {
        id: 'add-animal',
        icon: 'add',
        hoverText: 'Add animal',
        orderIndex: 7,
        inMobileDropdown: true,
        // Passes no animal id, unlike the row actions, as the animal does not exist yet.
        onClick: () => this.deploymentService.animalDeploymentModal({ type: 'add' }),
      },
      { ...this.actions.manageGroups('animal'), orderIndex: 6 },
      {
        icon: 'info',
        hoverText: 'Animals Tour Guide',
        inMobileDropdown: true,
        // Whether the table has data is checked at the click, so the tour gets the current state.
        onClick: () => this.tours.showAnimalsTourGuide(this.tablePage.hasData()),
      },
      { ...this.ticked.multiManageButton, orderIndex: 8 },
    ],
  };

  /**
   * A changed filter gives a new object, but columns, actions and buttons remain the same
   * instances and are not built again.
   */
  protected readonly datatableConfig = computed(() => ({ ...this.config, filter: this.filter() }));

  /**
   * Gives the map no acquisition time, since a row here stands for an animal and not for one
   * event.
   */
  private onOpenMapModal(id: number): void {
    this.dialogService.openWide(MapModalComponent, { data: { id, type: 'animal' } });
  }
}
