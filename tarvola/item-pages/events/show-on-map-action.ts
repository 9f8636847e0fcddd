/*
 * Builds the row action that opens the map at an event, for the collar or for the animal that wore
 * it. It injects services, so it must be called in an injection context.
 */
import { inject } from '@angular/core';
import type { AnyEventDto } from '#common/records/events/any-event';
import { ItemService } from '#web/items/item/item.service';
import { MapModalComponent } from '#web/map-pages/map-modal/map-modal.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableRowAction } from '#web/table/config/datatable-config';

export function injectShowOnMapAction(): DatatableRowAction<AnyEventDto> {
  const dialogService = inject(DialogService);
  const itemService = inject(ItemService);
  return {
    label: 'Show on map',
    matIcon: 'map',
    onClick: (event) => {
      const { idDevice, acquisitionTime } = event;
      // An animal can be shared without its collar, whose positions the user then gets only as the animal's.
      const animalId = itemService.idMap.collar().has(idDevice)
        ? undefined
        : itemService.findAnimalDeploymentOfEvent(event)?.animalId;
      // Falls back to the collar if no deployment matches. The comparison with undefined lets an
      // animal id of 0 count as found.
      const item =
        animalId === undefined ? { id: idDevice, type: 'collar' as const } : { id: animalId, type: 'animal' as const };
      dialogService.openWide(MapModalComponent, { data: { ...item, acquisitionTime } });
    },
  };
}
