/*
 * Shows a warning with a synchronise button while a shell is offline, and no alert otherwise. It
 * follows the isShellOffline signal, so it disappears by itself once DesktopService marks the
 * shell online. The click only starts the run and does not change that state directly.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { DesktopService } from '../desktop.service';

/** The way back online for a dialog whose work needs the cloud, and which covers the button in the header. */
@Component({
  selector: 'desktop-offline-alert',
  imports: [AlertComponent, MatButtonModule, MatIconModule],
  template: `
    @if (desktopService.isShellOffline()) {
      <quillmark-alert type="warning">
        <div class="row wrap">
          The app is offline.
          <button matButton type="button" (click)="desktopService.sync()">
            <mat-icon>sync</mat-icon>Synchronize to go online
          </button>
        </div>
      </quillmark-alert>
    }
  `,
  styles: ':host { display: contents; } quillmark-alert { align-items: center; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OfflineAlertComponent {
  /**
   * Protected and not private, because the template reads it.
   */
  protected readonly desktopService = inject(DesktopService);
}
