/*
 * The bar at the top of the application, from which the user opens dialogs, help pages and tours,
 * or ends the session. Most actions hand over to a service, and where hosts differ the bridge in
 * road decides which way is taken. The layout follows the window width, and the state of the two
 * device connections starts the desktop tour after a short delay. Larger dialogs are imported only
 * when they are opened.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltipModule } from '@angular/material/tooltip';
import { RouterLink } from '@angular/router';
import { noop } from 'rxjs';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { environment } from '#web/core/environment/environment';
import { AppInfoService } from '#web/core/services/app-info.service';
import { EndingService } from '#web/core/services/ending.service';
import { ExternalLinkService } from '#web/core/services/external-link.service';
import { MobileService } from '#web/core/services/mobile.service';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { DataDownloadService } from '#web/local/download/data-download.service';
import { DeviceConnectionService } from '#web/local/page/device-connection.service';
import { DesktopTourGuideService } from '#web/local/page/tours/desktop-tour-guide.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { TarvolaTourGuideService } from '#web/tours/tarvola-tour-guide.service';
import { HeaderNavigationComponent } from '../navigation/header-navigation/header-navigation.component';
import { AboutTarvolaComponent } from './about/about-tarvola.component';
import { DesktopInstallerService } from './desktop-installer.service';
import { NotificationsMenuComponent } from './notifications-menu/notifications-menu.component';
import { OnlineOfflineToggleComponent } from './online-offline-toggle/online-offline-toggle.component';
import { ProgressBarComponent } from './progress-bar/progress-bar.component';

/** The desktop has one item and several buttons more to fit in. */
const leastWidth = { desktop: 1124, other: 1024 };

/**
 * Time for which the connection states must stay unchanged before the general tour is created.
 */
const generalTourDelayMs = 500;

// Fixed at the top, so that the dialog does not jump when its content changes height.
const upperDialog = (width: string) => ({ width, position: { top: '15dvh' }, maxHeight: '70dvh' });

/**
 * The pointer entering the header triggers checkNetwork through the host listener.
 */
@Component({
  selector: 'quillmark-tarvola-header',
  imports: [
    HeaderNavigationComponent,
    MatButtonModule,
    MatIconModule,
    MatMenuModule,
    MatTooltipModule,
    NotificationsMenuComponent,
    OnlineOfflineToggleComponent,
    ProgressBarComponent,
    RouterLink,
  ],
  templateUrl: './tarvola-header.component.html',
  styleUrl: './tarvola-header.component.scss',
  host: { role: 'banner', '(mouseenter)': 'checkNetwork()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TarvolaHeaderComponent {
  readonly sidenavToggle = output();

  protected readonly road = inject(RoadService);
  protected readonly installer = inject(DesktopInstallerService);
  protected readonly downloadHistory = inject(DataDownloadService).history;
  private readonly links = inject(ExternalLinkService);
  private readonly appInfo = inject(AppInfoService);
  private readonly desktopService = inject(DesktopService);
  private readonly tours = inject(TarvolaTourGuideService);
  private readonly desktopTours = inject(DesktopTourGuideService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly dialogService = inject(DialogService);
  private readonly ending = inject(EndingService);
  private readonly loggedInUser = inject(LoggedInUserService);
  private readonly sessionStorageService = inject(SessionStorageService);
  private readonly windowWidth = inject(MobileService).windowWidth;

  /**
   * Field initialisers run from top to bottom, so this must stay below appInfo, which it reads.
   */
  protected readonly logo = `${environment.baseRef}assets/img/${this.appInfo.isDevelop ? 'logo_staging' : 'logo'}.svg`;
  protected readonly myQuillmarkUrl = environment.myQuillmarkUrl;
  /**
   * The comparison is strict: at 1124 pixels the desktop header is still expanded, at 1123 it
   * collapses. A window of 1100 pixels is collapsed on the desktop but expanded elsewhere.
   */
  protected readonly isHeaderCollapsed = computed(
    () => this.windowWidth() < leastWidth[this.road.isDesktop ? 'desktop' : 'other'],
  );

  constructor() {
    // The states are read in the effect body, because reads inside the timer callback would not be
    // tracked. If one changes after 300 ms, the cleanup cancels the pending timer and a new wait
    // of 500 ms begins with the new values. The cleanup also runs when the header is destroyed, so
    // no tour is created after that.
    effect((onCleanup) => {
      const sticks = this.sticks();
      const timer = setTimeout(() => this.desktopTours.createGeneral(...sticks), generalTourDelayMs);
      onCleanup(() => clearTimeout(timer));
    });
  }

  /** So that the hint on what is disabled names the synchronisation only when that could work. */
  protected checkNetwork(): void {
    // Asks only while the shell is offline, so moving the pointer over the header costs nothing
    // otherwise.
    if (this.desktopService.isShellOffline()) this.desktopService.updateNetIsOnline();
  }

  /**
   * The import is resolved once and then reused, so only the first opening has to wait for the
   * code.
   */
  protected async openDatabaseDialog(): Promise<void> {
    const { DatabaseConnectionDialogComponent } =
      await import('./database-dialog/database-connection-dialog.component');
    this.dialogService.open(DatabaseConnectionDialogComponent, { config: upperDialog('42rem') });
  }

  /**
   * The description names the web version. The dialog passes it on only when it reports without a
   * bridge.
   */
  protected async reportIssue(): Promise<void> {
    const { ReportIssueComponent } = await import('./report-issue/report-issue.component');
    const data = { applicationDescription: `Tarvola Web v${this.appInfo.frontendVersion}` };
    this.dialogService.open(ReportIssueComponent, { data, config: upperDialog('52rem') });
  }

  protected openManuals(): void {
    this.links.openUrl(`${environment.helpUrl}/tarvola-manuals/`);
  }

  /**
   * Starts the tours on request, without the delay that the effect applies. On the desktop the
   * general tour is first marked as unshown and then created with the current connection states,
   * and the tour for a connected device is marked as unshown as well.
   */
  protected showFirstSteps(): void {
    if (this.road.isDesktop) {
      this.desktopTours.setGeneralUnshown();
      this.desktopTours.createGeneral(...this.sticks(), true);
      this.desktopTours.setConnectedDeviceUnshown();
    } else {
      this.tours.showGeneralWebTourGuide(true);
    }
  }

  protected openLegalNotice(): void {
    this.links.openUrl(`${environment.legalSiteUrl}/legal-notice/`);
  }

  protected openAbout(): void {
    this.dialogService.open(AboutTarvolaComponent);
  }

  /**
   * The steps are passed as a callback, so the session storage stays untouched until the ending
   * service runs them. The storage is then cleared before any of the three ways of signing out
   * begins.
   */
  protected logout(): void {
    this.ending.end('Logout', () => {
      this.sessionStorageService.clear();
      const { desktop, phone } = this.road;
      // On a phone the page reloads once the bridge has answered, and an error leaves the page as
      // it is. Without desktop or phone, the sign-out goes through the logout$ subject.
      if (desktop) desktop.auth.logout();
      else if (phone) phone.auth.logout().subscribe({ next: () => location.reload(), error: noop });
      else this.loggedInUser.logout$.next();
    });
  }

  /**
   * As with logout, quitting happens only when the ending service calls back.
   */
  protected exit(): void {
    this.ending.end('Exit', () => this.road.shell.app.quit());
  }

  /**
   * The order counts, since callers spread the pair into createGeneral. Both values are booleans,
   * so the type checker would not notice a swap.
   */
  private sticks(): [bluetooth: boolean, remote: boolean] {
    return [this.connections.isBluetoothConnected(), this.connections.isRFConnected()];
  }
}
