/*
 * Shows details of the layers passed in as dialog data and works out which ArcGIS address stands
 * for them.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import type { ResolvedFeatureLayer } from '../../portal/portal-types';
import { layerUrl } from '../../portal/service-address';

@Component({
  selector: 'quillmark-esri-layer-info-dialog',
  imports: [CardComponent, MatIconModule],
  templateUrl: './esri-layer-info-dialog.component.html',
  styleUrl: './esri-layer-info-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EsriLayerInfoDialogComponent extends DialogContent<readonly ResolvedFeatureLayer[]> {
  /**
   * One layer is represented by its own address. Several are represented by the service address of
   * the first, which suits layers of one service, and an empty list gives undefined.
   */
  protected readonly pageUrl = this.data.length === 1 ? layerUrl(this.data[0]) : this.data.at(0)?.serviceUrl;
}
