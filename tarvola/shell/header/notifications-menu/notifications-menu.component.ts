/*
 * Derives the bell, its number and the panel's rows from two notification services and the list of
 * shared files not yet downloaded. All of it is computed from signals, so the component itself
 * stores only whether the panel is open. Opening the panel marks shared motion files as seen,
 * which can lower the number while the panel is in view.
 */
import { A11yModule } from '@angular/cdk/a11y';
import { type ConnectedPosition, OverlayModule } from '@angular/cdk/overlay';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { Router } from '@angular/router';
import { MotionFileService } from '#web/motion/files/motion-file.service';
import { ShareRequestNotificationService } from '../../notifications/share-request-notification.service';
import { SharedMotionNotificationService } from '../../notifications/shared-motion-notification.service';
import { DesktopInstallerService } from '../desktop-installer.service';

const mostFilesListed = 10;

/** The bell and its panel. Shared files are listed one by one on the desktop and summed up in a browser. */
@Component({
  selector: 'quillmark-notifications-menu',
  imports: [A11yModule, MatButtonModule, MatIconModule, OverlayModule],
  templateUrl: './notifications-menu.component.html',
  styleUrl: './notifications-menu.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotificationsMenuComponent {
  private readonly router = inject(Router);
  private readonly motionFileService = inject(MotionFileService);
  protected readonly sharedMotion = inject(SharedMotionNotificationService);
  protected readonly shareRequests = inject(ShareRequestNotificationService);
  protected readonly installer = inject(DesktopInstallerService);

  protected readonly isOpen = signal(false);
  protected readonly positions: ConnectedPosition[] = [
    { originX: 'end', originY: 'bottom', overlayX: 'end', overlayY: 'top' },
  ];

  private readonly files = this.motionFileService.unDownloadedSharedFiles;
  /**
   * Ten files fit the list exactly; with eleven, ten rows are shown and this turns true.
   */
  protected readonly hasMoreFiles = computed(() => this.files().length > mostFilesListed);
  protected readonly fileRows = computed(() =>
    this.files()
      .slice(0, mostFilesListed)
      .map(({ name, dataType, collarId, size, createdDateTime }) => ({
        name,
        content: `${dataType === 'ACC' ? 'Acceleration' : 'Magnetic field'} data · Collar ${collarId}`,
        facts: `${MotionFileService.formatSize(size ?? 0)} · ${MotionFileService.getRemainingDays(createdDateTime)}d left`,
      })),
  );

  /**
   * Files still to be downloaded count as unread even after the panel was opened.
   */
  private readonly hasUnreadMotionNotification = computed(
    () => this.files().length > 0 || this.sharedMotion.hasUnseenFiles(),
  );
  /**
   * Shared files add one however many there are: three share requests and twelve files make 4, not
   * 15.
   */
  protected readonly notificationsCount = computed(
    () => this.shareRequests.notifications().length + Number(this.hasUnreadMotionNotification()),
  );
  /**
   * A notification already seen no longer counts, but it keeps the bell in place so that it can be
   * read again.
   */
  protected readonly showNotificationsBell = computed(
    () => this.notificationsCount() > 0 || this.sharedMotion.notification() !== undefined,
  );

  protected open(): void {
    this.isOpen.set(true);
    if (this.sharedMotion.hasUnseenFiles()) this.sharedMotion.markAllAsSeen();
  }

  protected close(): void {
    this.isOpen.set(false);
  }

  /**
   * Waits for the navigation to end before the dialog is opened, so the dialog comes up after the
   * change of page and not during it.
   */
  protected async viewSharedFiles(): Promise<void> {
    this.close();
    await this.router.navigateByUrl('/motion');
    await this.motionFileService.openSharepointFilesDialog();
  }
}
