import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { type ApplicationConfig, provideAppInitializer, provideBrowserGlobalErrorListeners } from '@angular/core';
import { provideRouter, TitleStrategy } from '@angular/router';
import { provideMaterialDefaults } from '#web/shared/theme/material-defaults';
import { devAuthHeaderInterceptor } from './auth/dev-auth-header.interceptor';
import { signInAtStartUp } from './auth/sign-in';
import { environment } from './environment/environment';
import { mobileHttpInterceptor } from './phone/mobile-backend.service';
import { AppTitleStrategy } from './services/app-title.strategy';

const interceptors = environment.mobile ? [mobileHttpInterceptor] : [devAuthHeaderInterceptor];

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideAppInitializer(signInAtStartUp),
    provideRouter([]),
    provideHttpClient(withInterceptors(interceptors.filter((interceptor) => interceptor !== undefined))),
    provideMaterialDefaults(),
    { provide: TitleStrategy, useExisting: AppTitleStrategy },
  ],
};
