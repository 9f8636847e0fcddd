/*
 * Builds the toolbar's buttons from a fixed list and a state for each, worked out from the page's
 * inputs and the map services. A click either runs the button's action or toggles its panel, and
 * openButton holds the one panel that is open. Most switches belong to the page: the toolbar emits
 * the wanted value and shows it once the input has changed. Zooming, measuring and the GPS layers
 * act on the shared services directly.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { FiltersComponent } from '#web/table/page-filters/filters/filters.component';
import type { EventFilterRequest } from '#web/table/page-filters/request/page-filter-state';
import { MapCoverDirective } from '../../library/covers/map-cover.directive';
import { MapDistanceMeasurementService } from '../../library/map-distance-measurement.service';
import { MapService } from '../../library/map.service';
import { DrawingManagerService } from '../../shared/drawing-manager.service';
import { EXTERNAL_MAP_LAYERS_SERVICE, isProviderAvailable } from '../../shared/external-map-layers';
import { FeatureLayerDetailsService } from '../../shared/feature-layer-details.service';
import { type CollarChoice, CollarSelectionComponent } from '../collar-selection/collar-selection.component';
import { InfoPanelComponent } from '../info-panel/info-panel.component';
import { LayersCardComponent } from '../layers-card/layers-card.component';
import { type CompareOption, NearbyAnimalsComponent } from '../nearby-animals/nearby-animals.component';
import { type ToolbarButtonKind, toolbarButtons, type ToolbarButtonState } from './toolbar-buttons';

/** The buttons over the top right corner of a map, and their panels. It works on the map service's current map. */
@Component({
  selector: 'bm-map-toolbar',
  imports: [
    CardComponent,
    CollarSelectionComponent,
    FiltersComponent,
    InfoPanelComponent,
    LayersCardComponent,
    MapCoverDirective,
    MatIconModule,
    MatTooltipModule,
    NearbyAnimalsComponent,
  ],
  templateUrl: './map-toolbar.component.html',
  styleUrl: './map-toolbar.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MapToolbarComponent {
  readonly isDashboardPage = input<boolean>();
  readonly userPreferences = input<UserPreferencesDto | null>();
  readonly filtersToDisplay = input<readonly string[]>();
  readonly pageName = input<string>();
  readonly initialLastXRecordsValue = input<number>();
  /** HTML. */
  readonly infoText = input<string>();
  readonly showEval = input(false, { transform: booleanAttribute });
  readonly evalActive = input(false);
  readonly evalDisabled = input(false);
  readonly showGpsPositions = input(false, { transform: booleanAttribute });
  readonly showDeadReckoningPath = input(false, { transform: booleanAttribute });
  readonly deadReckoningPathActive = input(true);
  readonly showSpeedHeatmap = input(false, { transform: booleanAttribute });
  readonly speedHeatmapActive = input(false);
  readonly showCompareCollars = input(false, { transform: booleanAttribute });
  readonly compareOptions = input<readonly CompareOption[]>([]);
  readonly selectedCompareKeys = input<readonly string[]>([]);
  readonly hideSettingsBtn = input(false, { transform: booleanAttribute });
  readonly hideAutoFocus = input(false, { transform: booleanAttribute });
  readonly autoFocusEnabled = input(true);
  readonly isVirtualFenceEnabled = input(false, { transform: booleanAttribute });
  readonly selectedCollarIds = input<readonly number[] | null>();

  readonly filterValuesSaved = output<EventFilterRequest>();
  readonly autoFocusToggled = output<boolean>();
  readonly evalToggled = output<boolean>();
  readonly gpsPositionsToggled = output<boolean>();
  readonly deadReckoningPathToggled = output<boolean>();
  readonly speedHeatmapToggled = output<boolean>();
  readonly compareSelectionChanged = output<string[]>();
  readonly selectedCollarsFilterListChange = output<CollarChoice[]>();
  readonly virtualFenceZoomToCollar = output<{ collarId: number }>();

  private readonly mapService = inject(MapService);
  private readonly distanceMeasurement = inject(MapDistanceMeasurementService);
  private readonly drawingManager = inject(DrawingManagerService);
  private readonly featureLayerDetails = inject(FeatureLayerDetailsService);
  private readonly externalLayers = inject(EXTERNAL_MAP_LAYERS_SERVICE, { optional: true });
  private readonly dialogService = inject(DialogService);
  private readonly router = inject(Router);

  private readonly strip = viewChild.required<ElementRef<HTMLElement>>('strip');

  /** The button whose panel is open. The measure button counts as open while it measures. */
  protected readonly openButton = signal<ToolbarButtonKind | undefined>(undefined);
  protected readonly hasProvider = computed(() => isProviderAvailable(this.externalLayers));
  private readonly isFilterActive = signal(false);
  /**
   * Follows the page's input but can be flipped here, so the button responds at once and still
   * gives way to a new value from the page.
   */
  private readonly autoFocusEnabledState = linkedSignal(() => this.autoFocusEnabled());

  private readonly areGpsPositionsShown = computed(() => {
    // The getter below reads plain preferences, so this counter is what makes the value recompute
    // when a layer is switched.
    this.mapService.layerChanges();
    return this.mapService.areGpsLayersShown;
  });

  protected readonly buttons = computed(() => {
    const states = this.buttonStates();
    // Joins each button with its state, then drops the hidden ones. A button is active through its
    // own state or because its panel is open.
    return toolbarButtons
      .map((button) => ({ ...button, ...states[button.icon] }))
      .filter(({ isHidden }) => !isHidden)
      .map((button) => ({ ...button, isActive: button.isActive || button.icon === this.openButton() }));
  });

  /**
   * Counts visible buttons only: with two visible buttons before the open one it is 2, and with
   * nothing open it is -1.
   */
  protected readonly openPanelIndex = computed(() =>
    this.buttons().findIndex(({ icon }) => icon === this.openButton()),
  );

  constructor() {
    effect(() => {
      // Resetting the flag at the end lets the next measurement be noticed; it runs this effect
      // once more, which then returns here.
      if (!this.distanceMeasurement.measurementCompleted()) return;
      // Releases the measure button only. A panel that was opened in the meantime stays open.
      this.openButton.update((kind) => (kind === 'design_services' ? undefined : kind));
      this.distanceMeasurement.measurementCompleted.set(false);
    });
    effect(() => {
      const key = `${this.pageName()}_info_auto_opened`;
      // Waits until both the text and the page name are there. The mark in the session storage is
      // kept per page name, so each page opens its help by itself once in a browser session.
      if (!this.infoText() || !this.pageName() || sessionStorage.getItem(key) !== null) return;
      sessionStorage.setItem(key, 'true');
      this.openButton.set('info');
    });
  }

  protected onButtonClick({ icon, action }: ToolbarButtonState & { icon: ToolbarButtonKind }): void {
    // A button with an action has no panel to open, so clicking it closes whichever one is open.
    // Without an action, a second click on the same button closes its panel.
    const isOpening = !action && this.openButton() !== icon;
    this.featureLayerDetails.close();
    this.openButton.set(isOpening ? icon : undefined);
    // Runs last because toggleMeasurement sets openButton itself, which the line above would
    // otherwise undo.
    action?.();
  }

  /** The focus would go with the panel. */
  protected closePanel(): void {
    // Must come before openButton is cleared, since the index would then be -1. It also relies on
    // the strip's button elements standing in the same order as buttons, with no other button
    // before them.
    this.strip().nativeElement.querySelectorAll('button')[this.openPanelIndex()]?.focus();
    this.featureLayerDetails.close();
    this.openButton.set(undefined);
  }

  protected onFilterValuesSaved(values: EventFilterRequest): void {
    this.filterValuesSaved.emit(values);
    // One limit is enough to mark the filter as active. The badge then shows a fixed 1, not the
    // number of limits.
    this.isFilterActive.set(Boolean(values.lastX || values.beforeUTC || values.afterUTC));
  }

  /**
   * The record type demands an entry for each kind of button. An empty one, as for layers, means
   * visible, enabled and opening a panel.
   */
  private buttonStates(): Record<ToolbarButtonKind, ToolbarButtonState> {
    const compared = this.selectedCompareKeys().length;
    return {
      info: { isHidden: !this.infoText() },
      eval: {
        isHidden: !this.showEval(),
        isActive: this.evalActive(),
        disabled: this.evalDisabled(),
        badge: this.evalActive() && '!',
        action: () => this.toggleEvaluation(),
      },
      location_on: {
        isHidden: !this.showGpsPositions(),
        isActive: this.areGpsPositionsShown(),
        action: () => this.showGpsLayers(!this.areGpsPositionsShown()),
      },
      route: {
        isHidden: !this.showDeadReckoningPath(),
        isActive: this.deadReckoningPathActive(),
        // Emits only the opposite of the input. The button keeps its look until the page passes
        // the new value back in, and so does the speed button.
        action: () => this.deadReckoningPathToggled.emit(!this.deadReckoningPathActive()),
      },
      speed: {
        isHidden: !this.showSpeedHeatmap(),
        isActive: this.speedHeatmapActive(),
        action: () => this.speedHeatmapToggled.emit(!this.speedHeatmapActive()),
      },
      pets: { isHidden: !this.showCompareCollars(), isActive: compared > 0, badge: compared },
      filter_alt: { isHidden: !this.filtersToDisplay()?.length, badge: this.isFilterActive() && 1 },
      layers: {},
      settings: { isHidden: this.hideSettingsBtn(), action: () => this.openSettings() },
      design_services: {
        disabled: this.drawingManager.activeDrawingMode() === 'virtual-fence',
        // Disabled while a virtual fence is being drawn, so measuring can't be started from here
        // in the middle of that.
        action: () => this.toggleMeasurement(),
      },
      zoom_in: { action: () => this.mapService.map?.zoomIn() },
      zoom_out: { action: () => this.mapService.map?.zoomOut() },
      fullscreen: { action: () => this.mapService.resetZoomToPositions() },
      gps_fixed: {
        isHidden: this.hideAutoFocus(),
        isActive: this.autoFocusEnabledState(),
        action: () => this.toggleAutoFocus(),
      },
    };
  }

  /** The evaluation needs the GPS positions: it brings them along, and ends when they go. */
  private toggleEvaluation(): void {
    const on = !this.evalActive();
    this.evalToggled.emit(on);
    // Positions that are already shown are left alone. Ending the evaluation doesn't hide them
    // either.
    if (on && !this.areGpsPositionsShown()) this.showGpsLayers(true);
  }

  private showGpsLayers(on: boolean): void {
    this.mapService.toggleGpsLayers(on);
    this.gpsPositionsToggled.emit(on);
    // Here evalActive is still the page's last value. When toggleEvaluation brings the positions
    // along, on is true, so this can't cancel the evaluation that is just starting.
    if (!on && this.evalActive()) this.evalToggled.emit(false);
  }

  private toggleMeasurement(): void {
    // Taken from the drawing manager and not from openButton, which onButtonClick has already
    // cleared by now.
    const on = this.drawingManager.activeDrawingMode() !== 'distance-measurement';
    this.distanceMeasurement.distanceMeasurement(on);
    // Marks the button as open again while measuring. Switching off needs nothing here, as the
    // click has cleared it.
    if (on) this.openButton.set('design_services');
  }

  private toggleAutoFocus(): void {
    this.autoFocusEnabledState.update((isOn) => !isOn);
    // Emitted after the flip, so the page receives the new state: from true, a click sends false.
    this.autoFocusToggled.emit(this.autoFocusEnabledState());
  }

  private openSettings(): void {
    this.dialogService.open(ConfirmationDialogComponent, {
      data: { title: 'Open Map Settings?', message: 'Do you want to leave this page and navigate to map settings?' },
      // The page is left only after the user has confirmed; void discards the promise of the
      // navigation, whose outcome isn't used.
      afterConfirm: () => void this.router.navigate(['/preferences'], { queryParams: { wasLinkClicked: true } }),
    });
  }
}
