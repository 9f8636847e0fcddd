/*
 * Configures the shared item list for traps. The page holds no logic beyond this: it combines the
 * common table settings with columns and actions from the shared services, and the list component
 * does the rest. One object of ticked items serves the page and also provides the header button
 * for managing several traps.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import type { TrapDto } from '#common/records/items/device';
import { itemColumns } from '#web/items/widgets/item-columns';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { TrapDetailsLayoutComponent } from '../../details/trap/trap-details-layout/trap-details-layout.component';
import { TickedItems } from '../multi-select/ticked-items';
import { ItemActionsService } from '../shared/item-actions.service';
import { ItemColumnsService } from '../shared/item-columns.service';
import { ItemListComponent } from '../shared/item-list/item-list.component';
import { listConfig } from '../shared/list-config';

@Component({
  selector: 'quillmark-traps-page',
  imports: [TrapDetailsLayoutComponent, ItemListComponent],
  templateUrl: './traps-page.component.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrapsPageComponent {
  /**
   * This field and the next must stay above datatableConfig. Field initialisers run from top to
   * bottom, and the configuration calls both services while it is being built.
   */
  private readonly columns = inject(ItemColumnsService);
  private readonly actions = inject(ItemActionsService);

  /**
   * Also read while the configuration is built, for its header button, so it has to come first
   * too.
   */
  protected readonly ticked = new TickedItems('trap');

  /**
   * Each columnId belongs to its column and does not give the place in the table: 14 to 16 stand
   * before 10. A moved column keeps its number, and a new one needs a number that is not taken.
   * Properties written after a spread win over the shared definition, as with the header 'Trap
   * ID'. In the same way orderIndex is set to undefined, which cancels any index that the shared
   * button carries.
   */
  protected readonly datatableConfig: DatatableConfig<TrapDto> = {
    ...listConfig,
    uniqueId: 'traps_tarvola',
    title: 'Traps',
    select: { key: 'id' },
    columns: [
      { ...itemColumns.tickBox, columnId: 0 },
      { ...itemColumns.deviceId, columnId: 1, headerName: 'Trap ID' },
      { ...itemColumns.deviceName, columnId: 2, headerName: 'Trap Name' },
      { ...itemColumns.description, columnId: 4 },
      { ...itemColumns.personalNotes, columnId: 5 },
      { ...itemColumns.comType, columnId: 6, hide: true },
      { ...itemColumns.comId, columnId: 7 },
      { ...itemColumns.lastReception, columnId: 8 },
      { ...this.columns.localLastReception, columnId: 9 },
      { ...itemColumns.networkStatus, columnId: 14 },
      { ...itemColumns.airtimeOwner, columnId: 15, headerHoverText: 'Airtime Owner' },
      { ...itemColumns.dataPlan, columnId: 16 },
      {
        columnId: 10,
        fieldName: 'lastEventTriggered',
        headerName: 'Triggered',
        headerHoverText: 'Recently transmitted trigger status',
      },
      { ...itemColumns.users, columnId: 11 },
      { ...this.columns.notifications('device'), columnId: 12 },
      { ...this.columns.groups('trap'), columnId: 13 },
      { ...itemColumns.role, columnId: 17 },
    ],
    rowActions: [
      ...this.actions.airtime('trap'),
      this.actions.share('trap'),
      this.actions.editDevice('trap'),
      this.actions.changeOwner('trap'),
    ],
    headerIconButtons: [
      this.actions.importDevices('trap'),
      this.actions.manageGroups('trap'),
      { ...this.ticked.multiManageButton, orderIndex: undefined },
    ],
  };
}
