import type { ShareRole } from '#common/records/enumerations/item';
import type { ItemDto } from '#common/records/items/item';
import { allDataManager, allDeviceManager, allOwner } from '#web/items/shares/role-tests';
import type { MultiSelectActionId } from '#web/shared/layout/multi-select-sidebar/multi-select-sidebar-actions';

export type ListKind = 'animal' | 'collar' | 'trap' | 'dropOff';
export type ListAction = Exclude<MultiSelectActionId, 'viewDetails'>;
export type Condition = (items: readonly ItemDto[]) => boolean;

const always: Condition = () => true;
const noOwner: Condition = (items) => items.every(({ role }) => role !== 'OWNER');

/** The highest role that the user holds on every one of the items. */
export function roleOverAll(items: readonly ItemDto[]): ShareRole {
  if (allOwner(items)) return 'OWNER';
  if (allDeviceManager(items)) return 'DEVICE_MANAGER';
  return allDataManager(items) ? 'DATA_MANAGER' : 'READER';
}

/** What each list can do with its ticked rows, in the side bar's order and with the roles that the side bar wants. */
export const offeredActions: Record<ListKind, readonly (readonly [ListAction, Condition])[]> = {
  animal: [
    ['downloadCSV', always],
    ['createGroup', always],
    ['showData', always],
    ['showOnMap', always],
    ['manageGroup', allDataManager],
    ['managePermission', always],
    ['unsubscribeFromItems', noOwner],
    ['removeItems', allOwner],
  ],
  collar: [
    ['downloadCSV', always],
    ['createGroup', always],
    ['manageNetworkstatus', always],
    ['showData', always],
    ['copyIds', always],
    ['showOnMap', always],
    ['uploadMovebankData', allDeviceManager],
    ['activateMovebankForwarding', allDeviceManager],
    ['notification', allDataManager],
    ['manageGroup', allDataManager],
    ['managePermission', always],
    ['unsubscribeFromItems', noOwner],
  ],
  trap: [
    ['downloadCSV', always],
    ['createGroup', always],
    ['manageNetworkstatus', always],
    ['copyIds', always],
    ['notification', allDataManager],
    ['manageGroup', allDataManager],
    ['managePermission', allDataManager],
    ['unsubscribeFromItems', noOwner],
  ],
  dropOff: [
    ['downloadCSV', always],
    ['managePermission', allDeviceManager],
    ['unsubscribeFromItems', noOwner],
  ],
};
