/*
 * Builds the connection records of mock collars, each in the two forms in which a customer and an
 * administrator read it. The alders table holds what differs between collars and readers, while
 * parameters, schedules, fences and stored details come from tables keyed by the same id.
 * customerConnection and adminConnection put together the device part, and connection wraps it in
 * the fields they share, working out firmware, voltages, clock and writeable parameters from the
 * factory values of that reader.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import { deviceEpochMilliseconds } from '#web/shared/format/date-texts';
import { alderData, type LatestReads } from './available-data';
import { collarClass, deviceTypeOf, pcbTypeOf, type TypeName } from './device-types';
import { fences } from './fences';
import { inFieldOrder } from './field-order';
import { alderFirmware, versionOf } from './firmware';
import { adminGlobalstarConfigs, earlierGlobalstarConfigs, earlierIridiumConfigs } from './parameters/admin-configs';
import { configsOf, type ConfigTable } from './parameters/config-table';
import { globalstarConfigs, iridiumConfigs } from './parameters/customer-configs';
import { adminParameters, customerParameters } from './parameters/held-parameters';
import { parameterDataList, readEntry, storedEntry, type Values } from './parameters/parameter-values';
import { adminSchedules, customerSchedules } from './schedules';
import { collarFieldOrder, storedCameras, storedCollars } from './stored-items';

/**
 * Taken from the stored collars, so a collar added there has to get an entry in alders before the
 * types check again.
 */
type AlderId = keyof typeof storedCollars;
type Reader = 'customer' | 'admin';

interface Alder {
  type: TypeName;
  configs: Record<Reader, ConfigTable>;
  /** When each of the two records was read. */
  time: Record<Reader, string>;
  modes?: Pick<DeviceConnection, 'isCameraModeOn' | 'isVirtualFenceModeOn' | 'isProximityModeOn'>;
  reads: LatestReads;
}

/**
 * Both kinds of collar draw on this list. For an Iridium collar, connection takes PROXIMITY out
 * and keeps the order of the rest.
 */
const globalstarSchedules: ScheduleType[] = [
  'VHF',
  'COMMUNICATION',
  'VIRTUAL_FENCE',
  'EXTERNAL_SENSOR_RECEIVER',
  'PROXIMITY',
  'CAMERA',
  'GPS',
];

const alders: Record<AlderId, Alder> = {
  36976: {
    type: 'alderGlobalstar',
    configs: { customer: globalstarConfigs, admin: earlierGlobalstarConfigs },
    time: { customer: '2026-04-27T11:47:25.668Z', admin: '2026-05-07T11:55:53.412Z' },
    modes: { isCameraModeOn: true, isVirtualFenceModeOn: true },
    reads: {
      POSITION: ['2026-04-09T14:16:12.008Z', 816],
      ACTIVITY: ['2026-04-09T14:16:14.654Z', 2171],
      PROXIMITY: ['2026-04-09T14:16:15.443Z', 776],
      COLLAR_LOGS: ['2026-04-09T14:16:21.867Z', 6130],
      MORTALITY: ['2026-04-09T14:16:27.193Z', 66],
    },
  },
  36978: {
    type: 'alderGlobalstar',
    configs: { customer: globalstarConfigs, admin: adminGlobalstarConfigs },
    time: { customer: '2026-04-27T11:46:24.023Z', admin: '2026-05-07T11:47:20.905Z' },
    modes: { isProximityModeOn: true },
    reads: {},
  },
  39923: {
    type: 'alderIridium',
    configs: { customer: iridiumConfigs, admin: earlierIridiumConfigs },
    time: { customer: '2026-04-27T11:43:14.218Z', admin: '2026-05-07T12:53:15.377Z' },
    reads: {
      POSITION: ['2026-02-02T14:32:36.463Z', 634],
      PROXIMITY: ['2026-02-02T14:32:36.887Z', 411],
      COLLAR_LOGS: ['2026-02-02T14:32:37.515Z', 621],
      MORTALITY: ['2026-02-02T14:32:37.627Z', 92],
    },
  },
};

