import { sql } from 'kysely';
import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import { UNKNOWN_ID } from '#desktop/database/entities/catalogue/abstract-base-id.entity';
import { CameraFormatEntity } from '#desktop/database/entities/catalogue/camera-format.entity';
import { CameraTypeEntity } from '#desktop/database/entities/catalogue/camera-type.entity';
import { DeviceClassEntity } from '#desktop/database/entities/catalogue/device-class.entity';
import { DeviceEntity } from '#desktop/database/entities/catalogue/device.entity';
import { DeviceTypeEntity } from '#desktop/database/entities/catalogue/device-type.entity';
import { PcbTypeEntity } from '#desktop/database/entities/catalogue/pcb-type.entity';
import { ParameterDownloadEntity } from '#desktop/database/entities/downloads/parameter-download.entity';
import { BootloaderVersionEntity } from '#desktop/database/entities/firmware/bootloader-version.entity';
import { FirmwareClassEntity } from '#desktop/database/entities/firmware/firmware-class.entity';
import { FirmwareVersionEntity } from '#desktop/database/entities/firmware/firmware-version.entity';
import { AnimalSpeciesEntity } from '#desktop/database/entities/items/animal-species.entity';
import { ParameterCategoryEntity } from '#desktop/database/entities/parameters/parameter-category.entity';
import { ParameterConfigEntity } from '#desktop/database/entities/parameters/parameter-config.entity';
import { ParameterEntity } from '#desktop/database/entities/parameters/parameter.entity';
import { SubsystemEntity } from '#desktop/database/entities/parameters/subsystem.entity';
import { EntityHelp } from '#desktop/database/help/entity.help';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { SelectBaseQuery } from '#desktop/database/queries/select/select-base.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { MiscApi } from '../clients/misc.api';
import { ParameterApi } from '../clients/parameter.api';

/** The class and type of devices that the catalogue does not know. */
const unknown = { id: UNKNOWN_ID, name: UNKNOWN_ID, identifier: -1 };
const faultyBinaryLength = 15;

/** The ids of the stored firmware images, without loading the images. */
async function binaryIds(length?: number): Promise<string[]> {
  const rowClass = EntityHelp.firmwareBinary();
  const condition = length === undefined ? undefined : sql<boolean>`length("binary") = ${length}`;
  const statement = sql<{ id: string }>`select id ${SelectBaseQuery.from(rowClass, [condition])}`;
  return (await SelectBaseQuery.raw(rowClass, statement)).map(({ id }) => id);
}

/** The cloud's versions for which no image of their present checksum is stored. */
async function withoutCurrentBinary(versions: FirmwareVersionDto[]): Promise<FirmwareVersionDto[]> {
  const stored = await SelectQuery.lazyById(FirmwareVersionEntity, await binaryIds());
  const checksums = new Map(stored.map(({ id, binaryChecksum }) => [id, binaryChecksum]));
  return versions.filter(({ id, binaryChecksum }) => !binaryChecksum || checksums.get(id) !== binaryChecksum);
}

/** Keeps the device catalogue, the firmware images and the species in line with the cloud. */
@LogUtil.onMethods
export class ParameterSync {
  static async do(): Promise<void> {
    await ParameterSync.checkParameterList();
    await ParameterSync.versionsAndSpecies();
  }

  /** The version is noted last, so that an interrupted download is repeated. */
  static async checkParameterList(): Promise<void> {
    const version = `${await ParameterApi.getParameterVersion()}_${Lib.appVersion}`;
    if ((await SelectQuery.one(ParameterDownloadEntity))?.version === version) return;
    await ParameterSync.parameterList();
    // What the former list lacked was left out of the devices' values, which the run now fetches anew.
    await UpdateQuery.wheres(DeviceEntity, { syncTs: null }, []);
    await DeleteQuery.all(ParameterDownloadEntity);
    await InsertQuery.do(new ParameterDownloadEntity(version));
  }

