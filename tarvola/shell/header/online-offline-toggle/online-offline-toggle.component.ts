/*
 * Turns the desktop service's signals into a tooltip and passes clicks on to it. Being online and
 * having a network are two things: the shell can be offline while the network is there, and only
 * then does the tooltip offer to synchronise.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { DeviceConnectionService } from '#web/local/page/device-connection.service';

/** Shows whether the shell is online; a click synchronises. */
@Component({
  selector: 'desktop-online-offline-toggle',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './online-offline-toggle.component.html',
  styleUrl: './online-offline-toggle.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OnlineOfflineToggleComponent {
  private readonly deviceConnections = inject(DeviceConnectionService);
  protected readonly isLocal = inject(RoadService).isLocal;
  protected readonly desktopService = inject(DesktopService);

  protected readonly tooltip = computed(() => {
    const { isOnline, netIsOnline, syncTime } = this.desktopService;
    const latest = `latest sync: ${syncTime() || 'never'}`;
    if (isOnline()) return `Online, ${latest}`;
    return `Offline, ${latest}${netIsOnline() ? ' — click to synchronize and go online' : ''}`;
  });

  /**
   * Has the network state looked up again while offline, so that the tooltip's offer is up to
   * date. Online, the tooltip does not use it.
   */
  protected checkNetwork(): void {
    if (!this.desktopService.isOnline()) this.desktopService.updateNetIsOnline();
  }

  protected sync(): void {
    // Cleared before the synchronisation starts, so that nothing it sets off still finds the old
    // value.
    this.deviceConnections.didHandleInitialRefreshConnections = false;
    this.desktopService.sync();
  }
}
