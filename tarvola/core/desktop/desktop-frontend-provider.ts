import { InjectionToken } from '@angular/core';
import type { AppDesktopFrontendProviderService } from '#web/shell/providers/app-desktop-frontend-provider.service';

/** How the device and motion pages reach the application that hosts them, without importing it. */
export type DesktopFrontendProviderService = Pick<
  AppDesktopFrontendProviderService,
  keyof AppDesktopFrontendProviderService
>;

export const DesktopFrontendProviderService = new InjectionToken<DesktopFrontendProviderService>(
  'DesktopFrontendProviderService',
);
