/*
 * Holds the fixed facts of three device types and of their circuit boards, and assembles catalogue
 * records from them on request. A caller names a type and passes the parameter table to go with
 * it, so the same type can be shown with different parameter lists. Both tables use the same keys,
 * which ties a board to its type.
 */
import type { DeviceClassDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import { inFieldOrder } from './field-order';
import { configsOf, type ConfigTable } from './parameters/config-table';

export const collarClass: DeviceClassDto = { id: '62a0520755bd015a12b36f7c', name: 'Collar', identifier: 1 };

const collar = { deviceClassWithOwnIdPool: 'COLLAR', deviceClassId: collarClass.id } as const;
const alder = {
  ...collar,
  configurationOptions: ['USB'],
  customerName: 'Orbeth Alder',
  activityChannelOrientations: { x: 'CHANNEL_2', y: 'CHANNEL_1', z: 'CHANNEL_3' },
} satisfies Partial<DeviceTypeDto>;

/**
 * Checking with satisfies keeps the three literal keys, from which TypeName is derived; an
 * annotation as a Record would widen it to string.
 */
const types = {
  alderIridium: {
    id: '62a0532667a4b86f63c16e28',
    name: 'Orbeth Alder Iridium',
    identifier: 7,
    ...alder,
    comType: 'IRIDIUM',
    articleNumbers: ['16000', '16100'],
  },
  alderGlobalstar: {
    id: '62a0532667a4b86f63c16e29',
    name: 'Orbeth Alder Globalstar',
    identifier: 8,
    ...alder,
    comType: 'GLOBALSTAR',
    articleNumbers: ['16000', '16105'],
  },
  birchIridium: {
    id: '62a0532667a4b86f63c16e2c',
    name: 'Orbeth Birch Iridium',
    identifier: 10,
    ...collar,
    configurationOptions: ['BLUETOOTH', 'UHF'],
    customerName: 'Orbeth Birch',
    comType: 'IRIDIUM',
    activityChannelOrientations: { x: 'CHANNEL_1', y: 'CHANNEL_2', z: 'CHANNEL_3' },
    articleNumbers: ['16005', '16100'],
  },
} satisfies Record<string, DeviceTypeDto>;

export type TypeName = keyof typeof types;

const boards = {
  alderIridium: { major: 3, minor: 2, rfId: '0x0007', id: '62ce86de446a5a5a68bd7fab' },
  alderGlobalstar: { major: 3, minor: 0, id: '62ce86de446a5a5a68bd7fb2' },
  birchIridium: { major: 1, minor: 4, id: '62ce86de446a5a5a68bd7fbc' },
};

/**
 * The parameter configs are cloned for each call, but nested values such as
 * activityChannelOrientations are shared by the records of later calls, so copy a result before
 * changing it.
 */
export function deviceTypeOf(name: TypeName, configs: ConfigTable): DeviceTypeDto {
  return inFieldOrder(
    { ...types[name], availableParameters: configsOf(configs) },
    'id name identifier availableParameters deviceClassWithOwnIdPool configurationOptions deviceClassId customerName comType',
  );
}

export function pcbTypeOf(name: TypeName) {
  // The id is taken out so that it can be put back as the last field. Only alderIridium has an
  // rfId; for the others the key is absent.
  const { id, ...board } = boards[name];
  return {
    deviceClassIdentifier: collarClass.identifier,
    deviceTypeIdentifier: types[name].identifier,
    ...board,
    possibleDeviceTypeIds: [types[name].id],
    id,
  };
}
