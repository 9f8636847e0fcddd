/*
 * Holds the state around a collar's map: whether the table is shown, how wide its panel is, and
 * which dialogs open from it. A new collar id resets the map's view through the map service.
 * Dragging works in two steps, as startResize must note the width before resize can add the
 * distance travelled. Filters chosen in the dialog go straight to the map filter service and are
 * not kept here.
 */
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { MobileService } from '#web/core/services/mobile.service';
import { PositionService } from '#web/items/positions/position.service';
import { MobileCollarsSelectionComponent } from '#web/items/tree/mobile-collars-selection/mobile-collars-selection.component';
import { UserService } from '#web/items/user/user.service';
import { mapFilters } from '#web/map-pages/map-filters';
import { TarvolaMapComponent } from '#web/map-pages/tarvola-map/tarvola-map.component';
import { MapCoverDirective } from '#web/map/library/covers/map-cover.directive';
import { MapFilterService } from '#web/map/library/map-filter.service';
import { MapService } from '#web/map/library/map.service';
import { MapToolbarComponent } from '#web/map/panels/map-toolbar/map-toolbar.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { SideBarService } from '#web/shared/layout/side-bar.service';
import { PointerDragDirective, type Travel } from '#web/shared/pointer-drag/pointer-drag.directive';
import { FloatingButtonsComponent } from '#web/table/floating-buttons/floating-buttons.component';
import { FloatingButtonTypes } from '#web/table/selection/floating-button-types';
import { EventFiltersDialogComponent } from '../event-filters-dialog/event-filters-dialog.component';
import { PositionsTableComponent } from '../positions-table/positions-table.component';

/**
 * In pixels, like the offsetWidth that a drag starts from.
 */
const leastPanelWidth = 50;

/** One collar's positions on a map and, beside it, in a table. */
@Component({
  selector: 'quillmark-details-map',
  imports: [
    FloatingButtonsComponent,
    MapCoverDirective,
    MapToolbarComponent,
    MatButtonModule,
    MatIconModule,
    MatProgressSpinnerModule,
    MatTooltipModule,
    PointerDragDirective,
    PositionsTableComponent,
    TarvolaMapComponent,
  ],
  templateUrl: './details-map.component.html',
  styleUrl: './details-map.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DetailsMapComponent {
  readonly collarId = input.required<number>();

  /**
   * Its state decides how the table starts out: hidden only while the side bar is on and no wider
   * than 500. At 500 the table is hidden, at 501 it is shown.
   */
  private readonly sideBar = inject(SideBarService);
  private readonly dialogService = inject(DialogService);
  /**
   * Stays the same throughout a drag, so that every move is reckoned from the same start.
   */
  private widthBeforeDrag = 0;

  protected readonly mapService = inject(MapService);
  protected readonly mapFilter = inject(MapFilterService);
  protected readonly isNarrow = inject(MobileService).isOn;
  protected readonly userPreferences = inject(UserService).userPreferences;
  protected readonly isLoading = inject(PositionService).mapPositions.isLoading;

  protected readonly filtersToDisplay = mapFilters;
  protected readonly phoneButtons = [FloatingButtonTypes.Select, FloatingButtonTypes.Filter];
  protected readonly panelWidth = signal(300);
  protected readonly autoFocus = signal(true);

  /** The user's choice holds until the side bar changes. */
  protected readonly isTableShown = linkedSignal(() => !this.sideBar.isOn() || this.sideBar.width() > 500);

  constructor() {
    // In a list's side bar the next collar may be far away, and its map would look empty in the old view.
    effect(() => {
      // Read for the dependency alone. The reset runs untracked, or signals read within it could
      // reset the view while the same collar is still shown.
      this.collarId();
      untracked(() => this.mapService.softReset());
    });
  }

  /**
   * Measures the panel as it is laid out rather than taking panelWidth, since the two can differ
   * when the styles limit the panel.
   */
  protected startResize(panel: HTMLElement): void {
    this.widthBeforeDrag = panel.offsetWidth;
  }

  /**
   * Takes x as the whole distance since the drag began, not as the step since the last move. From
   * 300, an x of 40 gives 340. An x of -260 would give 40, which is below the least width and is
   * ignored, so the panel keeps its last width instead of snapping to 50.
   */
  protected resize({ x }: Travel): void {
    const width = Math.round(this.widthBeforeDrag + x);
    if (width >= leastPanelWidth) this.panelWidth.set(width);
  }

  /**
   * The collar's id is not passed on; the dialog learns only the kind of data, its title and the
   * tab to begin with.
   */
  protected openSelection(): void {
    const data = { type: 'events', dialogTitle: 'Select Data', activeTabIndex: 0 };
    this.dialogService.open(MobileCollarsSelectionComponent, { data });
  }

  protected openFilters(): void {
    this.dialogService.open(EventFiltersDialogComponent, {
      data: { filtersToDisplay: this.filtersToDisplay, pageName: 'map' },
      // The dialog's output exists only once it has been opened, hence the callback. Angular ends
      // the subscription when the dialog component is destroyed, so there is nothing to
      // unsubscribe.
      afterOpened: (dialog) => dialog.filtersChanged.subscribe((values) => this.mapFilter.onFilterChanged(values)),
    });
  }
}
