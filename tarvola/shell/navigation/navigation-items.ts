/*
 * Holds the menu destinations as plain data, together with small functions that build and adapt
 * them. An event link is derived from its event type, so caption and address cannot drift apart.
 * `withEntry` and `forHost` return copies and leave the shared table as it is, so one menu can add
 * or drop entries without changing what another reads.
 */
import type { EventType } from '#common/records/enumerations/event';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';

export interface NavigationLink {
  caption: string;
  link: string;
  /** Guided tours find elements by their ids. */
  id?: string;
  desktopOnly?: boolean;
}

export interface NavigationItem extends Omit<NavigationLink, 'link'> {
  icon?: string;
  svgIcon?: string;
  /** An item leads to a page, or else it has entries. */
  link?: string;
  entries?: readonly NavigationLink[];
  onlineOnly?: boolean;
  tourMark?: string;
}

export function eventLink(type: EventType): NavigationLink {
  return { caption: EventTypeHelper.toPageTitle(type), link: `/events/${EventTypeHelper.toHyphenString(type)}` };
}

const listedEvents: EventType[] = [
  'Mortality',
  'MortalityImplant',
  'Proximity',
  'Separation',
  'Trap',
  'VaginalImplant',
  'VirtualFence',
];

/** The destinations that the header and the side menu share. */
export const navigationItems = {
  local: { caption: 'Local Devices', icon: 'usb', link: '/local', tourMark: 'local-devices' },
  map: { caption: 'Map', icon: 'place', link: '/map', id: 'map-button' },
  devices: {
    caption: 'Devices',
    svgIcon: 'circle-notch',
    id: 'devices-button',
    entries: [
      { caption: 'Collars', link: '/collars' },
      { caption: 'Traps', link: '/traps' },
      { caption: 'Drop Offs', link: '/dropOffs' },
    ],
  },
  animals: { caption: 'Animals', icon: 'pets', link: '/animals', id: 'animals-button' },
  commands: {
    caption: 'Commands',
    icon: 'settings_remote',
    link: '/commands',
    id: 'commands-button',
    onlineOnly: true,
  },
  events: { caption: 'Events', icon: 'event', id: 'events-button', entries: listedEvents.map(eventLink) },
  data: {
    caption: 'DATA',
    icon: 'view_list',
    id: 'data-button',
    entries: [
      { caption: 'Positions', link: '/positions' },
      eventLink('Activity'),
      { caption: 'Motion', link: '/motion', id: 'data-motion-button', desktopOnly: true },
    ],
  },
} satisfies Record<string, NavigationItem>;

export const deadReckoningLink: NavigationLink = {
  caption: 'Dead Reckoning',
  link: '/dead-reckoning-sessions',
  desktopOnly: true,
};

export function withEntry(item: NavigationItem, entry: NavigationLink): NavigationItem {
  // An item that has no entries yet gets a list of one, and the spread keeps the original item and
  // its array unchanged.
  return { ...item, entries: [...(item.entries ?? []), entry] };
}

/** Outside the desktop, drops what only the desktop has. */
export function forHost(items: readonly NavigationItem[], isDesktop: boolean): NavigationItem[] {
  // A missing `desktopOnly` counts as false, so unmarked items and entries pass on every host.
  const isOffered = ({ desktopOnly }: { desktopOnly?: boolean }) => isDesktop || !desktopOnly;
  // The test runs on both levels. Outside the desktop the data item stays but loses its Motion
  // entry, while an item without entries keeps `entries` undefined and does not turn into an empty
  // group.
  return items.filter(isOffered).map((item) => ({ ...item, entries: item.entries?.filter(isOffered) }));
}
