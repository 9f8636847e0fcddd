/*
 * Builds the provider list for tests that draw routed pages: the shared screen providers, the
 * routes, an HTTP client that the test itself answers, and stubbed icons.
 */
import { provideHttpClient } from '@angular/common/http';
import { provideHttpClientTesting } from '@angular/common/http/testing';
import { importProvidersFrom } from '@angular/core';
import { MatIconTestingModule } from '@angular/material/icon/testing';
import type { Routes } from '@angular/router';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { screenProviders } from '#web/shared/testing/screen';
import { AppDesktopFrontendProviderService } from '../providers/app-desktop-frontend-provider.service';
import { provideRoutes } from '../routes/provide-routes';

/** What the application's configuration gives a page, with a test back end in place of the network. */
export function frameProviders(routes: Routes = [{ path: '**', children: [] }]) {
  // The testing back end has to follow `provideHttpClient()`, because the later provider of a
  // token wins. The default route matches any address and draws nothing.
  return [
    screenProviders,
    provideRoutes(routes),
    provideHttpClient(),
    provideHttpClientTesting(),
    importProvidersFrom(MatIconTestingModule),
    { provide: DesktopFrontendProviderService, useExisting: AppDesktopFrontendProviderService },
  ];
}
