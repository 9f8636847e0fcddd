/*
 * Builds the list of the side menu once from the host flags and remembers which groups are
 * unfolded. `itemsOf` picks from the shared destinations and leaves it to `forHost` to remove what
 * is marked for the desktop. Groups are remembered by their captions, so two groups must not have
 * the same one.
 */
import { ChangeDetectionStrategy, Component, inject, output, signal } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { AppInfoService } from '#web/core/services/app-info.service';
import { NavigationCaptionComponent } from '../navigation-caption.component';
import { deadReckoningLink, forHost, navigationItems, withEntry } from '../navigation-items';

function itemsOf({ isDesktop, isMobile, isDevelop }: AppInfoService) {
  const { local, map, devices, animals, commands, events, data } = navigationItems;
  // In a plain browser neither flag is set, and the menu starts with the map.
  const first = isDesktop || isMobile ? [local] : [];
  const last = isMobile && isDevelop ? [{ caption: 'Logs', icon: 'list_alt', link: '/logs' }] : [];
  // Added on every host without a test, since the link is marked `desktopOnly` and `forHost` takes
  // it out again elsewhere.
  const allData = withEntry(data, deadReckoningLink);
  return forHost([...first, map, devices, animals, commands, events, allData, ...last], isDesktop);
}

/** The navigation of narrow windows. */
@Component({
  selector: 'quillmark-side-menu',
  imports: [MatIconModule, MatTooltipModule, NavigationCaptionComponent, RouterLink, RouterLinkActive],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SideMenuComponent {
  readonly closeSidenav = output();

  protected readonly desktopService = inject(DesktopService);
  protected readonly items = itemsOf(inject(AppInfoService));
  /** The captions of the unfolded groups. */
  protected readonly unfolded = signal<readonly string[]>([]);

  protected toggle(group: string): void {
    // Builds a new array each time: a signal compares by identity and would not report a change
    // made in place.
    this.unfolded.update((groups) =>
      groups.includes(group) ? groups.filter((other) => other !== group) : [...groups, group],
    );
  }

  /** Only the data group stays as the user left it. */
  protected onClose(): void {
    this.closeSidenav.emit();
    // With Devices and DATA unfolded, only DATA is left after closing.
    this.unfolded.update((groups) => groups.filter((group) => group === navigationItems.data.caption));
  }
}
