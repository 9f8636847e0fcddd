/*
 * Holds the lists of the device catalogue as reloadable signals and answers lookups from them.
 * Nothing is fetched until load() is called; before that the lists are empty and lookups find
 * nothing. Because the camera types are computed from the device types, camera and format lookups
 * follow each reload by themselves.
 */
import { computed, inject, Injectable } from '@angular/core';
import type { CameraTypeDto, DeviceClassDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import type { CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import type { CameraFormatOption } from '#web/core/desktop/desktop-frontend-provider';
import { isSameData } from '#web/core/requests/is-same-data';
import { reloadable } from '#web/core/requests/reloadable';
import { DeviceStorageRestService } from './device-storage-rest.service';

type CameraId = number | null | undefined;

/** The device catalogue. */
@Injectable({ providedIn: 'root' })
export class DeviceDataService {
  private readonly transport = inject(DeviceStorageRestService);

  readonly deviceTypes = reloadable<DeviceTypeDto[]>(() => this.transport.getDeviceTypes(), [], isSameData);
  readonly parameters = reloadable<ParameterDto[]>(() => this.transport.getParameters(), [], isSameData);
  readonly parameterCategories = reloadable<ParameterCategoryDto[]>(
    () => this.transport.getParameterCategories(),
    [],
    isSameData,
  );
  readonly parameterSubsystems = reloadable<SubsystemDto[]>(() => this.transport.getSubsystems(), [], isSameData);
  readonly deviceClasses = reloadable<DeviceClassDto[]>(() => this.transport.getDeviceClasses(), [], isSameData);
  /**
   * Only a missing format list rules a type out; one with an empty list still counts as a camera
   * type.
   */
  readonly cameraTypes = computed(() =>
    this.deviceTypes().filter((type): type is CameraTypeDto => type.cameraFormats != null),
  );

  /**
   * Both load() and isLoading go through this array, so a list left out of it would be neither
   * fetched nor waited for.
   */
  private readonly lists = [
    this.deviceTypes,
    this.parameters,
    this.parameterCategories,
    this.parameterSubsystems,
    this.deviceClasses,
  ];
  readonly isLoading = computed(() => this.lists.some((list) => list.isLoading()));

  load(): void {
    for (const list of this.lists) list.load();
  }

  deviceType(id: string | null | undefined): DeviceTypeDto | undefined {
    return this.deviceTypes().find((type) => type.id === id);
  }

  cameraType(cameraId: CameraId): CameraTypeDto | undefined {
    // Needed because null compares like 0 and would fall into a range without a lower limit.
    if (cameraId == null) return undefined;
    // Both limits are inclusive and a missing one is open. Where ranges overlap, the catalogue's
    // order decides: with 10 to 20 before 15 and up, camera 20 gets the first.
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
    // Without a type the result is undefined, without matching formats an empty list. Sorting
    // works on the filtered copy, so the catalogue keeps its order.
    return this.cameraType(cameraId)
      ?.cameraFormats.filter((format) => format.cameraScheduleRuleType === ruleType)
      .map(({ formatId, information }) => ({ value: formatId, label: information }))
      .sort((first, second) => first.label.localeCompare(second.label));
  }
}
