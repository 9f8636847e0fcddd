/*
 * Derives the state of the sidebar for several devices from three sources: the connections it
 * shows, those that are edited together, and the ids in the table selection. The edited ones yield
 * the shared configuration and decide whether there is a configuration tab; the ids tell which
 * devices are away and whether all have been read. Once all are known, an effect passes the ids
 * and the shared configuration to the draft service, and does so again when either changes. The
 * chosen tab is kept in local storage and so outlasts the component.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTabsModule } from '@angular/material/tabs';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DeviceConnection } from '#common/records/devices/connection';
import { DetailsTopBarItemComponent } from '#web/items/widgets/top-bar/details-top-bar-item/details-top-bar-item.component';
import { TopBarStripComponent } from '#web/items/widgets/top-bar/top-bar-strip/top-bar-strip.component';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DeviceConnectionService } from '../../page/device-connection.service';
import { LocalDeviceDraftService } from '../../sidebar/drafts/local-device-draft.service';
import { MultiUpdateConfigurationComponent } from '../configuration/multi-update-configuration.component';
import { sharedConfiguration } from '../configuration/shared-configuration';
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
    AlertComponent,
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
  /** Those that are edited together, also the ones that are away. */
  readonly editedConnections = input.required<readonly DeviceConnection[]>();
  readonly allLoaded = input(true);
  readonly closeSidebar = output();

  private readonly drafts = inject(LocalDeviceDraftService);
  private readonly connections = inject(DeviceConnectionService);
  /** It also has those that are still being read for the first time. */
  private readonly selectedIds = inject<TableSelectionService<number>>(TableSelectionService).selectionSignal;
  /**
   * With nothing stored, or with a text that is no number, the first tab is chosen.
   */
  private readonly chosenTabIndex = signal(Number(localStorage.getItem(tabIndexKey)) || 0);

  /**
   * Built from the edited connections, so a device that is away still takes part in the
   * comparison.
   */
  protected readonly shared = computed(() => sharedConfiguration(this.editedConnections()));
  protected readonly groups = computed(() => deviceGroups(this.deviceConnections()));
  protected readonly awayIds = computed(() => this.selectedIds().filter((id) => !this.connections.find(id)));
  /** What they have in common is known once each of them has been read. */
  protected readonly areAllKnown = computed(() =>
    this.selectedIds().every((id) => this.editedConnections().some(({ deviceId }) => deviceId === id)),
  );
  /**
   * One writable device is enough to show the configuration tab. Without it, the data tab moves
   * from index 2 to index 1.
   */
  protected readonly tabs = computed(() =>
    allTabs.filter(({ id }) => id !== 'configuration-tab' || this.editedConnections().some(({ write }) => write)),
  );
  /**
   * Limits the index without changing the chosen one. With 2 chosen and two tabs left, min(2, 1)
   * selects the data tab, and when the third tab returns, index 2 is the data tab again.
   */
  protected readonly selectedTabIndex = computed(() => Math.min(this.chosenTabIndex(), this.tabs().length - 1));

  constructor() {
    // Passes the signal itself and not its present value, so the service can read later selections
    // too.
    this.drafts.closeAfter(this.selectedIds);
    effect(() => {
      // Before all are known, the shared configuration would rest on only some of the selected
      // devices, and the drafts must not follow that. An empty selection counts as known.
      if (this.areAllKnown()) this.drafts.follow(this.selectedIds(), this.shared());
    });
  }

  protected onTabChange(index: number): void {
    this.chosenTabIndex.set(index);
    localStorage.setItem(tabIndexKey, String(index));
  }
}
