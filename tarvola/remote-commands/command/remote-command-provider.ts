import { InjectionToken, type Signal, type WritableSignal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { DeviceClassDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import type { DeviceFeature } from '#common/records/enumerations/catalogue';
import type { CollarDto, DeviceDto, DropOffDto } from '#common/records/items/device';
import type {
  CustomerNewRemoteCommandDto,
  RemoteDeviceCommandsDto,
  RemoteParameterDto,
  RemoteSchedulesDto,
} from '#common/records/schedules/command';

/** Never fails: it delivers null when nothing is selected or it does not apply, and undefined after a failure. */
export type Lookup<Value> = Observable<Value | null | undefined>;

export interface DeviceFeatures {
  idDevice: number;
  features: DeviceFeature[];
}

/** Everything that depends on the selected collars. The cloud supplies it, or the connected devices do. */
export interface RemoteCommandProvider {
  readonly isAdmin: boolean;
  readonly selectedCollarIds: WritableSignal<number[] | undefined>;
  /** Repeats only when the content changes. */
  readonly selectedCollarIds$: Observable<number[] | undefined>;
  /** The command goes to the cloud, not to a handheld terminal or to connected devices. */
  readonly isRemote: WritableSignal<boolean>;
  readonly selectedCollars$: Lookup<CollarDto[]>;
  readonly selectedDropOffs$: Lookup<DropOffDto[]>;
  /** The cameras of the selected collars, by collar id. */
  readonly cameraResponse$: Lookup<Record<number, DeviceDto | undefined>>;

  readonly isDeviceDataLoading: Signal<boolean>;
  readonly deviceClasses$: Lookup<DeviceClassDto[]>;
  readonly deviceTypes$: Lookup<DeviceTypeDto[]>;
  readonly parameters$: Lookup<ParameterDto[]>;
  readonly parameterSubsystems$: Lookup<SubsystemDto[]>;
  readonly parameterCategories$: Lookup<ParameterCategoryDto[]>;

  readonly remoteParameters$: Lookup<RemoteParameterDto[]>;
  readonly remoteSchedules$: Lookup<RemoteSchedulesDto>;
  readonly remoteDeviceCommands$: Lookup<RemoteDeviceCommandsDto>;
  readonly availableDeviceFeatures$: Lookup<DeviceFeatures[]>;

  /** Delivers once when the command is acceptable, and fails otherwise. */
  validateRemoteCommand(command: CustomerNewRemoteCommandDto): Observable<unknown>;
  getCurrentAnimalNameOfCollarId(collarId: number): string | undefined;
}

export const RemoteCommandProviderService = new InjectionToken<RemoteCommandProvider>('RemoteCommandProviderService');
