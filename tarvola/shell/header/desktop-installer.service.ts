/*
 * Decides once, when the service is created, whether to offer the desktop application, and opens
 * the installer's address on request.
 */
import { inject, Injectable, signal } from '@angular/core';
import { RoadService } from '#web/core/bridge/road.service';
import { environment } from '#web/core/environment/environment';
import { AppInfoService } from '#web/core/services/app-info.service';
import { ExternalLinkService } from '#web/core/services/external-link.service';

/** Offers the desktop application to a browser on a system that has an installer. */
@Injectable({ providedIn: 'root' })
export class DesktopInstallerService {
  private readonly appInfo = inject(AppInfoService);
  private readonly links = inject(ExternalLinkService);

  readonly canDownloadDesktopApp = !inject(RoadService).isLocal && (this.appInfo.isWindows || this.appInfo.isMac);
  readonly isDesktopAppDownloadInitializing = signal(false);

  /**
   * Does not check `canDownloadDesktopApp` itself, so callers should: any system but a Mac gets
   * the `exe`.
   */
  download(): void {
    if (this.isDesktopAppDownloadInitializing()) return;
    this.isDesktopAppDownloadInitializing.set(true);
    const { isDevelop, isMac } = this.appInfo;
    // A development build on a Mac opens `tarvola-desktop-dev/Tarvola.Desktop.Dev.Setup.dmg`, a
    // release on Windows `tarvola-desktop/Tarvola.Desktop.Setup.exe`.
    const fileName = `Tarvola.Desktop${isDevelop ? '.Dev' : ''}.Setup.${isMac ? 'dmg' : 'exe'}`;
    this.links.openUrl(`${environment.installerHost}/tarvola-desktop${isDevelop ? '-dev' : ''}/${fileName}`);
    this.isDesktopAppDownloadInitializing.set(false);
  }
}
