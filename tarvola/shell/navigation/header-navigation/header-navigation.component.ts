import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { DesktopService } from '#web/local/state/desktop.service';
import { RoadService } from '../../bridge/road.service';
import { NavigationCaptionComponent } from '../navigation-caption.component';
import { eventLink, forHost, type NavigationItem, navigationItems, withEntry } from '../navigation-items';

/** The navigation of wide windows. A list opens under the pointer, or while the keyboard is inside its item. */
@Component({
  selector: 'quillmark-header-navigation',
  imports: [MatIconModule, MatTooltipModule, NavigationCaptionComponent, RouterLink, RouterLinkActive],
  templateUrl: './header-navigation.component.html',
  styleUrl: './header-navigation.component.scss',
  host: { role: 'navigation', 'aria-label': 'Main' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderNavigationComponent {
  private readonly isDesktop = inject(RoadService).isDesktop;
  protected readonly desktopService = inject(DesktopService);

  /** The item whose list has done its job and stays shut until the user comes to it again. */
  protected readonly dismissed = signal<NavigationItem | undefined>(undefined);

  protected readonly items = computed(() => {
    const { local, map, devices, animals, commands, events, data } = navigationItems;
    const allEvents = withEntry(events, { ...eventLink('CollarLog'), desktopOnly: true });
    return forHost([{ ...local, desktopOnly: true }, map, devices, animals, commands, allEvents, data], this.isDesktop);
  });
}
