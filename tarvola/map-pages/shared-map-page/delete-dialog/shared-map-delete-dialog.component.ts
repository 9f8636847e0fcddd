/*
 * Shows the fence that is about to go and hands back a coordinate pair, which the fence list takes
 * as the point to delete; the class adds nothing but these two types to the dialog base.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { LatLngLiteral } from 'leaflet';
import type { FencePolygon } from '#web/map/virtual-fence/fence-polygon';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

@Component({
  selector: 'sm-delete-dialog',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './shared-map-delete-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SharedMapDeleteDialogComponent extends DialogContent<{ selectedFence: FencePolygon }, LatLngLiteral> {}
