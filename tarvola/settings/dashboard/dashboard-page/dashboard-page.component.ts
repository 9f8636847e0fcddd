/*
 * Puts together the start page from two filter sets, one for collars and one for animals, and lets
 * the tab of the tree decide which is shown. A choice of filter passes through `onFilterChange`,
 * which clears the table selection and activates the filter; the filter set then updates its own
 * records. The tab comes from a shared service, so a change made elsewhere also switches this
 * page.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTabsModule } from '@angular/material/tabs';
import { MobileService } from '#web/core/services/mobile.service';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { DashboardService } from '#web/items/user/dashboard.service';
import { UserService } from '#web/items/user/user.service';
import { MapPageComponent } from '#web/map-pages/map-page/map-page.component';
import { SideBarService } from '#web/shared/layout/side-bar.service';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DashboardFilters } from '../dashboard-filters';
import { FilterChipsComponent } from '../filter-chips/filter-chips.component';
import { AnimalsDashboardComponent } from '../tables/animals-dashboard.component';
import { CollarsDashboardComponent } from '../tables/collars-dashboard.component';

/** The start page: the collars or animals that one saved filter selects, as a table and on the map. */
@Component({
  selector: 'quillmark-dashboard-page',
  imports: [
    AnimalsDashboardComponent,
    CollarsDashboardComponent,
    FilterChipsComponent,
    MapPageComponent,
    MatIconModule,
    MatTabsModule,
  ],
  templateUrl: './dashboard-page.component.html',
  styleUrl: './dashboard-page.component.scss',
  host: { '[class.narrow]': 'isNarrow()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DashboardPageComponent {
  protected readonly treeSelection = inject(TreeSelectionService);
  protected readonly isNarrow = inject(MobileService).isOn;
  private readonly tableSelection = inject(TableSelectionService);
  private readonly userPreferences = inject(UserService).userPreferences;
  private readonly isFirstLoad = inject(DashboardService).isFirstLoad;

  /**
   * Both sets exist from the start, whichever tab is open, so each also corrects its active filter
   * while it is out of view. They are created in field initialisers because their constructor
   * needs the injection context.
   */
  protected readonly collars = new DashboardFilters('collar');
  protected readonly animals = new DashboardFilters('animal');
  protected readonly isMapView = signal(false);
  /**
   * Needs both the user's preferences and the end of the first dashboard load; either one alone is
   * not enough.
   */
  protected readonly isReady = computed(() => !!this.userPreferences() && !this.isFirstLoad());
  protected readonly isAnimalView = computed(() => this.treeSelection.tab() === 'animal');
  /**
   * Every tab other than `animal` falls back to the collars.
   */
  protected readonly shown = computed(() => (this.isAnimalView() ? this.animals : this.collars));

  /**
   * Opening the page switches the shared side bar on.
   */
  constructor() {
    inject(SideBarService).isOn.set(true);
  }

  /**
   * The caller passes the set that the chips belong to, so the id is applied to the right kind.
   * The ticked rows are dropped first because they were chosen from the previous filter's records.
   */
  protected onFilterChange(filters: DashboardFilters, id: number): void {
    this.tableSelection.deselectAll();
    filters.activate(id);
  }
}
