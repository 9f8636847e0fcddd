import type {
  BootloaderVersionDto,
  FirmwareClassDto,
  FirmwareVersionDto,
  Version,
} from '#common/records/catalogue/firmware';
import type { ReportedVersion } from '#common/records/devices/connection';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { Lib } from '#desktop/support/lib';
import { BootloaderVersionEntity } from '../entities/firmware/bootloader-version.entity';
import { FirmwareClassEntity } from '../entities/firmware/firmware-class.entity';
import { FirmwareVersionEntity } from '../entities/firmware/firmware-version.entity';
import { SelectRowsQuery } from './select-rows.query';
import { SelectDtoQuery } from './select/select-dto.query';

type FirmwareClass = Pick<FirmwareClassDto, 'id'>;

const isVersion = (version: Version) => (row: Version) =>
  row.major === version.major && row.minor === version.minor && row.release === version.release;

/** The versions that a device of the class may get, newest first. Without a class no image fits. */
async function offeredVersions(firmwareClassId: string | undefined): Promise<FirmwareVersionDto[]> {
  const rows = await SelectRowsQuery.lazyByKey(FirmwareVersionEntity, ['firmwareClassId', firmwareClassId ?? []]);
  return rows
    .filter(({ releaseForCustomer }) => releaseForCustomer || Lib.isAdmin)
    .sort(UtilHardware.versionSortNumber)
    .map((row) => row.toDto());
}

export const firmwareQueries = {
  async getBootloaderVersion(version: Version, deviceTypeId: string): Promise<ReportedVersion<BootloaderVersionDto>> {
    const rows = await SelectRowsQuery.byKey(BootloaderVersionEntity, ['deviceTypeId', deviceTypeId]);
    return rows.find(isVersion(version))?.toDto() ?? { version, deviceTypeId };
  },

  async getFirmwareClass(deviceTypeId: string, pcbMajor: number): Promise<FirmwareClassDto | undefined> {
    return (await SelectDtoQuery.all(FirmwareClassEntity)).find(
      ({ deviceTypeIds, pcbMajorVersions }) =>
        deviceTypeIds.includes(deviceTypeId) && pcbMajorVersions.includes(pcbMajor),
    );
  },

  async getFirmwareVersion(
    version: Version,
    firmwareClass?: FirmwareClass,
  ): Promise<ReportedVersion<FirmwareVersionDto>> {
    if (!firmwareClass) return { version };
    const rows = await SelectRowsQuery.lazyByKey(FirmwareVersionEntity, ['firmwareClassId', firmwareClass.id]);
    return rows.find(isVersion(version))?.toDto() ?? { version, firmwareClassId: firmwareClass.id };
  },

  async getFirmwareVersions(version: Version, firmwareClass?: FirmwareClass) {
    const availableFirmwareVersions = await offeredVersions(firmwareClass?.id);
    return {
      firmwareVersion: await firmwareQueries.getFirmwareVersion(version, firmwareClass),
      availableFirmwareVersions,
      newerFirmwareVersions: availableFirmwareVersions.filter((offered) =>
        UtilHardware.isNewerVersion(offered.version, version),
      ),
    };
  },

  /** Of two equal versions, the one stored later. */
  async findNewestFirmwareVersion(firmwareClassId: string | undefined): Promise<FirmwareVersionDto | undefined> {
    const offered = await offeredVersions(firmwareClassId);
    return offered.findLast(({ version }) => isVersion(offered[0].version)(version));
  },

  async findSecondNewestFirmwareVersion(firmwareClassId: string | undefined): Promise<FirmwareVersionDto | undefined> {
    return (await offeredVersions(firmwareClassId)).at(1);
  },
};
