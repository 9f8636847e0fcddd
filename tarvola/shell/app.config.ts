/*
 * Puts together what the application is started with: error handling, sign-in, routes, the HTTP
 * chain and the implementations behind tokens that other modules inject. A request passes the
 * interceptors from first to last and its response comes back in the reverse order, so a place in
 * the list decides what each one sees. Mobile builds use a chain of two, without the token and
 * host steps. Entries that are undefined are filtered out before Angular gets the list, since it
 * calls each entry as a function.
 */
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import {
  type ApplicationConfig,
  ErrorHandler,
  provideAppInitializer,
  provideBrowserGlobalErrorListeners,
} from '@angular/core';
import { TitleStrategy } from '@angular/router';
import { devAuthHeaderInterceptor } from '#web/core/auth/dev-auth-header.interceptor';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { environment } from '#web/core/environment/environment';
import { AppTitleStrategy } from '#web/core/services/app-title.strategy';
import { EsriMapLayerService } from '#web/map/esri/layers/esri-map-layer.service';
import { EXTERNAL_MAP_LAYERS_SERVICE } from '#web/map/shared/external-map-layers';
import { AppRemoteCommandProviderService } from '#web/remote-commands/command/app-remote-command-provider.service';
import { AppScheduleTemplatesProviderService } from '#web/remote-commands/command/app-schedule-templates-provider.service';
import { RemoteCommandProviderService } from '#web/remote-commands/command/remote-command-provider';
import { ScheduleTemplatesProviderService } from '#web/remote-commands/command/schedule-templates-provider';
import { apiOperationSnackbarInterceptor } from '#web/rest/interceptors/api-operation-snackbar.interceptor';
import { unsentInterceptor } from '#web/rest/interceptors/unsent.interceptor';
import { backendHostInterceptor } from '#web/rest/interceptors/backend-host.interceptor';
import { bearerTokenInterceptor } from '#web/rest/interceptors/bearer-token.interceptor';
import { timeLimitInterceptor } from '#web/rest/interceptors/time-limit.interceptor';
import { userRoleStringsInterceptor } from '#web/rest/interceptors/user-role-strings.interceptor';
import { provideMaterialDefaults } from '#web/shared/theme/material-defaults';
import { DatatableColumnStorageService } from '#web/table/columns/datatable-column-storage.service';
import { AppErrorHandler } from './app-error-handler';
import { signInAtStartUp } from './loading/sign-in';
import { mobileHttpInterceptor } from './phone/mobile-backend.service';
import { AppDesktopFrontendProviderService } from './providers/app-desktop-frontend-provider.service';
import { DatatableColumnPreferenceService } from './providers/datatable-column-preference.service';
import { appRoutes } from './routes/app.routes';
import { provideRoutes } from './routes/provide-routes';

// The notices and the token go by a request's own path, so they come before the backend host is put in front of it.
const interceptors = environment.mobile
  ? [mobileHttpInterceptor, userRoleStringsInterceptor]
  : [
      devAuthHeaderInterceptor,
      apiOperationSnackbarInterceptor,
      unsentInterceptor,
      timeLimitInterceptor,
      bearerTokenInterceptor,
      backendHostInterceptor,
      userRoleStringsInterceptor,
    ];

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideAppInitializer(signInAtStartUp),
    provideRoutes(appRoutes),
    provideHttpClient(withInterceptors(interceptors.filter((interceptor) => interceptor !== undefined))),
    provideMaterialDefaults(),
    { provide: DatatableColumnStorageService, useExisting: DatatableColumnPreferenceService },
    { provide: DesktopFrontendProviderService, useExisting: AppDesktopFrontendProviderService },
    { provide: ErrorHandler, useClass: AppErrorHandler },
    { provide: EXTERNAL_MAP_LAYERS_SERVICE, useExisting: EsriMapLayerService },
    { provide: RemoteCommandProviderService, useExisting: AppRemoteCommandProviderService },
    { provide: ScheduleTemplatesProviderService, useExisting: AppScheduleTemplatesProviderService },
    { provide: TitleStrategy, useExisting: AppTitleStrategy },
  ],
};
