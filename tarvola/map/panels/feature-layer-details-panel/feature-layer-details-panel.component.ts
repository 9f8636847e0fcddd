/*
 * Shows one feature layer, looked up by key among the provider's layers, and passes the user's
 * changes back to that provider. The legend is loaded anew for each key, and the transparency
 * starts from what the layer or the legend states. Which layer is open is decided in
 * FeatureLayerDetailsService, so selecting and removing go through it. Without a provider the
 * layer list is empty and changes reach nobody.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  resource,
  signal,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatSelectModule } from '@angular/material/select';
import { MatSliderModule } from '@angular/material/slider';
import { MatTooltipModule } from '@angular/material/tooltip';
import { clamp } from '#common/clamp';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { AreYouSureComponent } from '#web/shared/dialogs/are-you-sure/are-you-sure.component';
import {
  EXTERNAL_MAP_LAYERS_SERVICE,
  type FeatureLayerEntry,
  type LegendEntry,
} from '../../shared/external-map-layers';
import { FeatureLayerDetailsService } from '../../shared/feature-layer-details.service';

/** One feature layer's legend, transparency and actions. */
@Component({
  selector: 'bm-feature-layer-details-panel',
  imports: [MatButtonModule, MatIconModule, MatSelectModule, MatSliderModule, MatTooltipModule],
  templateUrl: './feature-layer-details-panel.component.html',
  styleUrl: './feature-layer-details-panel.component.scss',
  host: { '(window:pointerup)': 'isSliderInUse.set(false)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeatureLayerDetailsPanelComponent {
  readonly layerKey = input.required<string>();

  protected readonly provider = inject(EXTERNAL_MAP_LAYERS_SERVICE, { optional: true });
  private readonly details = inject(FeatureLayerDetailsService);
  private readonly dialogService = inject(DialogService);

  protected readonly sliderMarks = [0, 25, 50, 75, 100];
  /**
   * Ended by the window's pointerup, because the pointer may have left the slider when it is
   * released.
   */
  protected readonly isSliderInUse = signal(false);
  protected readonly layers = computed(() => this.provider?.layers() ?? []);
  protected readonly layer = computed(() => this.layers().find(({ key }) => key === this.layerKey()));

  /** The answer for a layer that the user has left is dropped. */
  protected readonly legendRequest = resource({
    params: () => this.layerKey(),
    loader: async ({ params: key }) => this.provider?.legend?.(key),
  });
  /**
   * Undefined while loading, after a failed load, and when the provider offers no legend.
   */
  protected readonly legend = computed(() => (this.legendRequest.hasValue() ? this.legendRequest.value() : undefined));

  /**
   * The layer's own value wins, even when it is 0; the legend's counts only if the layer states
   * none. What the user sets holds until the layer or legend changes.
   */
  protected readonly transparency = linkedSignal(() => this.layer()?.transparency ?? this.legend()?.transparency ?? 0);
  /**
   * Keeps the bubble away from the ends of the slider: 0 gives 8, 50 stays 50 and 100 gives 92.
   */
  protected readonly bubbleLeft = computed(() => clamp(this.transparency(), 8, 92));

  protected swatchAddress({ contentType, imageData }: LegendEntry): string {
    return `data:${contentType || 'image/png'};base64,${imageData}`;
  }

  protected onLayerSelected(key: string): void {
    // A layer that is off is switched on before its details open.
    if (!this.layers().find((layer) => layer.key === key)?.checked) this.provider?.toggle(key, true);
    this.details.open(key);
  }

  protected onTransparencyChange(percent: number): void {
    // Set here first, so the panel follows the slider even if the provider can't change
    // transparency.
    this.transparency.set(percent);
    this.provider?.setLayerTransparency?.(this.layerKey(), percent);
  }

  protected remove({ key, label }: FeatureLayerEntry): void {
    this.dialogService.open(AreYouSureComponent, {
      data: { text: `Remove "${label}" from the layer list?` },
      afterConfirm: () => {
        this.provider?.removeLayer?.(key);
        // The panel would otherwise stay open for a layer that is no longer listed.
        this.details.close();
      },
    });
  }
}
