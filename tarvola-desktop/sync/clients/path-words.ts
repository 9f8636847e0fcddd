/*
 * Holds the words that stand for items, events and catalogue targets in requests, and the record
 * type of each catalogue target. These are plain tables without logic. Their Record types demand
 * an entry for every key, so a new target or event type does not compile until it has its words
 * here.
 */
import type { DeviceClassDto, DeviceTypeDto, PcbTypeDto } from '#common/records/catalogue/device-type';
import type { BootloaderVersionDto, FirmwareClassDto, FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import type { EventType } from '#common/records/enumerations/event';
import type { ItemTarget } from '#common/records/enumerations/item';

/**
 * The words have no slash at either end, so whoever builds an address has to add them. Groups lie
 * below the path of their members, as in animals/groups.
 */
export const itemPathWords: Record<ItemTarget, string> = {
  animal: 'animals',
  collar: 'collars',
  trap: 'traps',
  dropOff: 'drop-offs',
  externalSensor: 'external-sensors',
  camera: 'cameras',
  configurationDevice: 'configuration-devices',
  dataLogger: 'data-loggers',
  kx9Sensor: 'kx9-sensors',
  animalGroup: 'animals/groups',
  collarGroup: 'collars/groups',
  trapGroup: 'traps/groups',
};

/**
 * The two words cannot be derived from each other or from the type: Position has gps and
 * gpsPositions, Trap has trap and trapEvents.
 */
export const eventWords: Record<EventType, { path: string; uploadKey: string }> = {
  Activity: { path: 'act', uploadKey: 'activities' },
  CollarLog: { path: 'clg', uploadKey: 'collarLogs' },
  Mortality: { path: 'mor', uploadKey: 'mortalities' },
  MortalityImplant: { path: 'mit', uploadKey: 'mortalityImplants' },
  Position: { path: 'gps', uploadKey: 'gpsPositions' },
  Proximity: { path: 'prx', uploadKey: 'proximities' },
  Separation: { path: 'sep', uploadKey: 'separations' },
  Trap: { path: 'trap', uploadKey: 'trapEvents' },
  VaginalImplant: { path: 'vit', uploadKey: 'vaginalImplants' },
  VirtualFence: { path: 'vfe', uploadKey: 'virtualFences' },
};

/**
 * Lets generic code get from a target to its record type: CatalogueDtoByTarget['Subsystem'] is
 * SubsystemDto. It exists for type checks only and leaves nothing at run time.
 */
export interface CatalogueDtoByTarget {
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

/**
 * Follows the interface, so a key added there makes cataloguePathWords incomplete until it has a
 * word too.
 */
export type CatalogueTarget = keyof CatalogueDtoByTarget;

/**
 * Some entries contain a slash, such as customer/parameters, so they must go into an address
 * unescaped.
 */
export const cataloguePathWords: Record<CatalogueTarget, string> = {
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
