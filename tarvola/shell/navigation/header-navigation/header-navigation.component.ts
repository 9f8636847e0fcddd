/*
 * Builds the main navigation as a list of items that follows the host and the user's data. Items
 * are derived from the shared definitions, filtered by forHost, and recomputed when dead reckoning
 * sessions appear or vanish. The current address is combined with the calibration state to mark an
 * entry whose work goes on in the background.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router, RouterLink, RouterLinkActive } from '@angular/router';
import { map } from 'rxjs';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { DeadReckoningControlService } from '#web/motion/dead-reckoning/dead-reckoning-control.service';
import { DeadReckoningSessionService } from '#web/motion/dead-reckoning/dead-reckoning-session.service';
import { NavigationCaptionComponent } from '../navigation-caption.component';
import {
  deadReckoningLink,
  eventLink,
  forHost,
  type NavigationItem,
  navigationItems,
  withEntry,
} from '../navigation-items';

/** The navigation of wide windows. A list opens under the pointer, or while the keyboard is inside its item. */
@Component({
  selector: 'quillmark-header-navigation',
  imports: [
    MatIconModule,
    MatProgressSpinnerModule,
    MatTooltipModule,
    NavigationCaptionComponent,
    RouterLink,
    RouterLinkActive,
  ],
  templateUrl: './header-navigation.component.html',
  styleUrl: './header-navigation.component.scss',
  host: { role: 'navigation', 'aria-label': 'Main' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderNavigationComponent {
  private readonly isDesktop = inject(RoadService).isDesktop;
  protected readonly desktopService = inject(DesktopService);
  private readonly router = inject(Router);
  private readonly isCalibrating = inject(DeadReckoningControlService).isWorking;
  private readonly deadReckoningSessions = inject(DeadReckoningSessionService).tableData;

  /**
   * Reduced to a boolean, so that the items are not rebuilt when the number of sessions goes from
   * 2 to 3.
   */
  private readonly hasSessions = computed(() => this.deadReckoningSessions().length > 0);
  /**
   * Any router event serves as a prompt to read the address again. Equal addresses do not notify,
   * so the many events of one navigation cause few updates.
   */
  private readonly currentUrl = toSignal(this.router.events.pipe(map(() => this.router.url)), {
    initialValue: this.router.url,
  });

  /** The entry whose page has work running, while the user is on another page. */
  protected readonly busyEntry = computed(() =>
    this.isCalibrating() && !this.currentUrl().startsWith(deadReckoningLink.link) ? deadReckoningLink : undefined,
  );

  /** The item whose list has done its job and stays shut until the user comes to it again. */
  protected readonly dismissed = signal<NavigationItem | undefined>(undefined);

  /**
   * The array gives the order in which the items are passed to forHost.
   */
  protected readonly items = computed(() => {
    // The map item is left out here, because a local variable of that name would hide the imported
    // rxjs operator.
    const { local, devices, animals, commands, events, data } = navigationItems;
    const allEvents = withEntry(events, { ...eventLink('CollarLog'), desktopOnly: true });
    // The entry is there only while at least one session exists, and goes when the last one does.
    const allData = this.hasSessions() ? withEntry(data, deadReckoningLink) : data;
    // The spread marks a copy as desktop only and leaves the shared definition unchanged.
    return forHost(
      [{ ...local, desktopOnly: true }, navigationItems.map, devices, animals, commands, allEvents, allData],
      this.isDesktop,
    );
  });
}