export function customerConnection(id: AlderId): DeviceConnection {
  const { type, configs } = alders[id];
  const deviceType = deviceTypeOf(type, configs.customer);
  // The order of the spreads decides: a name among the stored details replaces the made-up "Collar
  // 36976", while the schedules, fences and camera id written after them win over stored ones.
  const collar = {
    id,
    deviceTypeId: deviceType.id,
    deviceTypeCustomerName: deviceType.customerName,
    deviceTypeActivityChannelOrientations: deviceType.activityChannelOrientations,
    parameterDataList: parameterDataList(customerParameters[id], storedEntry),
    name: `Collar ${id}`,
    ...storedCollars[id],
    schedules: customerSchedules[id],
    virtualFenceConstructionRules: fences[id],
    cameraId: storedCameras[id].id,
  };
  // The fields are put in collarFieldOrder last, since the literal above is ordered by what may
  // override what.
  return connection(id, 'customer', inFieldOrder(collar, collarFieldOrder));
}

/** The collar as it was read, without what the cloud knows of it. */
export function adminConnection(id: AlderId): DeviceConnection {
  return connection(id, 'admin', {
    id,
    parameterDataList: parameterDataList(adminParameters[id], readEntry),
    schedules: adminSchedules[id],
    virtualFenceConstructionRules: fences[id],
    disableSync: false,
  });
}

/** A deep copy, so that a write to one record never shows in another that is built from the same tables. */
function connection(id: AlderId, reader: Reader, device: DeviceConnection['device']): DeviceConnection {
  const { type, time, modes, reads } = alders[id];
  const configs = alders[id].configs[reader];
  // The values come from the record of the same reader, so voltages, clock and firmware can differ
  // between the two connections of one collar.
  const held = (reader === 'admin' ? adminParameters : customerParameters)[id];
  // The clock value has to be a number of seconds: it is added to the device epoch as
  // milliseconds, and toISOString throws on an invalid date. The voltages may be missing, as
  // spreading undefined or an empty text adds no field.
  const { c84: clockSeconds, c86: bootloader, c87: firmware, c88: main, c90: backup }: Values = held.factory;
  const deviceType = deviceTypeOf(type, configs);
  const isIridium = type === 'alderIridium';
  // Of the user parameters held, only those whose user access begins with WRITE stay. One without
  // a config or an access is dropped.
  const writeableIds = held.userIds.filter((parameter) => configs.get(parameter)?.userAccess?.startsWith('WRITE'));
  // The three modes are first set to false and then overwritten by the collar's own, so collar
  // 39923, which names none, has them all off.
  return structuredClone({
    mock: true,
    device,
    deviceId: id,
    deviceType,
    deviceClass: collarClass,
    type: 'USB',
    read: true,
    write: true,
    upload: true,
    time: time[reader],
    isBootloader: false,
    deviceItem: 'collar',
    pcbType: pcbTypeOf(type),
    bootloaderVersion: { version: versionOf(versionIn(bootloader)), deviceTypeId: deviceType.id },
    ...alderFirmware(versionIn(firmware)),
    ...(main && { mainVoltage: Number(main) }),
    ...(backup && { backupVoltage: Number(backup) }),
    deviceTime: new Date(deviceEpochMilliseconds + Number(clockSeconds) * 1000).toISOString(),
    deviceState: 'Inactive',
    isCameraModeOn: false,
    isVirtualFenceModeOn: false,
    isProximityModeOn: false,
    ...modes,
    // Both reads found the same amounts, but only the customer's gives all of them in bytes.
    availableData: alderData(isIridium ? 'IRIDIUM_CSQ' : 'GLOBALSTAR_CSQ', customerParameters[id].factory, reads),
    cameraId: storedCameras[id].id,
    camera: storedCameras[id],
    writeableParameters: configsOf(configs, writeableIds),
    writeableSchedules: globalstarSchedules.filter((schedule) => !isIridium || schedule !== 'PROXIMITY'),
  });
}

/** A build is written "9484,4.1.5": its day, then its version. */
function versionIn(build = ''): string {
  // In "9484,4.1.5" the comma is at index 4, so the text from index 5 on is left, "4.1.5". Without
  // a comma indexOf gives -1 and the whole text is returned, and a missing build gives an empty
  // one.
  return build.slice(build.indexOf(',') + 1);
}
