import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import { alderData, type LatestReads } from './available-data';
import { collarClass, deviceTypeOf, pcbTypeOf, type TypeName } from './device-types';
import { fences } from './fences';
import { newestAlderFirmware, olderAlderFirmware, unreleasedAlderFirmware, versionOf } from './firmware';
import { adminGlobalstarConfigs, earlierGlobalstarConfigs, earlierIridiumConfigs } from './parameters/admin-configs';
import { configsOf, type ConfigTable } from './parameters/config-table';
import { globalstarConfigs, iridiumConfigs } from './parameters/customer-configs';
import { adminParameters, customerParameters } from './parameters/held-parameters';
import { type HeldParameters, parameterDataList } from './parameters/parameter-values';
import { adminSchedules, customerSchedules } from './schedules';
import { storedCameras, storedCollars } from './stored-items';

type AlderId = keyof typeof storedCollars;

interface Alder {
  type: TypeName;
  configs: { customer: ConfigTable; admin: ConfigTable };
  time: string;
  bootloader: string;
  hasOlderFirmware?: boolean;
  state: Partial<DeviceConnection>;
  reads: LatestReads;
}

const idle = {
  deviceState: 'Inactive',
  isCameraModeOn: false,
  isVirtualFenceModeOn: false,
  isProximityModeOn: false,
} as const;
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
    time: '2026-04-27T11:47:25.668Z',
    bootloader: '1.3.9',
    hasOlderFirmware: true,
    state: {
      mainVoltage: 3620,
      backupVoltage: 3660,
      deviceTime: '2026-04-27T11:47:06.000Z',
      ...idle,
      isCameraModeOn: true,
      isVirtualFenceModeOn: true,
    },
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
    time: '2026-04-27T11:46:24.023Z',
    bootloader: '1.4.0',
    state: { deviceTime: '2000-01-01T00:00:02.000Z', ...idle, isProximityModeOn: true },
    reads: {},
  },
  39923: {
    type: 'alderIridium',
    configs: { customer: iridiumConfigs, admin: earlierIridiumConfigs },
    time: '2026-04-27T11:43:14.218Z',
    bootloader: '1.4.3',
    state: { mainVoltage: 3660, backupVoltage: 3660, deviceTime: '2026-04-27T11:43:07.000Z', ...idle },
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
  return connection(id, configs.customer, customerParameters[id], {
    id,
    deviceTypeId: deviceType.id,
    deviceTypeCustomerName: deviceType.customerName,
    deviceTypeActivityChannelOrientations: deviceType.activityChannelOrientations,
    parameterDataList: parameterDataList(customerParameters[id], 'customer'),
    name: `Collar ${id}`,
    ...storedCollars[id],
    schedules: customerSchedules[id],
    virtualFenceConstructionRules: fences[id],
    cameraId: storedCameras[id].id,
  });
}

/** The collar as it was read, without what the cloud knows of it. Its state is that of the customer's record. */
export function adminConnection(id: AlderId): DeviceConnection {
  return connection(id, alders[id].configs.admin, adminParameters[id], {
    id,
    parameterDataList: parameterDataList(adminParameters[id], 'admin'),
    schedules: adminSchedules[id],
    virtualFenceConstructionRules: fences[id],
    disableSync: false,
  });
}

/** A deep copy, so that a write to one record never shows in another that is built from the same tables. */
function connection(
  id: AlderId,
  configs: ConfigTable,
  held: HeldParameters,
  device: DeviceConnection['device'],
): DeviceConnection {
  const { type, time, bootloader, hasOlderFirmware, state, reads } = alders[id];
  const deviceType = deviceTypeOf(type, configs);
  const isIridium = type === 'alderIridium';
  const writeableIds = held.userIds.filter((parameter) => configs.get(parameter)?.userAccess?.startsWith('WRITE'));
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
    time,
    isBootloader: false,
    deviceItem: 'collar',
    pcbType: pcbTypeOf(type),
    bootloaderVersion: { version: versionOf(bootloader), deviceTypeId: deviceType.id },
    newestFirmwareVersion: newestAlderFirmware,
    firmwareVersion: hasOlderFirmware ? olderAlderFirmware : unreleasedAlderFirmware,
    newerFirmwareVersions: hasOlderFirmware ? [newestAlderFirmware] : [],
    ...state,
    availableData: alderData(isIridium ? 'IRIDIUM_CSQ' : 'GLOBALSTAR_CSQ', customerParameters[id].factory, reads),
    cameraId: storedCameras[id].id,
    camera: storedCameras[id],
    writeableParameters: configsOf(configs, writeableIds),
    writeableSchedules: globalstarSchedules.filter((schedule) => !isIridium || schedule !== 'PROXIMITY'),
  });
}
