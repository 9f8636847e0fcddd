/*
 * Carries a click on the Synchronize or Esri switch of the collar table to the backend and brings
 * the cached collars in line with the outcome. Both handlers choose a request by the new state,
 * attach the follow-up with `tap` and hand the result to `runNow`.
 */
import { inject, Injectable } from '@angular/core';
import { tap } from 'rxjs';
import type { CollarDto } from '#common/records/items/device';
import { RoadService } from '#web/core/bridge/road.service';
import { runNow } from '#web/core/requests/run-now';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { DeviceConnectionService } from '#web/local/page/device-connection.service';
import { EsriService } from '#web/map/esri/esri.service';

/** Saves the two switches of a collar's row. After a failure the row is put back, and its switch with it. */
@Injectable({ providedIn: 'root' })
export class CollarSwitchesService {
  private readonly road = inject(RoadService);
  private readonly deviceConnections = inject(DeviceConnectionService);
  private readonly esriService = inject(EsriService);
  private readonly collars = inject(ItemEntityServices).collar;

  onToggleSync({ id }: CollarDto, isOn: boolean): void {
    // The method is chosen by name but called on `item` itself, so it keeps its `this`.
    const change = this.road.shell.item[isOn ? 'enableCollarSync' : 'disableCollarSync'](id);
    // Success is followed by a refresh of devices and collars, where the Esri switch writes its
    // new status into the cache directly.
    const next = () => this.deviceConnections.refreshDevicesAndCollars();
    runNow(change.pipe(tap({ next, error: () => this.collars.updateOneInCache({ id }) })));
  }

  onToggleEsri({ id }: CollarDto, isOn: boolean): void {
    const change = isOn ? this.esriService.addCollar(id) : this.esriService.removeCollar(id);
    const next = () => this.collars.updateOneInCache({ id, esriForwardingStatus: isOn ? 'ON' : 'OFF' });
    // The update carries only the id and no status, since the change did not go through.
    runNow(change.pipe(tap({ next, error: () => this.collars.updateOneInCache({ id }) })));
  }
}
