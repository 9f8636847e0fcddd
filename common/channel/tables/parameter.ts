/*
 * Describes the read-only lookups for the catalogue of parameters, device types, firmware and
 * bootloaders. None of the entries changes anything by its signature: they take no arguments or
 * only ids.
 */
import type { DeviceClassDto, DeviceTypeDto } from '../../records/catalogue/device-type';
import type { BootloaderVersionDto, FirmwareClassDto, FirmwareVersionDto } from '../../records/catalogue/firmware';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '../../records/catalogue/parameter';
import { type } from '../placeholder';

/**
 * The ids of parameters and firmware versions are strings, unlike the numeric ids of collars. The
 * list getters answer arrays, so `getNewestFirmwareVersion` is the one entry whose caller has to
 * handle `undefined`.
 */
export const parameter = () => ({
  getBootloaderVersions: type<() => BootloaderVersionDto[]>(),
  getParameters: type<() => ParameterDto[]>(),
  getParametersByIds: type<(parameterIds: string[]) => ParameterDto[]>(),
  getDeviceTypes: type<() => DeviceTypeDto[]>(),
  getDeviceClasses: type<() => DeviceClassDto[]>(),
  getFirmwareClasses: type<() => FirmwareClassDto[]>(),
  getFirmwareVersions: type<() => FirmwareVersionDto[]>(),
  getFirmwareVersionsByIds: type<(firmwareVersionIds: string[]) => FirmwareVersionDto[]>(),
  /** The newest version of the same firmware class, else the given one. */
  getNewestFirmwareVersion: type<(firmwareVersionId: string) => FirmwareVersionDto | undefined>(),
  getSubsystems: type<() => SubsystemDto[]>(),
  getParameterCategories: type<() => ParameterCategoryDto[]>(),
});
