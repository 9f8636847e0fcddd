import { computed, inject, Injectable, signal } from '@angular/core';
import type { CameraTypeDto, DeviceClassDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import type { CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import type { CameraFormatOption } from '#web/core/desktop/desktop-frontend-provider';
import { loadInto } from '#web/core/requests/load-into';
import { DeviceStorageRestService } from './device-storage-rest.service';

type CameraId = number | null | undefined;

/** The device catalogue, loaded once at start. */
@Injectable({ providedIn: 'root' })
export class DeviceDataService {
  private readonly transport = inject(DeviceStorageRestService);

  readonly deviceTypes = signal<DeviceTypeDto[]>([]);
  readonly parameters = signal<ParameterDto[]>([]);
  readonly parameterCategories = signal<ParameterCategoryDto[]>([]);
  readonly parameterSubsystems = signal<SubsystemDto[]>([]);
  readonly deviceClasses = signal<DeviceClassDto[]>([]);
  readonly cameraTypes = computed(() =>
    this.deviceTypes().filter((type): type is CameraTypeDto => type.cameraFormats != null),
  );

  readonly isDeviceTypesLoading = signal(false);
  readonly isParametersLoading = signal(false);
  readonly isParameterCategoriesLoading = signal(false);
  readonly isSubsystemsLoading = signal(false);
  readonly isDeviceClassesLoading = signal(false);
  readonly isLoading = computed(
    () =>
      this.isDeviceTypesLoading() ||
      this.isParametersLoading() ||
      this.isParameterCategoriesLoading() ||
      this.isSubsystemsLoading() ||
      this.isDeviceClassesLoading(),
  );

  load(): void {
    loadInto(this.transport.getDeviceTypes(), this.deviceTypes.set, this.isDeviceTypesLoading);
    loadInto(this.transport.getParameters(), this.parameters.set, this.isParametersLoading);
    loadInto(this.transport.getParameterCategories(), this.parameterCategories.set, this.isParameterCategoriesLoading);
    loadInto(this.transport.getSubsystems(), this.parameterSubsystems.set, this.isSubsystemsLoading);
    loadInto(this.transport.getDeviceClasses(), this.deviceClasses.set, this.isDeviceClassesLoading);
  }

  deviceType(id: string | null | undefined): DeviceTypeDto | undefined {
    return this.deviceTypes().find((type) => type.id === id);
  }

  cameraType(cameraId: CameraId): CameraTypeDto | undefined {
    if (cameraId == null) return undefined;
    return this.cameraTypes().find(
      ({ minCameraId, maxCameraId }) => cameraId >= (minCameraId ?? -Infinity) && cameraId <= (maxCameraId ?? Infinity),
    );
  }

  videoFormats(cameraId: CameraId): CameraFormatOption[] | undefined {
    return this.formats(cameraId, 'VIDEO');
  }

  photoFormats(cameraId: CameraId): CameraFormatOption[] | undefined {
    return this.formats(cameraId, 'PICTURE');
  }

  private formats(cameraId: CameraId, ruleType: CameraScheduleRuleType): CameraFormatOption[] | undefined {
    return this.cameraType(cameraId)
      ?.cameraFormats.filter((format) => format.cameraScheduleRuleType === ruleType)
      .map(({ formatId, information }) => ({ value: formatId, label: information }))
      .sort((first, second) => first.label.localeCompare(second.label));
  }
}
