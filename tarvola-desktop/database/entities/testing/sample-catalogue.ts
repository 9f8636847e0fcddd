/*
 * Provides a small catalogue of linked records for tests and stores it in the database. The
 * records refer to one another by fixed ids, so a test can compare what it reads with the same
 * constants that were written. The store function turns them into rows and inserts them list by
 * list, adding the class and subsystems that the constants only refer to.
 */
import type { CameraTypeDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { BootloaderVersionDto, FirmwareClassDto, FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import { DeviceHelp } from '../../help/device.help';
import { InsertQuery } from '../../queries/insert.query';
import { DeviceClassEntity } from '../catalogue/device-class.entity';
import { DeviceTypeEntity } from '../catalogue/device-type.entity';
import { BootloaderVersionEntity } from '../firmware/bootloader-version.entity';
import { FirmwareClassEntity } from '../firmware/firmware-class.entity';
import { FirmwareVersionEntity } from '../firmware/firmware-version.entity';
import { ParameterConfigEntity } from '../parameters/parameter-config.entity';
import { ParameterEntity } from '../parameters/parameter.entity';
import { SubsystemEntity } from '../parameters/subsystem.entity';

/**
 * The id serves as the name too. The subsystem number becomes part of an id, 4 giving
 * "subsystem4", so it has to be one of the numbers for which storeSampleCatalogue creates a
 * subsystem: 4, 10 or 16.
 */
const parameter = (id: string, subsystem: number, identifier: number): ParameterDto => ({
  id,
  name: id,
  identifier,
  subsystemId: `subsystem${subsystem}`,
});

/**
 * Several values cover edge cases and should survive a tidy-up. The article number "A,1" contains
 * a comma, so a list joined by commas would fall apart into "A" and "1". Both camera formats have
 * the formatId 1 and differ in their rule type. The drop-off type has no parameter list, while the
 * camera's is empty. The firmware 3.10.0 is older than the 4.2.0 that "deskOnly" requires.
 */
export const sampleCatalogue = {
  parameters: [
    parameter('beacon', 4, 1),
    parameter('deskOnly', 4, 2),
    parameter('vit', 10, 17),
    parameter('releaseMode', 16, 3),
    parameter('absolute', 16, 4),
    parameter('relative', 16, 5),
    parameter('firing', 16, 6),
  ],
  collarType: {
    id: 'collarType',
    name: 'Collar',
    identifier: 1,
    deviceClassId: 'class',
    deviceClassWithOwnIdPool: 'COLLAR',
    customerName: 'Big collar',
    comType: 'IRIDIUM',
    configurationOptions: ['USB', 'UHF'],
    activityChannelOrientations: { x: 'CHANNEL_2', y: 'CHANNEL_1', z: 'CHANNEL_3' },
    articleNumbers: ['A,1'],
    availableParameters: [
      {
        parameterId: 'deskOnly',
        userAccess: 'READ_LOCAL',
        validValueRange: { min: 1, max: 9 },
        minFirmwareVersion: { major: 4, minor: 2, release: 0 },
        parsedList: ['1', '9'],
        isDeleted: false,
      },
    ],
  } satisfies DeviceTypeDto,
  dropOffType: {
    id: 'dropOffType',
    name: 'Drop-off',
    identifier: 2,
    deviceClassId: 'class',
    customerName: 'External drop-off',
  } satisfies DeviceTypeDto,
  cameraType: {
    id: 'cameraType',
    name: 'Camera',
    identifier: 3,
    deviceClassId: 'class',
    configurationOptions: [],
    availableParameters: [],
    minCameraId: 100,
    cameraFormats: [
      { formatId: 1, cameraScheduleRuleType: 'PICTURE', information: 'Small', dataStorage: 3 },
      { formatId: 1, cameraScheduleRuleType: 'VIDEO', information: 'Short' },
    ],
  } satisfies CameraTypeDto,
  firmwareClass: {
    id: 'line',
    firmwareClass: 1,
    firmwareClassVersion: 2,
    pcbMajorVersions: [1, 2],
    deviceTypeIds: ['collarType'],
    isDeleted: false,
  } satisfies FirmwareClassDto,
  firmware: {
    id: 'firmware',
    version: { major: 3, minor: 10, release: 0 },
    firmwareClassId: 'line',
    releaseDate: '2024-03-01T12:00:00.000Z',
    releaseForCustomer: false,
    addedDeviceFeatures: ['LEGACY_MESSAGE_FORMAT'],
    removedDeviceFeatures: [],
    availableDeviceFeatures: ['LEGACY_MESSAGE_FORMAT'],
  } satisfies FirmwareVersionDto,
  bootloader: {
    id: 'bootloader',
    version: { major: 1, minor: 0, release: 0 },
    deviceTypeId: 'collarType',
  } satisfies BootloaderVersionDto,
};

export async function storeSampleCatalogue(): Promise<void> {
  const { parameters, collarType, dropOffType, cameraType, firmwareClass, firmware, bootloader } = sampleCatalogue;
  const subsystems = [4, 10, 16].map((identifier) => ({ id: `subsystem${identifier}`, name: 'Subsystem', identifier }));
  // The lists are ordered so that a row comes after those it refers to: classes before types,
  // subsystems before parameters, parameters and types before the parameter configuration, and
  // firmware classes before versions. All rows are built before the first insert, so a failing
  // conversion leaves nothing half stored.
  for (const rows of [
    DeviceClassEntity.fromDtos([{ id: 'class', name: 'Class', identifier: 1 }, DeviceHelp.unknownDeviceClass()]),
    DeviceTypeEntity.fromDtos([collarType, dropOffType, cameraType, DeviceHelp.unknownDeviceType()]),
    SubsystemEntity.fromDtos(subsystems),
    ParameterEntity.fromDtos(parameters),
    ParameterConfigEntity.fromDtos(collarType.availableParameters, collarType.id),
    FirmwareClassEntity.fromDtos([firmwareClass]),
    FirmwareVersionEntity.fromDtos([firmware]),
    BootloaderVersionEntity.fromDtos([bootloader]),
  ]) {
    // Waiting for each insert keeps that order; running them together would lose it.
    await InsertQuery.orSync(rows);
  }
}
