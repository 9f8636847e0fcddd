/*
 * Works out once, when the service is created, which platform, shell and versions the application
 * has. All of it lands in plain fields, so nothing here follows a later change.
 */
import { inject, Injectable } from '@angular/core';
import { RoadService } from '../bridge/road.service';
import { environment } from '../environment/environment';
import { combinedDesktopVersion, desktopBackendVersion, frontendVersion } from '../environment/versions';

/** Where the application runs, and in which version. */
@Injectable({ providedIn: 'root' })
export class AppInfoService {
  readonly isWindows = navigator.platform.includes('Win') || navigator.userAgent.includes('Windows');
  readonly isMac = navigator.platform.includes('Mac') || navigator.userAgent.includes('Macintosh');
  readonly isDevelop = /staging|local|dev/.test(environment.environment);
  readonly isDesktop = inject(RoadService).isDesktop;
  readonly isMobile = inject(RoadService).isPhone;

  readonly frontendVersion: string = frontendVersion.version;
  readonly desktopBackendVersion: string = desktopBackendVersion.version;
  /**
   * Stays below the other fields: initializers run in order, and the function is handed the
   * service while that is still being built.
   */
  readonly desktopVersion = combinedDesktopVersion(this);
}
