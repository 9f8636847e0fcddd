/*
 * Lists the buttons that the multi-manage dialog can show and the roles it wants for them.
 * TickedItems picks the entries whose action the list offers and passes on their values; the
 * dialog finds the entries again by value and then applies the conditions.
 */
import { allDataManager, allDeviceManager, allOwner } from '#web/items/shares/role-tests';
import { FloatingButtonTypes } from '#web/table/selection/floating-button-types';
import { type Condition, type ListAction, mayLeave } from './offered-actions';

/**
 * The action says what a click does and whose look is borrowed from the side bar; the value is
 * what TickedItems and the dialog use to agree on visible buttons. Both must therefore be unique
 * to one entry.
 */
interface MultiManageButton {
  action: ListAction;
  value: FloatingButtonTypes;
  tooltip: string;
  /** In place of the side bar's. */
  label?: string;
  /**
   * Tested against the selected items; without one, the button shows at any role. It replaces the
   * side bar's condition and does not add to it: managePermission is open to any role for collars
   * there, but wants data managers here.
   */
  condition?: Condition;
}

/** The buttons of the multi-manage dialog, in order. Their labels and icons are the side bar's. */
export const multiManageButtons: readonly MultiManageButton[] = [
  { action: 'downloadCSV', value: FloatingButtonTypes.Export, tooltip: 'Export data of selected items' },
  { action: 'createGroup', value: FloatingButtonTypes.Groups, tooltip: 'Create a group with selected items' },
  {
    action: 'manageNetworkstatus',
    value: FloatingButtonTypes.ManageNetworkstatus,
    tooltip: 'Manage network status for selected items',
  },
  { action: 'showData', value: FloatingButtonTypes.ShowData, tooltip: 'Show data for selected items' },
  { action: 'showOnMap', value: FloatingButtonTypes.ShowOnMap, tooltip: 'Show selected items on map' },
  {
    action: 'copyIds',
    value: FloatingButtonTypes.CopyIds,
    label: 'Copy IDs',
    tooltip: 'Copy selection IDs to clipboard',
  },
  { action: 'notification', value: FloatingButtonTypes.Notification, tooltip: 'Manage Notification Address' },
  { action: 'manageGroup', value: FloatingButtonTypes.ManageGroup, tooltip: 'Manage Group', condition: allDataManager },
  {
    action: 'managePermission',
    value: FloatingButtonTypes.ManagePermission,
    tooltip: 'Manage Permission',
    condition: allDataManager,
  },
  {
    action: 'unsubscribeFromItems',
    value: FloatingButtonTypes.Unsubscribe,
    tooltip: 'Revoke access from all selected items',
    condition: mayLeave,
  },
  {
    action: 'uploadMovebankData',
    value: FloatingButtonTypes.UploadMovebankData,
    tooltip: 'Upload existing data to Movebank',
    condition: allDeviceManager,
  },
  {
    action: 'activateMovebankForwarding',
    value: FloatingButtonTypes.ActivateMovebankForwarding,
    tooltip: 'Enable auto forwarding to the Movebank account',
    condition: allDeviceManager,
  },
  {
    action: 'removeItems',
    value: FloatingButtonTypes.Delete,
    tooltip: 'Delete all selected items',
    condition: allOwner,
  },
];
