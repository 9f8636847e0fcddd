/*
 * Decides which tabs a connection gets. A tab that is not offered is left out, whereas one with an
 * objection stays in the list, keeps its index and carries the reason it is disabled.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import { canMonitor, isHandheldTerminal, isTerminal } from '../../page/connection-facts';

interface SidebarTab {
  /** Also the id of the label's element, at which the tours point. */
  id: string;
  label: string;
  icon: string;
  isOffered(connection: DeviceConnection): boolean;
  /** Why the tab is disabled. */
  objection?(connection: DeviceConnection): string | undefined;
}

/**
 * The order is that of the display, and the layout remembers a tab by its index among those
 * offered. Inserting or moving an entry therefore changes which tab a stored index opens.
 */
const tabs: readonly SidebarTab[] = [
  { id: 'telemetry-tab', label: 'Telemetry', icon: 'settings_input_antenna', isOffered: () => true },
  {
    id: 'configuration-tab',
    label: 'Configuration',
    icon: 'settings',
    isOffered: (connection) => !isTerminal(connection),
    objection: ({ write }) => (write ? undefined : 'Need device manager role to configure device'),
  },
  {
    id: 'data-tab',
    label: 'Data',
    icon: 'description',
    isOffered: (connection) => !isTerminal(connection) && connection.deviceItem === 'collar',
  },
  {
    id: 'live-data-tab',
    label: 'Live',
    icon: 'play_arrow',
    isOffered: (connection) => !isTerminal(connection) && canMonitor(connection),
  },
  { id: 'terminal-commands-tab', label: 'Commands', icon: 'send', isOffered: isHandheldTerminal },
  { id: 'terminal-drop-off-tab', label: 'Drop Off', icon: 'toll', isOffered: isTerminal },
  { id: 'terminal-data-tab', label: 'Data', icon: 'description', isOffered: isHandheldTerminal },
];

export function sidebarTabs(connection: DeviceConnection) {
  // Filtering comes first, so objections are asked only of offered tabs. A tab without an
  // `objection` function gets undefined, which the layout takes as enabled.
  return tabs
    .filter((tab) => tab.isOffered(connection))
    .map((tab) => ({ id: tab.id, label: tab.label, icon: tab.icon, objection: tab.objection?.(connection) }));
}
