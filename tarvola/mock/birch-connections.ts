/*
 * Builds mock records of a Birch collar connected over Bluetooth, in the two stages of such a
 * connection. A collar that was only heard has its id, type and access, and is marked as not
 * loaded. A loaded one adds parameters, schedules, firmware, voltages and available data, with the
 * parameters and data amounts taken from the same held values.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import { countedData } from './available-data';
import { birchFirmwareClassId, birchFirmwareVersions } from './birch-firmware';
import { collarClass, deviceTypeOf, pcbTypeOf } from './device-types';
import { versionOf } from './firmware';
import { birchConfigs } from './parameters/admin-configs';
import { configsOf } from './parameters/config-table';
import { birchParameters } from './parameters/held-parameters';
import { idList } from './parameters/parameter-ids';
import { parameterDataList, readEntry } from './parameters/parameter-values';
import { birchSchedules } from './schedules';

/**
 * Worked out once and shared by both functions, which is why they return deep copies: a change to
 * one record must not reach the next.
 */
const deviceType = deviceTypeOf('birchIridium', birchConfigs);
const type = 'NATIVE_BLUETOOTH';
const access = { read: true, write: true, upload: true };
/** Writeable for an administrator, like every parameter with a default. */
const identityIds = idList('c80-c84');

/** A collar that the computer's own adapter has heard but not read. */
export function heardBirchConnection(deviceId: number): DeviceConnection {
  return structuredClone({
    mock: true,
    deviceId,
    type,
    isNotLoaded: true,
    deviceType,
    deviceClass: collarClass,
    ...access,
  });
}

export function loadedBirchConnection(deviceId: number): DeviceConnection {
  const held = birchParameters(deviceId);
  // The identity parameters stay in any case. Others need a config with a default, and an empty
  // default counts as none.
  const writeableIds = held.factoryIds.filter((id) => identityIds.includes(id) || birchConfigs.get(id)?.defaultValue);
  // The first entry of birchFirmwareVersions is taken as the newest, so that list has to be kept
  // newest first.
  return structuredClone({
    mock: true,
    device: {
      id: deviceId,
      parameterDataList: parameterDataList(held, readEntry),
      schedules: birchSchedules,
      disableSync: false,
    },
    deviceId,
    deviceType,
    deviceClass: collarClass,
    type,
    ...access,
    time: '2026-05-13T14:49:24.549Z',
    isBootloader: false,
    deviceItem: 'collar',
    pcbType: pcbTypeOf('birchIridium'),
    bootloaderVersion: { version: versionOf('1.1.10'), deviceTypeId: deviceType.id },
    newestFirmwareVersion: { ...birchFirmwareVersions[0] },
    firmwareVersion: { version: versionOf('3.2.3'), firmwareClassId: birchFirmwareClassId },
    newerFirmwareVersions: [],
    availableFirmwareVersions: birchFirmwareVersions,
    mainVoltage: 3460,
    backupVoltage: 3640,
    deviceTime: '2026-05-13T14:48:54.000Z',
    deviceState: 'Active',
    availableData: countedData(['POSITION', 'ACTIVITY', 'IRIDIUM_CSQ'], held.factory),
    writeableParameters: configsOf(birchConfigs, writeableIds),
    writeableSchedules: ['VHF', 'GPS'],
    isBluetoothLost: false,
  });
}
