/*
 * Builds the catalogue of device classes and types from compact tables. Each row names a type and
 * points to a family, which supplies what related types share: class, id pool, links, subsystems
 * and extra fields. The final mapping adds the subsystems of the row's communication type and asks
 * parameterConfigs for the parameters that go with them. Everything is computed once, when the
 * module loads, so helpers and tables must stand above their use.
 */
import type { CameraFormatDto, DeviceClassDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ComType } from '#common/records/enumerations/airtime';
import type { DeviceClassWithOwnIdPool } from '#common/records/enumerations/catalogue';
import { catalogueId } from './parameter-row';
import { parameterConfigs } from './parameters';

/**
 * The order is part of the data: position gives both the identifier, from 1, and the end of the
 * id, from 7c for the first to 81 for the sixth. Add new classes at the end, or the existing ones
 * change their ids.
 */
export const deviceClasses: DeviceClassDto[] = [
  'Collar',
  'External Sensor',
  'Configuration Device',
  'Drop-Off',
  'Trap Transmitter',
  'Data Logger',
].map((name, index) => ({ id: `62a0520755bd015a12b36f${(0x7c + index).toString(16)}`, name, identifier: index + 1 }));

interface Family {
  /**
   * The identifier of a class, counted from 1, and not an index.
   */
  deviceClass: number;
  pool: DeviceClassWithOwnIdPool;
  subsystems: number[];
  links: string[];
  /**
   * When absent, the type's own name is used.
   */
  customerName?: string;
  /**
   * Spread last into the finished type, so these win over the computed fields.
   */
  fields?: Partial<DeviceTypeDto>;
}

/**
 * Medium and low quality follow from the high rate: 60 gives 45 and 30.
 */
const video = (formatId: number, information: string, rate: number): CameraFormatDto => ({
  formatId,
  information,
  cameraScheduleRuleType: 'VIDEO',
  dataRateHQ: rate,
  dataRateMQ: rate * 0.75,
  dataRateLQ: rate * 0.5,
});

const photo = (formatId: number, information: string): CameraFormatDto => ({
  formatId,
  information,
  cameraScheduleRuleType: 'PICTURE',
});

const cameraFormats = [
  video(2, '4k 30Hz 16:9 normal', 60),
  video(76, '1080p 60Hz 16:9 normal', 32),
  video(86, '1080p 30Hz 16:9 normal', 20),
  video(129, '720p 30Hz 16:9 normal', 12),
  photo(0, '10MP 3648*2726 4:3 wide'),
  photo(3, '16MP 4608*3456 4:3 wide'),
];

/**
 * Adds the four subsystems that all collars share. With x = 2 the x and y axes swap channels,
 * while z stays on the third.
 */
const collar = (customerName: string, subsystems: number[], links: string[], x: 1 | 2 = 1): Family => ({
  deviceClass: 1,
  pool: 'COLLAR',
  customerName,
  subsystems: [1, 2, 4, 6, ...subsystems],
  links,
  fields: {
    activityChannelOrientations: { x: `CHANNEL_${x}`, y: x === 1 ? 'CHANNEL_2' : 'CHANNEL_1', z: 'CHANNEL_3' },
  },
});

const family = (
  deviceClass: number,
  pool: Family['pool'],
  subsystems: number[],
  link: string,
  fields = {},
): Family => ({
  deviceClass,
  pool,
  subsystems: [1, ...subsystems],
  links: [link],
  fields,
});

const alder = collar('Orbeth Alder', [3, 8, 10, 11, 14, 17, 20], ['USB'], 2);
const birch = collar('Orbeth Birch', [8, 18], ['BLUETOOTH']);
const cedar = collar('Orbeth Cedar', [3], ['UHF']);
const fernway = collar('Orbeth Fernway', [18], ['BLUETOOTH']);
/**
 * For example, `sensor(13)` ends up with the subsystems 1, 8 and 13.
 */
const sensor = (...subsystems: number[]) => family(2, 'EXTERNAL_SENSOR', [8, ...subsystems], 'UHF');
const camera = (fields: Partial<DeviceTypeDto>) => family(2, 'CAMERA', [21], 'USB', { cameraFormats, ...fields });
const tool = family(3, 'CONFIGURATION_DEVICE', [], 'USB');
const dropOff = (link: string) => family(4, 'DROP_OFF', [16], link);
const trap = family(5, 'TRAP_TRANSMITTER', [4], 'USB');

