import type { ShareRole } from '#common/records/enumerations/item';
import type { AnimalDto } from '#common/records/items/animal';
import type { ItemDto } from '#common/records/items/item';
import { allDataManager, allDeviceManager, allOwner } from '#web/items/shares/role-tests';
import type { MultiSelectActionId } from '#web/shared/layout/multi-select-sidebar/multi-select-sidebar-actions';

export type ListKind = 'animal' | 'collar' | 'trap' | 'dropOff';
export type ListAction = Exclude<MultiSelectActionId, 'viewDetails'>;
export type Condition = (items: readonly ItemDto[]) => boolean;

const always: Condition = () => true;
/** What is seen only through its collar has no share to give up. Of what the dashboard has named, the role may come later. */
export const mayLeave: Condition = (items: readonly AnimalDto[]) =>
  items.every(({ role, accessOnlyFromCollar }) => role && role !== 'OWNER' && !accessOnlyFromCollar);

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
    ['unsubscribeFromItems', mayLeave],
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
    ['unsubscribeFromItems', mayLeave],
  ],
  trap: [
    ['downloadCSV', always],
    ['createGroup', always],
    ['manageNetworkstatus', always],
    ['copyIds', always],
    ['notification', allDataManager],
    ['manageGroup', allDataManager],
    ['managePermission', allDataManager],
    ['unsubscribeFromItems', mayLeave],
  ],
  dropOff: [
    ['downloadCSV', always],
    ['managePermission', allDeviceManager],
    ['unsubscribeFromItems', mayLeave],
  ],
};
