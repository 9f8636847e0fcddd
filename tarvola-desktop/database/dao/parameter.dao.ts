/*
 * Reads device types, device classes, firmware, bootloaders, parameters and subsystems from the
 * local database as DTOs, either as whole lists or by ids. Nothing is written here. Plain lists go
 * straight to the shared query, while device types are merged from two tables and the newest
 * firmware is searched for within a class.
 */
import type { DeviceClassDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import { Check } from '../checks/check';
import { CameraTypeEntity } from '../entities/catalogue/camera-type.entity';
import { DeviceClassEntity } from '../entities/catalogue/device-class.entity';
import { DeviceTypeEntity } from '../entities/catalogue/device-type.entity';
import { BootloaderVersionEntity } from '../entities/firmware/bootloader-version.entity';
import { FirmwareClassEntity } from '../entities/firmware/firmware-class.entity';
import { FirmwareVersionEntity } from '../entities/firmware/firmware-version.entity';
import { ParameterCategoryEntity } from '../entities/parameters/parameter-category.entity';
import { ParameterEntity } from '../entities/parameters/parameter.entity';
import { SubsystemEntity } from '../entities/parameters/subsystem.entity';
import { firmwareQueries } from '../queries/firmware-queries';
import { SelectQuery } from '../queries/select.query';

/** The device catalogue, without its placeholders and its deleted rows. */
export class ParameterDao {
  /** A camera's type is listed once, at the end, with its formats. */
  static async getDeviceTypes(): Promise<DeviceTypeDto[]> {
    // A row can come back as undefined in place of a DTO. The filter drops it and narrows the
    // type, without which the ids could not be read below.
    const types = (await SelectQuery.dto.all(DeviceTypeEntity)).filter((type) => type !== undefined);
    // A camera type has no deletion mark of its own: it goes with its device type.
    const cameraTypes = await SelectQuery.dto.byId(
      CameraTypeEntity,
      types.map(({ id }) => id),
    );
    // With cameraType, collarType and dropOffType as types and cameraType among the camera types,
    // the result is collarType, dropOffType, cameraType: the plain entry gives way to the one with
    // formats.
    const cameraIds = new Set(cameraTypes.map(({ id }) => id));
    return [...types.filter(({ id }) => !cameraIds.has(id)), ...cameraTypes];
  }

  static async getDeviceClasses(): Promise<DeviceClassDto[]> {
    return (await SelectQuery.dto.all(DeviceClassEntity)).filter((deviceClass) => deviceClass !== undefined);
  }

  static getBootloaderVersions() {
    return SelectQuery.dto.all(BootloaderVersionEntity);
  }

  static getFirmwareClasses() {
    return SelectQuery.dto.all(FirmwareClassEntity);
  }

  static getFirmwareVersions() {
    return SelectQuery.dto.all(FirmwareVersionEntity);
  }

  /**
   * A version that a synchronisation has dropped is left out, so the result can be shorter than
   * the ids.
   */
  static getFirmwareVersionsByIds(ids: readonly string[]) {
    return SelectQuery.dto.byId(FirmwareVersionEntity, ids);
  }

  /** The newest released version of the same firmware class, else the version itself. */
  static async getNewestFirmwareVersion(id: string): Promise<FirmwareVersionDto> {
    Check.string(id);
    // An unknown id is rejected here, so the fallback below has a version to return.
    const version = Check.found(await SelectQuery.dto.oneById(FirmwareVersionEntity, id));
    // The fallback applies when the search finds nothing in the class.
    return (await firmwareQueries.findNewestFirmwareVersion(version.firmwareClassId)) ?? version;
  }

  static getParameters() {
    return SelectQuery.dto.all(ParameterEntity);
  }

  static getParametersByIds(ids: readonly string[]) {
    return SelectQuery.dto.byId(ParameterEntity, ids);
  }

  static getParameterCategories() {
    return SelectQuery.dto.all(ParameterCategoryEntity);
  }

  static getSubsystems() {
    return SelectQuery.dto.all(SubsystemEntity);
  }
}