/**
 * Identifiers are unique only within a class: 9 is both a collar and a trap transmitter. Names
 * must be unique throughout, because deviceTypeNamed takes the first match.
 */
const rows: [id: string, identifier: number, name: string, Family, ComType?][] = [
  ['6e28', 7, 'Orbeth Alder Iridium', alder, 'IRIDIUM'],
  ['6e29', 8, 'Orbeth Alder Globalstar', alder, 'GLOBALSTAR'],
  ['6e2a', 9, 'Orbeth Alder GSM', alder, 'GSM'],
  ['6e2b', 51, 'Orbeth Alder IoT', alder, 'NB_IOT'],
  ['6e2c', 10, 'Orbeth Birch Iridium', birch, 'IRIDIUM'],
  ['6e2d', 11, 'Orbeth Birch GSM', birch, 'GSM'],
  ['6e2e', 12, 'Orbeth Birch Globalstar', birch, 'GLOBALSTAR'],
  ['6e30', 33, 'Orbeth Cedar UHF', cedar, 'NO_COMMUNICATION'],
  ['6e31', 22, 'Orbeth Fernway Iridium', fernway, 'IRIDIUM'],
  ['6e38', 2, 'Quennet Tag', sensor()],
  ['6e39', 3, 'Vaginal Implant', sensor(13)],
  ['6e3a', 4, 'Mortality Implant', sensor()],
  ['6e3c', 34, 'KX9 Trap Sensor', family(2, 'KX9_SENSOR', [8], 'UHF')],
  ['6e3e', 14, 'Orbeth Camera V2 Foxeer', camera({ minCameraId: 2000, maxCameraId: 2999 })],
  ['6e40', 15, 'Orbeth Hazel', camera({ minCameraId: 3000, maxCameraId: 3999 })],
  ['6e42', 1, 'RF Remote Stick', tool],
  ['6e43', 2, 'Bluetooth Stick', tool],
  ['6e44', 3, 'Handheld Terminal', tool],
  ['6e45', 4, 'Release Transmitter', tool],
  ['6e48', 18, 'Drop-Off UHF', dropOff('UHF')],
  ['6e49', 19, 'Drop-Off BLE', dropOff('BLUETOOTH')],
  ['6e4a', 20, 'External Drop-Off UHF', dropOff('UHF')],
  ['6e4c', 9, 'Trap Transmitter 3 Iridium', trap, 'IRIDIUM'],
  ['6e4d', 49, 'Trap Transmitter 5 Globalstar', trap, 'GLOBALSTAR'],
  ['6e50', 1, 'Orbeth Kinetic', family(6, 'DATA_LOGGER', [15], 'USB')],
];

/**
 * Kept apart from the families so that one family can serve several links: an Alder with IRIDIUM
 * gets subsystem 7, with GSM 12.
 */
const linkSubsystems: Record<ComType, number[]> = {
  IRIDIUM: [7],
  GLOBALSTAR: [5],
  GSM: [12],
  NB_IOT: [19],
  NO_COMMUNICATION: [],
};

/**
 * A row without a communication type gets no link subsystem, but its comType stays undefined
 * instead of becoming NO_COMMUNICATION.
 */
export const deviceTypes: DeviceTypeDto[] = rows.map(([id, identifier, name, built, comType]) => ({
  id: catalogueId(id),
  identifier,
  name,
  customerName: built.customerName ?? name,
  comType,
  deviceClassId: deviceClasses[built.deviceClass - 1].id,
  deviceClassWithOwnIdPool: built.pool,
  configurationOptions: built.links,
  availableParameters: parameterConfigs([...built.subsystems, ...linkSubsystems[comType ?? 'NO_COMMUNICATION']]),
  ...built.fields,
}));

/**
 * Throws on an unknown name, so callers need not check for undefined.
 */
export function deviceTypeNamed(name: string): DeviceTypeDto {
  const type = deviceTypes.find((candidate) => candidate.name === name);
  if (!type) throw new Error(`The catalogue has no device type '${name}'.`);
  return type;
}

/**
 * Gives 0 when the class is not in the table, since identifiers start at 1.
 */
export function classIdentifierOf({ deviceClassId }: DeviceTypeDto): number {
  return deviceClasses.findIndex(({ id }) => id === deviceClassId) + 1;
}
