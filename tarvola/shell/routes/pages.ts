/*
 * Maps page names to functions that import the page's component, and turns a name into the part of
 * a route that loads it. The route tables spread the result of `page()` next to their own path,
 * title and guards, so they never import a page themselves. Each import path is written out as a
 * literal, which lets the bundler split the pages into separate chunks.
 */
import type { Type } from '@angular/core';
import type { Route } from '@angular/router';

/** Each page is fetched when one of its routes is first entered. */
const pages = {
  // Dashboard
  dashboard: async () =>
    (await import('#web/settings/dashboard/dashboard-page/dashboard-page.component')).DashboardPageComponent,

  // Map and positions
  map: async () => (await import('#web/map-pages/map-page/map-page.component')).MapPageComponent,

  // Events
  events: async () => (await import('#web/item-pages/events/events-page/events-page.component')).EventsPageComponent,
  // Also the target of the redirect from "events/positions".
  positions: async () => (await import('#web/item-pages/positions/positions-page.component')).PositionsPageComponent,

  // Item lists
  animals: async () => (await import('#web/item-pages/lists/animals/animals-page.component')).AnimalsPageComponent,
  // The list routes build their page name from the kind, as in `${kind}s`, so the names of the
  // list pages must keep this form.
  collars: async () => (await import('#web/item-pages/lists/collars/collars-page.component')).CollarsPageComponent,
  traps: async () => (await import('#web/item-pages/lists/traps/traps-page.component')).TrapsPageComponent,
  dropOffs: async () =>
    (await import('#web/item-pages/lists/drop-offs/drop-offs-page.component')).DropOffsPageComponent,
  // One page for the groups of all members; the routes differ in path, title and resolved
  // collections.
  groups: async () => (await import('#web/item-pages/lists/groups/groups-page.component')).GroupsPageComponent,

  // Item details and groups
  animalDetails: async () =>
    (await import('#web/item-pages/details/animal/animal-details-page/animal-details-page.component'))
      .AnimalDetailsPageComponent,
  // Opened from "local/:id" as well as from the collar routes. Only the latter wait for the
  // collars to be loaded.
  collarDetails: async () =>
    (await import('#web/item-pages/details/collar/collar-details-page/collar-details-page.component'))
      .CollarDetailsPageComponent,
  trapDetails: async () =>
    (await import('#web/item-pages/details/trap/trap-details-page/trap-details-page.component'))
      .TrapDetailsPageComponent,

  // Local devices
  local: async () => (await import('#web/local/page/local-page/local-page.component')).LocalPageComponent,

  // Commands
  commands: async () =>
    (await import('#web/remote-commands/commands-page/commands-page.component')).CommandsPageComponent,

  // Motion and dead reckoning
  motion: async () => (await import('#web/motion/page/motion-page.component')).MotionPageComponent,
  deadReckoning: async () =>
    (await import('#web/motion/dead-reckoning/page/dead-reckoning-session-page.component'))
      .DeadReckoningSessionPageComponent,

  // Settings
  preferences: async () =>
    (await import('#web/settings/preferences/user-preferences-page.component')).UserPreferencesPageComponent,
  profile: async () => (await import('#web/settings/profile/user-profile-page.component')).UserProfilePageComponent,

  // Shell
  logs: async () => (await import('../phone/log-page/mobile-log-page.component')).MobileLogPageComponent,
  // Reached through a matcher outside the guarded routes, so the page has to work for a visitor
  // who is not signed in.
  unsubscribe: async () => (await import('../unsubscribe/unsubscribe-page.component')).UnsubscribePageComponent,
} satisfies Record<string, () => Promise<Type<unknown>>>;

/**
 * `satisfies` checks the entries without widening their keys, so this stays a union of the exact
 * names and a misspelt page fails to compile.
 */
export type PageName = keyof typeof pages;

/** The part of a route that shows this page. */
export function page(name: PageName): Route {
  // Hands over the function without calling it; the router does so when it needs the component.
  return { loadComponent: pages[name] };
}
