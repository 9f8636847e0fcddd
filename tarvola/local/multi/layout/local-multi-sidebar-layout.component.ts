import { ChangeDetectionStrategy, Component, computed, inject, input, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTabsModule } from '@angular/material/tabs';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DeviceConnection } from '#common/records/devices/connection';
import { DetailsTopBarItemComponent } from '#web/items/widgets/top-bar/details-top-bar-item/details-top-bar-item.component';
import { TopBarStripComponent } from '#web/items/widgets/top-bar/top-bar-strip/top-bar-strip.component';
import { LocalDeviceDraftService } from '../../sidebar/drafts/local-device-draft.service';
import { MultiUpdateConfigurationComponent } from '../configuration/multi-update-configuration.component';
import { MultiDataComponent } from '../data/multi-data.component';
import { MultiTelemetryComponent } from '../telemetry/multi-telemetry.component';
import { deviceGroups } from './device-groups';

/** One value serves all users. It counts only the tabs that are shown. */
const tabIndexKey = 'desktop-multi-activeTabIndex';

const allTabs = [
  { id: 'telemetry-tab', label: 'Telemetry', icon: 'settings_input_antenna' },
  { id: 'configuration-tab', label: 'Configuration', icon: 'settings' },
  { id: 'data-tab', label: 'Data', icon: 'download' },
] as const;

/** Compares, configures and downloads several connected devices together. */
@Component({
  selector: 'desktop-local-multi-sidebar-layout',
  imports: [
    DetailsTopBarItemComponent,
    MatButtonModule,
    MatIconModule,
    MatTabsModule,
    MatTooltipModule,
    MultiDataComponent,
    MultiTelemetryComponent,
    MultiUpdateConfigurationComponent,
    TopBarStripComponent,
  ],
  templateUrl: './local-multi-sidebar-layout.component.html',
  styleUrl: './local-multi-sidebar-layout.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LocalMultiSidebarLayoutComponent {
  readonly deviceConnections = input.required<readonly DeviceConnection[]>();
  readonly allLoaded = input(true);
  readonly closeSidebar = output();

  private readonly drafts = inject(LocalDeviceDraftService);
  private readonly chosenTabIndex = signal(Number(localStorage.getItem(tabIndexKey)) || 0);

  protected readonly groups = computed(() => deviceGroups(this.deviceConnections()));
  protected readonly tabs = computed(() =>
    allTabs.filter(({ id }) => id !== 'configuration-tab' || this.deviceConnections().some(({ write }) => write)),
  );
  protected readonly selectedTabIndex = computed(() => Math.min(this.chosenTabIndex(), this.tabs().length - 1));

  protected onTabChange(index: number): void {
    this.drafts.keepEdits();
    this.chosenTabIndex.set(index);
    localStorage.setItem(tabIndexKey, String(index));
  }
}
