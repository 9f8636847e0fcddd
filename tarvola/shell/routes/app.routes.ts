/*
 * Lists the addresses of the application and ties each to its page, title, guards and the
 * collections it waits for. Event and item routes are generated elsewhere and spread into the
 * list. The router takes the first match, so the order of entries carries meaning.
 */
import type { Routes } from '@angular/router';
import { EventRoutes } from './event-routes';
import { authGuard, esriCallbackGuard, openDialogGuard, unsavedConfigurationGuard, unsubscribeMatcher } from './guards';
import { CollarEntityResolver } from './item-entity.resolvers';
import { ItemRoutes } from './item-routes';
import { page } from './pages';

/**
 * Shared by two addresses that open the same page: "api-keys" merely adds the tab to start with.
 * Both therefore wait for the collars and ask before unsaved changes are left.
 */
const preferences = {
  ...page('preferences'),
  resolve: { collars: CollarEntityResolver },
  canDeactivate: [unsavedConfigurationGuard],
};

/**
 * The unsubscribe route stands outside the guarded parent, so it opens without a sign-in. The
 * wildcard must remain last, or it would swallow whatever follows it.
 */
export const appRoutes: Routes = [
  { matcher: unsubscribeMatcher, title: 'Unsubscribe', ...page('unsubscribe') },
  {
    path: '',
    canActivateChild: [authGuard, openDialogGuard],
    children: [
      { path: '', pathMatch: 'full', title: 'Dashboard', ...page('dashboard') },
      { path: 'dashboard', title: 'Dashboard', ...page('dashboard') },
      { path: 'map', title: 'Map', ...page('map') },
      { path: 'local', title: 'Local', ...page('local'), canDeactivate: [unsavedConfigurationGuard] },
      { path: 'local/:id', title: 'Collar Details', ...page('collarDetails') },
      { path: 'logs', title: 'Logs', ...page('logs') },
      { path: 'motion', title: 'Motion', ...page('motion') },
      { path: 'dead-reckoning-sessions', title: 'Dead Reckoning', ...page('deadReckoning') },
      { path: 'positions', title: 'Positions', ...page('positions') },
      { path: 'preferences', title: 'Preferences', ...preferences },
      { path: 'api-keys', title: 'API Keys', ...preferences, data: { initialTab: 'api-token' } },
      { path: 'profile', title: 'Profile', ...page('profile') },
      { path: 'commands', title: 'Commands', ...page('commands') },
      ...EventRoutes.allRoutes(),
      ...ItemRoutes.singleRoutes(),
      // Ahead of the details, which would take "groups" for an id.
      ...ItemRoutes.groupRoutes(),
      ...ItemRoutes.singleDetailRoutes(),
      { path: 'esri-callback', title: 'Esri Callback', canActivate: [esriCallbackGuard], children: [] },
      { path: '**', redirectTo: 'dashboard' },
    ],
  },
];
