import { Location } from '@angular/common';
import { inject } from '@angular/core';
import {
  type CanActivateChildFn,
  type CanActivateFn,
  type CanDeactivateFn,
  Router,
  type UrlMatcher,
} from '@angular/router';
import { map } from 'rxjs';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import {
  askAboutUnsavedChanges,
  type EditsConfiguration,
  unaskedMove,
} from '#web/local/sidebar/drafts/unsaved-changes-question';
import { consumeReturnUrl } from '#web/map/esri/auth/esri-sign-in';
import { DialogService } from '#web/shared/dialog/dialog.service';

/** Mail programs may change the case of a link. */
export const unsubscribeMatcher: UrlMatcher = (segments) =>
  segments.length === 1 && segments[0].path.toLowerCase() === 'unsubscribe' ? { consumed: segments } : null;

export const authGuard: CanActivateChildFn = () => inject(LoggedInUserService).isAuthenticated();

/**
 * "Back" must not put another page beneath a dialog that stays open: what it does would go to the former one. Only an address
 * that the router has opened before has a state.
 */
const isHeldByDialog = () =>
  inject(Router).currentNavigation()?.trigger === 'popstate' &&
  inject(Location).getState() !== null &&
  inject(DialogService).holdsPage();

export const openDialogGuard: CanActivateChildFn = () => !isHeldByDialog();

export const unsavedConfigurationGuard: CanDeactivateFn<EditsConfiguration | null> = (page) => {
  if (!page?.hasUnsavedConfiguration()) return true;
  if (isHeldByDialog() || inject(Router).currentNavigation()?.extras.info === unaskedMove) return false;
  return askAboutUnsavedChanges(inject(DialogService), () => page.discardConfiguration?.())
    .afterClosed()
    .pipe(map(Boolean));
};

export const esriCallbackGuard: CanActivateFn = () =>
  inject(Router).parseUrl(consumeReturnUrl(inject(SessionStorageService)) ?? '/');
