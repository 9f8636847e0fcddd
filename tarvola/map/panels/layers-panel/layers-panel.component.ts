/*
 * Builds the lists of layers and base maps from two sources, the map service's preferences and an
 * optional external provider, and sends each choice back to its source. The preferences aren't
 * signals, so the layer list depends on the map service's change counter instead. Base maps are
 * shown for one provider at a time, as viewTab says. A click on a feature layer also opens its
 * details through the shared details service.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { MatRadioModule } from '@angular/material/radio';
import { MatTooltipModule } from '@angular/material/tooltip';
import { layerPreferences, type MapLayerId } from '../../library/map-preferences';
import { type MapType, mapTypes } from '../../library/map-types';
import { MapService } from '../../library/map.service';
import {
  type BasemapChoice,
  type BasemapProvider,
  EXTERNAL_MAP_LAYERS_SERVICE,
  type FeatureLayerEntry,
  isProviderAvailable,
} from '../../shared/external-map-layers';
import { FeatureLayerDetailsService } from '../../shared/feature-layer-details.service';
import { truncateLabel } from '../../shared/truncate-label';

interface OwnLayer {
  id: MapLayerId;
  label: string;
  /**
   * Gets a lookup of the current switches, so a rule can depend on other layers. A disabled layer
   * keeps its own switch and can still show as checked.
   */
  isDisabled?: (isOn: (id: MapLayerId) => boolean) => boolean;
  disabledTooltip?: string;
}

const ownLayers: OwnLayer[] = [
  { id: 'speciesIcon', label: 'Species Icon' },
  { id: 'lightCondition', label: 'Light Condition' },
  { id: 'tracks', label: 'Tracks' },
  { id: 'trackArrows', label: 'Track Arrows', isDisabled: (isOn) => !isOn('tracks') },
  {
    id: 'markers',
    label: 'Markers',
    isDisabled: (isOn) => isOn('lightCondition'),
    disabledTooltip: 'Turn off Light Condition to enable Markers',
  },
  {
    id: 'clustering',
    label: 'Clustering',
    // Clustering needs something to gather: it is disabled only when both kinds of markers are
    // off.
    isDisabled: (isOn) => !isOn('markers') && !isOn('lightCondition'),
    disabledTooltip: 'Turn on Markers or Light Condition to enable Clustering',
  },
];

const ownBaseMaps: [MapType, string][] = [
  ['satellite', 'Satellite'],
  ['hybrid', 'Hybrid'],
  ['roadmap', 'Road Map'],
  ['terrain', 'Terrain'],
];

const listedFeatureLayers = 10;
const labelLength = 19;

/** Switches the map's own layers and base maps and, when there is a provider, the ArcGIS ones. */
@Component({
  selector: 'bm-layers-panel',
  imports: [MatButtonModule, MatButtonToggleModule, MatCheckboxModule, MatIconModule, MatRadioModule, MatTooltipModule],
  templateUrl: './layers-panel.component.html',
  styleUrl: './layers-panel.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LayersPanelComponent {
  protected readonly mapService = inject(MapService);
  private readonly externalLayers = inject(EXTERNAL_MAP_LAYERS_SERVICE, { optional: true });
  private readonly details = inject(FeatureLayerDetailsService);

  protected readonly provider = computed(() => (isProviderAvailable(this.externalLayers) ? this.externalLayers : null));
  /**
   * Evaluated once, on creation: the external tab opens first only if the user is signed in and
   * its base map is in use.
   */
  protected readonly viewTab = signal<BasemapProvider>(
    this.provider()?.authenticated?.() && this.provider()?.provider?.() === 'esri' ? 'esri' : 'tarvola',
  );
  protected readonly showAllFeatureLayers = signal(false);

  protected readonly layers = computed(() => {
    // Read only for the dependency. The preferences object is changed in place, and without this
    // the list would never be recomputed.
    this.mapService.layerChanges();
    const isOn = (id: MapLayerId) => this.mapService.userPreferences?.[layerPreferences[id]] ?? false;
    return ownLayers.map((layer) => ({
      ...layer,
      checked: isOn(layer.id),
      disabled: layer.isDisabled?.(isOn) ?? false,
    }));
  });

  private readonly featureLayers = computed(() => this.provider()?.layers() ?? []);
  /**
   * An end of undefined makes slice return everything. Of 14 layers, 10 are listed and
   * hiddenLayerCount is 4; with all shown it is 0.
   */
  protected readonly visibleFeatureLayers = computed(() =>
    this.featureLayers()
      .slice(0, this.showAllFeatureLayers() ? undefined : listedFeatureLayers)
      .map((layer) => ({ ...layer, ...truncateLabel(layer.label, labelLength) })),
  );
  protected readonly hiddenLayerCount = computed(
    () => this.featureLayers().length - this.visibleFeatureLayers().length,
  );

  protected readonly visibleBaseTiles = computed<{ key: string; label: string; choice: BasemapChoice }[]>(() => {
    // False on the own tab and undefined without a provider; both lead to the own base maps.
    const options = this.viewTab() === 'esri' && this.provider()?.baseTileOptions();
    return options
      ? options.map((option) => ({ ...option, choice: { provider: 'esri', tile: option.key } }))
      : ownBaseMaps.map(([mapType, label]) => ({
          key: `tarvola/${mapType}`,
          label,
          choice: { provider: 'tarvola', mapType },
        }));
  });

  constructor() {
    effect(() => {
      // Compared with false on purpose: a provider that has no sign-in state gives undefined, and
      // the tab then stays as it is.
      if (this.provider()?.authenticated?.() === false) this.viewTab.set('tarvola');
    });
  }

  /**
   * Returns a key of the same form as in visibleBaseTiles, so the two can be compared. The own key
   * is used unless the external provider is in use and names an active tile; a missing mapProvider
   * counts as index 0.
   */
  protected activeTileKey(): string {
    const provider = this.provider();
    const externalKey = provider?.provider?.() === 'esri' && provider.activeBaseTileKey?.();
    return externalKey || `tarvola/${mapTypes[this.mapService.userPreferences?.mapProvider ?? 0]}`;
  }

  protected onBaseTileChange(choice: BasemapChoice): void {
    // An injected external service gets every choice, the own base maps included. The map service
    // is called directly only when there is none.
    if (this.externalLayers) this.externalLayers.setBasemap(choice);
    else if (choice.provider === 'tarvola') this.mapService.setMapType(choice.mapType);
  }

  protected onFeatureLayerClick({ key, checked }: FeatureLayerEntry): void {
    // A click never switches a layer off; on a checked one it only opens the details.
    if (!checked) this.provider()?.toggle(key, true);
    this.details.open(key);
  }
}
