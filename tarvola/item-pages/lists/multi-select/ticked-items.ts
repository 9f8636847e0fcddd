/*
 * Turns the ticks of one list into items, offered actions and their effects. The items follow the
 * table's selection, and the offered actions follow the items. In a wide window the side bar's
 * choice goes to onSidebarAction; in a narrow one the header button opens a dialog, whose choice
 * ends up in the same method. Because its fields call inject, an instance can only be created
 * within an injection context.
 */
import { computed, inject, signal } from '@angular/core';
import type { ItemDto } from '#common/records/items/item';
import { capitalizeFirstLetter } from '#common/text';
import { MobileService } from '#web/core/services/mobile.service';
import { AirtimeService } from '#web/items/airtime/airtime.service';
import { ItemService } from '#web/items/item/item.service';
import { MovebankService } from '#web/items/movebank/movebank.service';
import { ManagePermissionDialogComponent } from '#web/items/permissions/manage-permission-dialog/manage-permission-dialog.component';
import { MultiItemActionService } from '#web/items/selection/multi-item-action.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableHeaderIconButton } from '#web/table/config/datatable-config';
import { multiManageButtons } from './multi-manage-buttons';
import { MultiModalSidebarComponent } from './multi-modal-sidebar/multi-modal-sidebar.component';
import { type ListAction, type ListKind, offeredActions, roleOverAll } from './offered-actions';

/** The ticked rows of a list and what can be done with them. It is created as a field of the list's page. */
export class TickedItems {
  private readonly itemService = inject(ItemService);
  private readonly multiItemActions = inject(MultiItemActionService);
  private readonly airtimeService = inject(AirtimeService);
  private readonly movebankService = inject(MovebankService);
  private readonly dialogService = inject(DialogService);
  private readonly isNarrow = inject(MobileService).isOn;

  /**
   * The kind is read when the signal is first used, by which time the constructor has set it.
   */
  readonly items = computed(() => this.itemService.getTableSelected(this.kind));
  /** Each flip makes the table export the ticked rows. */
  readonly exportSelectedTrigger = signal<boolean | undefined>(undefined);

  /**
   * What the list offers before roles are looked at. Network status depends on the airtime service
   * as well. The dialog starts from this list too, since it has role rules of its own.
   */
  private readonly offered = computed(() =>
    offeredActions[this.kind].filter(([action]) => action !== 'manageNetworkstatus' || this.canManageAirtime()),
  );
  /**
   * Keeps the order of offeredActions. An empty selection does not empty the result, since always
   * and mayLeave hold for no items too.
   */
  readonly multiSelectActions = computed(() =>
    this.offered().flatMap(([action, condition]) => (condition(this.items()) ? [action] : [])),
  );

  readonly multiManageButton: DatatableHeaderIconButton = {
    svgIcon: 'action_key',
    hoverText: 'Multi manage',
    orderIndex: 9,
    // The button needs a narrow window and at least two ticked items; with one it stays hidden.
    doHide: () => !this.isNarrow() || this.items().length < 2,
    onClick: () => this.onMultiSelectModal(),
  };

  constructor(readonly kind: ListKind) {}

  onSidebarAction(action: ListAction): void {
    // Taking kind out as a constant lets the isDevice check below narrow its type inside the
    // functions.
    const { kind, multiItemActions, movebankService } = this;
    const ids = this.items().map(({ id }) => id);
    const isDevice = kind === 'collar' || kind === 'trap';
    // The record has to name each ListAction, so a new action without an effect does not compile.
    // Only the chosen function runs. The checks on kind make an action that does not fit the list
    // do nothing.
    const effects: Record<ListAction, () => unknown> = {
      // Goes from undefined to true, then to false and back. The change is the signal, not the
      // value, so false asks for an export just as true does.
      downloadCSV: () => this.exportSelectedTrigger.update((flag) => !flag),
      createGroup: () => kind !== 'dropOff' && multiItemActions.createGroup(kind),
      manageNetworkstatus: () => isDevice && this.airtimeService.openModalForSelected(kind),
      showData: () => multiItemActions.navigateTo(kind, 'positions'),
      showOnMap: () => multiItemActions.navigateTo(kind, 'map'),
      copyIds: () => multiItemActions.copyIds(capitalizeFirstLetter(kind)),
      uploadMovebankData: () => movebankService.syncCollars(ids),
      activateMovebankForwarding: () => movebankService.activateForwardingForCollars(ids),
      notification: () => isDevice && multiItemActions.openNotificationModal(kind, ids),
      manageGroup: () => kind !== 'dropOff' && multiItemActions.openManageGroupModal(kind, ids),
      managePermission: () => this.managePermission(this.items()),
      unsubscribeFromItems: () => multiItemActions.unsubscribe(kind, this.items()),
      removeItems: () => this.itemService.delete(kind, ids),
    };
    effects[action]();
  }

  /**
   * Takes its items as an argument, so it also serves for items other than the ticked ones.
   */
  managePermission(items: readonly ItemDto[]): void {
    const role = roleOverAll(items);
    // The role is the highest held on all the items: an owner's and a data manager's collar
    // together give DATA_MANAGER. For animals DEVICE_MANAGER is lowered to DATA_MANAGER, while
    // OWNER stays as it is.
    this.dialogService.openWide(ManagePermissionDialogComponent, {
      data: {
        type: this.kind,
        memberIds: items.map(({ id }) => id),
        role: this.kind === 'animal' && role === 'DEVICE_MANAGER' ? 'DATA_MANAGER' : role,
        isMemberCountColumnHidden: this.kind === 'dropOff',
      },
    });
  }

  /**
   * Passes on the buttons the list offers regardless of role, because the dialog applies its own
   * conditions.
   */
  private onMultiSelectModal(): void {
    const offered = new Set(this.offered().map(([action]) => action));
    const visibleButtons = multiManageButtons.filter(({ action }) => offered.has(action)).map(({ value }) => value);
    this.dialogService.open(MultiModalSidebarComponent, {
      data: { visibleButtons, selectedItems: this.items(), type: this.kind },
      // The dialog keeps the items it was opened with, but onSidebarAction reads the ticked items
      // afresh when the choice arrives.
      afterConfirm: (action) => this.onSidebarAction(action),
    });
  }

  /**
   * The kind is checked first, so the airtime service is asked only about collars and traps.
   */
  private canManageAirtime(): boolean {
    const { kind } = this;
    return (kind === 'collar' || kind === 'trap') && this.airtimeService.canMultiManageAirtimeOfSelectedDevices(kind);
  }
}
