import { inject, Injectable, signal } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import { runNow } from '#web/core/requests/run-now';
import { DeviceStorageRestService } from './device-storage-rest.service';

/** The device types for the details pages; it loads them itself when it is first used. */
@Injectable({ providedIn: 'root' })
export class DeviceTypeService {
  private readonly transport = inject(DeviceStorageRestService);

  readonly deviceTypes = signal<DeviceTypeDto[]>([]);

  constructor() {
    this.refresh();
  }

  refresh(): Observable<DeviceTypeDto[]> {
    return runNow(this.transport.getDeviceTypes().pipe(tap(this.deviceTypes.set)));
  }

  getDeviceTypeParameterConfigs(deviceTypeId: string | null | undefined): ParameterConfigDto[] {
    return this.deviceTypes().find(({ id }) => id === deviceTypeId)?.availableParameters ?? [];
  }
}
