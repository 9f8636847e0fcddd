/*
 * Brings the item tree, the toolbar, the map and the track playback together, either as a page of
 * its own or as part of a dashboard. The state lives in signals: inputs and injected services feed
 * the computed values, and those decide whether there is a sidebar, which species map applies and
 * whether a playback may run. Two effects work the other way and push the shown item kind to the
 * details panel and the mobile state to the map service. The filter, the map and the tree
 * selection come from services that this component does not provide itself, so changes made here
 * reach their other users too.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { MatBadgeModule } from '@angular/material/badge';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { ItemTarget } from '#common/records/enumerations/item';
import { MobileService } from '#web/core/services/mobile.service';
import { UtilService } from '#web/core/services/util.service';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { PositionService } from '#web/items/positions/position.service';
import { MobileCollarsSelectionComponent } from '#web/items/tree/mobile-collars-selection/mobile-collars-selection.component';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { TreeviewComponent } from '#web/items/tree/treeview/treeview.component';
import { UserService } from '#web/items/user/user.service';
import { MapCoverDirective } from '#web/map/library/covers/map-cover.directive';
import { MapFilterService } from '#web/map/library/map-filter.service';
import { MapService } from '#web/map/library/map.service';
import { MapToolbarComponent } from '#web/map/panels/map-toolbar/map-toolbar.component';
import { TrackplayComponent } from '#web/map/trackplay/trackplay.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { LeftSidebarTabsComponent } from '#web/shared/layout/left-sidebar-tabs/left-sidebar-tabs.component';
import { TarvolaTourGuideService } from '#web/tours/tarvola-tour-guide.service';
import { mapFilters } from '../map-filters';
import { TarvolaMapComponent } from '../tarvola-map/tarvola-map.component';
import { MapDetailsPanelComponent } from './details-panel/map-details-panel.component';
import { MapDetailsPanelService } from './details-panel/map-details-panel.service';

/** The positions of the items picked in the tree or, inside a dashboard, of those that the dashboard names. */
@Component({
  selector: 'quillmark-map-page',
  imports: [
    LeftSidebarTabsComponent,
    MapCoverDirective,
    MapDetailsPanelComponent,
    MapToolbarComponent,
    MatBadgeModule,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    TarvolaMapComponent,
    TrackplayComponent,
    TreeviewComponent,
  ],
  templateUrl: './map-page.component.html',
  styleUrl: './map-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MapPageComponent {
  readonly isDashboardPage = input(false, { transform: booleanAttribute });
  readonly pageName = input('map');
  readonly dashboardIds = input<readonly number[]>();
  readonly dashboardType = input<ItemTarget>();

  protected readonly treeSelection = inject(TreeSelectionService);
  protected readonly mapService = inject(MapService);
  protected readonly mapFilter = inject(MapFilterService);
  protected readonly userService = inject(UserService);
  protected readonly mapPositions = inject(PositionService).mapPositions;
  protected readonly tours = inject(TarvolaTourGuideService);
  private readonly mobileService = inject(MobileService);
  private readonly speciesService = inject(AnimalSpeciesService);
  private readonly dialogService = inject(DialogService);

  protected readonly mapFilters = mapFilters;
  protected readonly autoFocus = signal(true);
  /**
   * Holds the bare choice. Nothing in this class clears it when canPlay turns false, so a playback
   * that stopped because the window became narrow is active again once the sidebar is back.
   */
  protected readonly isPlaybackChosen = signal(false);

  /**
   * Also a condition of canPlay: inside a dashboard or in mobile mode there is neither a sidebar
   * nor a playback.
   */
  protected readonly hasSidebar = computed(() => !this.isDashboardPage() && !this.mobileService.isOn());
  /**
   * Any tab other than 'animal' counts as 'collar', so that speciesMap below has a key to look up
   * whatever the tab is.
   */
  protected readonly treeKind = computed(() => (this.treeSelection.tab() === 'animal' ? 'animal' : 'collar'));
  protected readonly speciesMap = computed(() => this.speciesService.speciesMap[this.treeKind()]());
  /**
   * One item with positions is enough: lists of 0 and 3 positions give true, while lists of 0 and
   * 0, or no items, give false.
   */
  protected readonly canPlay = computed(
    () => this.hasSidebar() && this.mapPositions.value().some(({ positions }) => positions.length > 0),
  );
  /** Without its bar a playback could not be closed, and the map would stay empty. */
  protected readonly isPlaybackActive = computed(() => this.isPlaybackChosen() && this.canPlay());

  constructor() {
    // Fetched here because inject works while the constructor runs, but would throw inside the
    // effect's callback.
    const detailsPanel = inject(MapDetailsPanelService);
    effect(() => {
      // A dashboard's type wins over the tree's tab. A kind that is neither animal nor collar
      // leaves the panel on the type it had before.
      const kind = this.dashboardType() ?? this.treeSelection.tab();
      if (kind === 'animal' || kind === 'collar') detailsPanel.selectedItemType.set(kind);
    });
    // The sidebar comes and goes with the window's width, and reports only its own button.
    effect(() => this.mapService.onLeftSidebarToggle(this.mobileService.isOn()));
    // The signal is taken out now, since inject is not possible in the destroy callback. The
    // service can outlive the page, and without the reset its count would go on showing filters of
    // a page that is gone.
    const { activeFiltersCount } = inject(UtilService);
    inject(DestroyRef).onDestroy(() => activeFiltersCount.set(0));
  }

  protected openSelectionDialog(): void {
    // The data is a snapshot: the tab and the focus setting are read once, at opening. From then
    // on a change of tab in the dialog goes straight to the tree selection, without waiting for a
    // confirmation.
    this.dialogService.open(MobileCollarsSelectionComponent, {
      data: {
        type: 'events',
        dialogTitle: 'Select Data',
        activeTabIndex: this.treeSelection.tabIndex(),
        autoFocusEnabled: this.autoFocus(),
      },
      afterOpened: (dialog) =>
        dialog.collarsAnimalsToggle.subscribe((change) => this.treeSelection.onMatTabChange(change)),
    });
  }
}
