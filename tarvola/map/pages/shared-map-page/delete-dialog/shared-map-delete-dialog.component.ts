/*
 * Declares a dialog that lays out its template with a card and dialog actions. The behaviour comes
 * from DialogContent; the class only fixes its types, an object holding the selected fence and a
 * plain lat/lng literal.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { LatLngLiteral } from 'leaflet';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import type { FencePolygon } from '../../../virtual-fence/fence-polygon';

@Component({
  selector: 'sm-delete-dialog',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './shared-map-delete-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SharedMapDeleteDialogComponent extends DialogContent<{ selectedFence: FencePolygon }, LatLngLiteral> {}
