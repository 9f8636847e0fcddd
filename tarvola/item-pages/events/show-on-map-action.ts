import { inject } from '@angular/core';
import type { AnyEventDto } from '#common/records/events/any-event';
import { MapModalComponent } from '#web/map-pages/map-modal/map-modal.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableRowAction } from '#web/table/config/datatable-config';

export function injectShowOnMapAction(): DatatableRowAction<AnyEventDto> {
  const dialogService = inject(DialogService);
  return {
    label: 'Show on map',
    matIcon: 'map',
    onClick: ({ idDevice, acquisitionTime }) =>
      dialogService.openWide(MapModalComponent, { data: { id: idDevice, type: 'collar', acquisitionTime } }),
  };
}