  static async parameterList(): Promise<void> {
    const [classes, types, subsystems, parameters, categories] = await Promise.all([
      ParameterApi.get('DeviceClass'),
      ParameterApi.get('DeviceType'),
      ParameterApi.get('Subsystem'),
      ParameterApi.get('Parameter'),
      ParameterApi.get('ParameterCategory'),
    ]);
    const tables = [
      DeviceClassEntity.fromDtos([...classes, unknown]),
      DeviceTypeEntity.fromDtos([...types, { ...unknown, deviceClassId: UNKNOWN_ID }]),
      SubsystemEntity.fromDtos(subsystems),
      ParameterCategoryEntity.fromDtos(categories),
      ParameterEntity.fromDtos(parameters),
      types.flatMap(({ id, availableParameters }) => ParameterConfigEntity.fromDtos(availableParameters ?? [], id)),
    ];
    for (const rows of tables) await InsertQuery.orSyncWithSoftDelete(rows);

    const cameraTypes = types.filter(({ cameraFormats }) => cameraFormats);
    await InsertQuery.orSync(CameraTypeEntity.fromDtos(cameraTypes));
    for (const { id, cameraFormats } of cameraTypes) {
      await InsertQuery.orSync(CameraFormatEntity.fromDtos(cameraFormats ?? [], id));
    }
  }

  static async versionsAndSpecies(): Promise<void> {
    const [classes, versions, bootloaders, pcbTypes, species] = await Promise.all([
      ParameterApi.get('FirmwareClass'),
      ParameterApi.get('FirmwareVersion'),
      ParameterApi.get('BootloaderVersion'),
      ParameterApi.get('PcbType'),
      Lib.isAdmin ? undefined : MiscApi.getAnimalSpecies(),
    ]);
    if (Lib.isAdmin) await ParameterSync.cleanupBinaries();

    // An outdated image goes before its new checksum is stored, or it would pass for the new one ever after.
    const outdated = await withoutCurrentBinary(versions);
    await DeleteQuery.byId(
      EntityHelp.firmwareBinary(),
      outdated.map(({ id }) => id),
    );
    await InsertQuery.orSyncWithSoftDelete(FirmwareClassEntity.fromDtos(classes));
    await InsertQuery.orSyncWithSoftDelete(FirmwareVersionEntity.fromDtos(versions));
    await InsertQuery.orSyncWithSoftDelete(BootloaderVersionEntity.fromDtos(bootloaders));
    await ParameterSync.binaries(outdated);
    await InsertQuery.orSyncWithSoftDelete(PcbTypeEntity.fromDtos(pcbTypes));
    if (species) await InsertQuery.orSyncWithSoftDelete(AnimalSpeciesEntity.fromDtos(species));
  }

  /** Fetches and stores the images of those of the versions that have one for this user. */
  static async binaries(firmwareVersions: FirmwareVersionDto[]): Promise<void> {
    const downloadIds = firmwareVersions
      .filter(({ binaryChecksum, releaseForCustomer }) => binaryChecksum && (releaseForCustomer || Lib.isAdmin))
      .map(({ id }) => id);
    if (downloadIds.length === 0) return;
    const images = await ParameterSync.downloadBinaries(downloadIds);
    for (const rows of Lib.isMobile ? images : [images]) await InsertQuery.do(rows);
  }

  static async cleanupBinaries(): Promise<void> {
    const ids = await binaryIds(faultyBinaryLength);
    if (ids.length === 0) return;
    LogUtil.do(`Deleting ${ids.length} faulty firmware binaries`);
    await DeleteQuery.byId(EntityHelp.firmwareBinary(), ids);
  }

  /** An image that fails is left out. It is still missing at the next run, which tries again. */
  static async downloadBinaries(downloadIds: string[]): Promise<object[]> {
    const FirmwareBinary = EntityHelp.firmwareBinary();
    const images = await Promise.all(
      downloadIds.map((id) =>
        ParameterApi.getFirmwareBinary(id).then((bytes) => new FirmwareBinary(bytes, id), CatchUtil.log()),
      ),
    );
    return images.filter((image) => image !== undefined);
  }
}
