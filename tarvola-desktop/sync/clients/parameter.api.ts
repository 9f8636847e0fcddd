import type { DeviceClassDto, DeviceTypeDto, PcbTypeDto } from '#common/records/catalogue/device-type';
import type { BootloaderVersionDto, FirmwareClassDto, FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import { send, sendForText } from '../rest/send';

interface CatalogueDtoByTarget {
  BootloaderVersion: BootloaderVersionDto;
  DeviceClass: DeviceClassDto;
  DeviceType: DeviceTypeDto;
  FirmwareClass: FirmwareClassDto;
  FirmwareVersion: FirmwareVersionDto;
  PcbType: PcbTypeDto;
  Parameter: ParameterDto;
  ParameterCategory: ParameterCategoryDto;
  Subsystem: SubsystemDto;
}

const pathWords: Record<keyof CatalogueDtoByTarget, string> = {
  BootloaderVersion: 'bootloader-versions/customer',
  DeviceClass: 'device-classes',
  DeviceType: 'device-types',
  FirmwareClass: 'firmware-classes',
  FirmwareVersion: 'firmware-versions/customer',
  PcbType: 'pcb-types',
  Parameter: 'customer/parameters',
  ParameterCategory: 'parameter-categories',
  Subsystem: 'subsystems',
};

/** The device catalogue. */
export const ParameterApi = {
  get: <Target extends keyof CatalogueDtoByTarget>(target: Target) =>
    send<CatalogueDtoByTarget[Target][]>('get', `/device-storage/${pathWords[target]}`),
  getParameterVersion: () => sendForText('get', '/device-storage/parameter-list-version'),
  getFirmwareBinary: (firmwareVersionId: string) =>
    send<Buffer>('get', `/device-storage/firmware-versions/${firmwareVersionId}/customer/download-binary`, {
      responseType: 'stream',
    }),
};
