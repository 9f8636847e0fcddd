/*
 * Shows the positions of one item in a dialog with a filter of its own. The component provides a
 * separate `MapFilterService`, which its child components share, so nothing chosen here changes
 * the filter of the map page. The constructor sets that filter once from the dialog's data.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import type { ItemTarget } from '#common/records/enumerations/item';
import { MapFilterService } from '#web/map/library/map-filter.service';
import { MapToolbarComponent } from '#web/map/panels/map-toolbar/map-toolbar.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { TarvolaMapComponent } from '../tarvola-map/tarvola-map.component';

export interface MapModalData {
  id: number;
  type: ItemTarget;
  /** Shows only the position of the event at this time. */
  acquisitionTime?: string;
  afterUTC?: string;
  /**
   * Counts only together with `afterUTC`, and is ignored without it.
   */
  beforeUTC?: string;
}

/** One item's positions. */
@Component({
  selector: 'quillmark-map-modal',
  imports: [CardComponent, MapToolbarComponent, TarvolaMapComponent],
  providers: [MapFilterService],
  templateUrl: './map-modal.component.html',
  styleUrl: './map-modal.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MapModalComponent extends DialogContent<MapModalData> {
  constructor() {
    super();
    const mapFilter = inject(MapFilterService);
    const { acquisitionTime, afterUTC, beforeUTC } = this.data;
    // The narrowest choice wins: with both an acquisition time and `afterUTC` given, only the
    // single event is shown.
    if (acquisitionTime) mapFilter.onSingleEvent(acquisitionTime);
    else if (afterUTC) mapFilter.onFilterChanged({ afterUTC, beforeUTC });
    else mapFilter.onSingleItem();
  }
}
