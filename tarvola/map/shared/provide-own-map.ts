import type { Provider } from '@angular/core';
import { MapBaseLayersService } from '../library/map-base-layers.service';
import { MapDistanceMeasurementService } from '../library/map-distance-measurement.service';
import { MapMarkerService } from '../library/map-marker.service';
import { MapService } from '../library/map.service';
import { VirtualFenceService } from '../virtual-fence/virtual-fence.service';
import { DrawingManagerService } from './drawing-manager.service';

/** For the `providers` of a view whose map and fences must leave those of the editors and pages beside it alone. */
export function provideOwnMap(): Provider[] {
  return [
    DrawingManagerService,
    MapBaseLayersService,
    MapDistanceMeasurementService,
    MapMarkerService,
    MapService,
    VirtualFenceService,
  ];
}
