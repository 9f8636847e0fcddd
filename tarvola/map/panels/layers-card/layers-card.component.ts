/*
 * Places the layer list and the details panel of a feature layer in one card, and has an output
 * for closing it.
 */
import { ChangeDetectionStrategy, Component, inject, output } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { FeatureLayerDetailsService } from '../../shared/feature-layer-details.service';
import { FeatureLayerDetailsPanelComponent } from '../feature-layer-details-panel/feature-layer-details-panel.component';
import { LayersPanelComponent } from '../layers-panel/layers-panel.component';

/** The list of layers and, one view to its right, the details of the selected feature layer. */
@Component({
  selector: 'bm-layers-card',
  imports: [CardComponent, FeatureLayerDetailsPanelComponent, LayersPanelComponent],
  templateUrl: './layers-card.component.html',
  styleUrl: './layers-card.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LayersCardComponent {
  readonly closed = output();

  /**
   * Injected by both inner panels too: the list opens a layer in it, the details panel closes it,
   * and this card reads the outcome.
   */
  protected readonly details = inject(FeatureLayerDetailsService);
}
