/*
 * Keeps its own list of device types, separate from the catalogue service, and looks up parameter
 * configurations in it.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import { reloadable } from '#web/core/requests/reloadable';
import { DeviceStorageRestService } from './device-storage-rest.service';

/** The device types for the details pages; it loads them itself when it is first used. */
@Injectable({ providedIn: 'root' })
export class DeviceTypeService {
  private readonly transport = inject(DeviceStorageRestService);

  readonly deviceTypes = reloadable<DeviceTypeDto[]>(() => this.transport.getDeviceTypes(), []);

  constructor() {
    // The result can be ignored, since load() sends the request without a subscriber.
    this.refresh();
  }

  refresh(): Observable<DeviceTypeDto[]> {
    return this.deviceTypes.load();
  }

  /**
   * An unknown or missing id gives an empty list, and so does any id until the types have arrived.
   */
  getDeviceTypeParameterConfigs(deviceTypeId: string | null | undefined): ParameterConfigDto[] {
    return this.deviceTypes().find(({ id }) => id === deviceTypeId)?.availableParameters ?? [];
  }
}
