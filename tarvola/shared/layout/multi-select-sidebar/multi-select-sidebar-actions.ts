/**
 * Describes how an action on selected rows looks: its label, its icon and optional styling. Two
 * tables map action ids to such descriptions, one for general use and one for administration, and
 * hold no behaviour. The id types are derived from the tables' keys, so a new entry extends its
 * type by itself. The sidebar component looks up the ids it is given in one of the tables and
 * emits the id that was chosen.
 */
export interface MultiSelectSidebarAction {
  label: string;
  icon?: string;
  /** Name of a registered vector icon, shown in place of `icon`. */
  svgIcon?: string;
  /** Colour of the whole button; without one the icon alone is in the accent colour. */
  color?: 'warn';
  tooltip?: string;
  className?: string;
}

/**
 * `satisfies` checks the entries but keeps their literal keys. Annotated as a `Record<string,
 * ...>` instead, the table would turn `MultiSelectActionId` into plain `string`, and a misspelt id
 * would compile.
 */
export const multiSelectSidebarActions = {
  downloadCSV: { label: 'Export data', icon: 'file_download', className: 'multi-select-sidebar__button--download' },
  createGroup: { label: 'Create Group', svgIcon: 'object-group' },
  manageNetworkstatus: { label: 'Manage Networkstatus', icon: 'network_check' },
  showData: { label: 'Show data', icon: 'table_chart' },
  showOnMap: { label: 'Show on map', icon: 'map' },
  viewDetails: { label: 'View details', icon: 'view_compact_alt' },
  copyIds: { label: 'Copy IDs to Clipboard', icon: 'content_copy' },
  uploadMovebankData: { label: 'Movebank Data Upload', icon: 'cloud_upload' },
  activateMovebankForwarding: { label: 'Movebank Auto Forwarding', icon: 'published_with_changes' },
  notification: { label: 'Manage Notification', icon: 'settings' },
  manageGroup: { label: 'Manage Group', svgIcon: 'object-multi-group' },
  managePermission: { label: 'Manage Permission', icon: 'group' },
  unsubscribeFromItems: { label: 'Revoke access', icon: 'unsubscribe', color: 'warn' },
  removeItems: { label: 'Delete all', icon: 'delete', color: 'warn' },
} satisfies Record<string, MultiSelectSidebarAction>;

/**
 * Shares no id with the table above, though some labels are the same: 'Show data' belongs to
 * `showData` there and to `showPositions` here. An id therefore finds its entry only in its own
 * table.
 */
export const adminSidebarActions = {
  multiManageEditPermission: { label: 'Manage Permission', icon: 'add' },
  multiManageEditNotification: { label: 'Manage Notification', icon: 'add_alert' },
  multiManageEditDataForwarding: { label: 'Manage Data Forwarding', icon: 'email' },
  multiAddMovebankForwarding: { label: 'Add Movebank Forwarding', icon: 'forward' },
  showPositions: { label: 'Show data', icon: 'calendar_view_week', tooltip: 'show data' },
  showTrapEvents: { label: 'Show trap events', icon: 'calendar_view_week', tooltip: 'show trap events' },
  showPositionOnMap: { label: 'Show on map', icon: 'location_on', tooltip: 'show on map' },
  copyDeviceIdsToClipboard: { label: 'Copy Device IDs to Clipboard', icon: 'content_copy' },
  copyDeviceComIdsToClipboard: { label: 'Copy Device COM IDs to Clipboard', icon: 'content_copy' },
  multiEditPaymentAccount: { label: 'Manage Airtime Account', icon: 'credit_card' },
  multiEditNetworkStatus: { label: 'Manage Network Status', icon: 'toggle_on' },
  multiEditComProvider: { label: 'Manage Com Provider', icon: 'satellite_alt' },
  multiEditDataPlan: { label: 'Manage Data Plan', icon: 'insights' },
  compareTelemetry: {
    label: 'Compare Telemetry',
    icon: 'compare',
    tooltip: 'Compare telemetry data across selected collars',
  },
} satisfies Record<string, MultiSelectSidebarAction>;

/**
 * Renaming a key changes this union, so code that still names the old id stops compiling.
 */
export type MultiSelectActionId = keyof typeof multiSelectSidebarActions;
export type AdminActionId = keyof typeof adminSidebarActions;
