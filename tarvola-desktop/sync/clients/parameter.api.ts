/*
 * Reads the catalogue's lists, the version of the parameter list and firmware binaries. One
 * generic method serves all the lists: its target selects the record type, the path and the names
 * of the lists inside a record.
 */
import type { ListName } from '#common/records/answers';
import type { DeviceClassDto, DeviceTypeDto, PcbTypeDto } from '#common/records/catalogue/device-type';
import type { BootloaderVersionDto, FirmwareClassDto, FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import { send, sendForList, sendForText } from '../rest/send';

/**
 * Ties a target to its record type, so that get('PcbType') yields PcbTypeDto records. A key added
 * here also needs an entry in pathWords, or the code does not compile.
 */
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

/**
 * Names the fields of a record that are lists themselves. A target without an entry gives
 * undefined, and sendForList then gets no names.
 */
const listNames: { [Target in keyof CatalogueDtoByTarget]?: ListName<CatalogueDtoByTarget[Target]>[] } = {
  FirmwareClass: ['pcbMajorVersions', 'deviceTypeIds'],
};

/** The device catalogue. */
export const ParameterApi = {
  // The empty object only fills the place of the options before the list names. For 'DeviceType'
  // the path is /device-storage/device-types.
  get: <Target extends keyof CatalogueDtoByTarget>(target: Target) =>
    sendForList<CatalogueDtoByTarget[Target]>('get', `/device-storage/${pathWords[target]}`, {}, listNames[target]),
  getParameterVersion: () => sendForText('get', '/device-storage/parameter-list-version'),
  getFirmwareBinary: (firmwareVersionId: string) =>
    send<Buffer>('get', `/device-storage/firmware-versions/${firmwareVersionId}/customer/download-binary`, {
      responseType: 'stream',
    }),
};
