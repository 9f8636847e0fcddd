/*
 * Builds complete device records from short orders, using the catalogue for type, board, firmware
 * and parameters. buildDevice computes the values that identify the device, lets the order's
 * factory values override them, and fills the rest from the defaults of the type. User values are
 * appended as separate entries, so the factory values stay available beneath them. Numbers and ids
 * are derived from the device id, and the current time comes in as an argument.
 */
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { ComType } from '#common/records/enumerations/airtime';
import type { DeviceItemDto } from '#common/records/items/device';
import { deviceTypeNamed } from './catalogue/device-types';
import { bootloaderOf, pcbTypeOf, releasesOf, versionText } from './catalogue/firmware';
import { parameterOf } from './catalogue/parameters';
import { factorySchedules } from './schedules';
import { DAY, DEVICE_EPOCH, iso, SECOND } from './time';

/** Display values by "<subsystem>:<parameter>" identifiers. */
export type ParameterValues = Record<string, string | number>;

/**
 * A key that names no parameter of the catalogue makes parameterOf throw, so a typing error in an
 * order stops the build.
 */
export function parameterEntries(values: ParameterValues, isUserData: boolean): ParameterDataEntry[] {
  return Object.entries(values).map(([key, value]) => {
    const [subsystem, identifier] = key.split(':').map(Number);
    return { parameterId: parameterOf(subsystem, identifier).id, data: String(value), isUserData };
  });
}

/**
 * Each id is computed from the device id, so it is stable and differs between devices. Device 1234
 * gets 300434063012340 for Iridium and 0-3201234 for Globalstar.
 */
const comIds: Record<ComType, (id: number) => string | undefined> = {
  IRIDIUM: (id) => String(300_434_063_000_000 + id * 10),
  GLOBALSTAR: (id) => `0-${3_200_000 + id}`,
  GSM: (id) => `+49151${23_400_000 + id}`,
  NB_IOT: (id) => String(901_405_100_000_000 + id),
  NO_COMMUNICATION: () => undefined,
};

/**
 * Walks the parameters of the type and not the given values, so a value for a parameter the type
 * lacks is dropped without an error. A parameter with neither a given value nor a default gets no
 * entry.
 */
function factoryEntries(type: DeviceTypeDto, values: ParameterValues): ParameterDataEntry[] {
  const own = new Map(parameterEntries(values, false).map(({ parameterId, data }) => [parameterId, data]));
  return (type.availableParameters ?? []).flatMap(({ parameterId, defaultValue }) => {
    const data = own.get(parameterId) ?? defaultValue;
    return data === undefined ? [] : [{ parameterId, data, isUserData: false }];
  });
}

export interface DeviceOrder {
  id: number;
  /** The name of a device type of the catalogue. */
  type: string;
  /**
   * Wins over both the computed identity and the defaults of the type.
   */
  factory?: ParameterValues;
  /**
   * Not checked against the parameters that the type has, unlike the factory values.
   */
  user?: ParameterValues;
}

/** A device as the maker ships it. Those with an odd number are one firmware release behind. */
export function buildDevice({ id, type: typeName, factory = {}, user = {} }: DeviceOrder, now: number): DeviceItemDto {
  const type = deviceTypeNamed(typeName);
  const { comType } = type;
  const releases = releasesOf(type);
  // An even id takes the newest release and an odd one the release before it: for Orbeth Alder
  // that is 4.2.0 or 4.1.5. The line therefore needs at least two releases.
  const firmware = releases[releases.length - 1 - (id % 2)];
  const bootloader = bootloaderOf(type);
  const board = pcbTypeOf(type);
  const comId = comType && comIds[comType](id);
  // The communication id is entered under the Globalstar, Iridium and GSM keys alike, and
  // factoryEntries keeps those that the type has. The beacon frequency repeats after 200 ids;
  // device 1234 gets 150,850,000 Hz.
  const identity: ParameterValues = {
    '1:1': id,
    '1:3': [board.deviceClassIdentifier, board.deviceTypeIdentifier, board.major, board.minor].join('.'),
    '1:4': id,
    '1:5': Math.floor((now - DEVICE_EPOCH) / SECOND),
    '1:7': `9203,${versionText(bootloader.version)}`,
    '1:8': `${(Date.parse(firmware.releaseDate ?? '') - DEVICE_EPOCH) / DAY},${versionText(firmware.version)}`,
    '4:1': 150_000_000 + (id % 200) * 25_000,
    ...(comId && { '5:4': comId, '7:2': comId, '12:2': comId }),
  };
  // Later spreads replace earlier fields, which is how a collar gets the name "Collar" plus its id
  // in place of the customer name.
  return {
    id,
    name: `${type.customerName} ${id}`,
    deviceTypeId: type.id,
    pcbTypeId: board.id,
    firmwareVersionId: firmware.id,
    bootloaderVersionId: bootloader.id,
    updateTs: iso(now - DAY),
    parameterDataList: [...factoryEntries(type, { ...identity, ...factory }), ...parameterEntries(user, true)],
    ...(comType && { comType, comId, blacklisted: false }),
    ...(comId && { networkStatus: 'ACTIVATED' }),
    ...(comType === 'IRIDIUM' && { dataPlan: 'POOLED_TWELVE_KBYTE' }),
    ...(type.deviceClassWithOwnIdPool === 'COLLAR' && {
      name: `Collar ${id}`,
      schedules: factorySchedules(),
      virtualFenceConstructionRules: [],
      availableEventUploadCount: 5_000_000,
    }),
  };
}
