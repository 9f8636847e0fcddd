/*
 * Puts together the lists of row classes that `EntityHelp` hands out. The lists nest: the customer
 * list contains the base list, which contains the device catalogue, so a class added to an inner
 * list turns up in the outer ones as well. The database kind is passed down through them, because
 * SQLite and PostgreSQL differ in the class for firmware images and in the table of path segments.
 * The lists are built on each call, so `EventHelp` and `ItemHelp` are not asked while modules
 * load.
 */
import type { DatabaseKind } from '#desktop/migrations/schema/dialect';
import { StoredFilterEntity } from '../entities/account/stored-filter.entity';
import { UserPreferencesEntity } from '../entities/account/user-preferences.entity';
import { UserSelectionEntity } from '../entities/account/user-selection.entity';
import { UserEntity } from '../entities/account/user.entity';
import { CameraFormatEntity } from '../entities/catalogue/camera-format.entity';
import { CameraTypeEntity } from '../entities/catalogue/camera-type.entity';
import { DeviceClassEntity } from '../entities/catalogue/device-class.entity';
import { DeviceTypeEntity } from '../entities/catalogue/device-type.entity';
import { DeviceEntity } from '../entities/catalogue/device.entity';
import { PcbTypeEntity } from '../entities/catalogue/pcb-type.entity';
import { DesktopDatabaseEntity } from '../entities/desktop/desktop-database.entity';
import { DesktopDeviceEntity } from '../entities/desktop/desktop-device.entity';
import { DesktopWindowEntity } from '../entities/desktop/desktop-window.entity';
import { ReadDataLocalEntity } from '../entities/desktop/read-data-local.entity';
import { CollarDownloadEntity } from '../entities/downloads/collar-download.entity';
import { DeploymentDownloadEntity } from '../entities/downloads/deployment-download.entity';
import { ParameterDownloadEntity } from '../entities/downloads/parameter-download.entity';
import { TrapDownloadEntity } from '../entities/downloads/trap-download.entity';
import { BootloaderVersionEntity } from '../entities/firmware/bootloader-version.entity';
import { FirmwareBinaryEntity, FirmwareBinaryPostgresEntity } from '../entities/firmware/firmware-binary.entity';
import { FirmwareClassEntity } from '../entities/firmware/firmware-class.entity';
import { FirmwareVersionEntity } from '../entities/firmware/firmware-version.entity';
import { EsriEntity } from '../entities/forwarding/esri.entity';
import { MovebankDeviceEntity } from '../entities/forwarding/movebank-device.entity';
import { MovebankEntity } from '../entities/forwarding/movebank.entity';
import { NotificationAddressEntity } from '../entities/forwarding/notification-address.entity';
import { NotificationRuleEntity } from '../entities/forwarding/notification-rule.entity';
import { AnimalSpeciesEntity } from '../entities/items/animal-species.entity';
import { DeploymentEntity } from '../entities/items/deployment.entity';
import { ItemEntity } from '../entities/items/item.entity';
import { AnimalLastDataEntity, CollarLastDataEntity, TrapLastDataEntity } from '../entities/items/last-data.entity';
import { ShareEntity } from '../entities/items/share.entity';
import { DrCalibrationEntity } from '../entities/motion/dr-calibration.entity';
import { DrDataEntity } from '../entities/motion/dr-data.entity';
import { DrRefineStepEntity } from '../entities/motion/dr-refine-step.entity';
import { MotionBinEntity } from '../entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '../entities/motion/motion-session.entity';
import { ParameterCategoryEntity } from '../entities/parameters/parameter-category.entity';
import { ParameterConfigEntity } from '../entities/parameters/parameter-config.entity';
import { ParameterDataEntity } from '../entities/parameters/parameter-data.entity';
import { ParameterEntity } from '../entities/parameters/parameter.entity';
import { SubsystemEntity } from '../entities/parameters/subsystem.entity';
import { CameraScheduleRuleEntity } from '../entities/schedules/camera-schedule-rule.entity';
import { ScheduleRuleEntity } from '../entities/schedules/schedule-rule.entity';
import { ScheduleSequenceEntity } from '../entities/schedules/schedule-sequence.entity';
import { ScheduleEntity } from '../entities/schedules/schedule.entity';
import { VirtualFenceCoordinateEntity } from '../entities/schedules/virtual-fence-coordinate.entity';
import { VirtualFenceRuleEntity } from '../entities/schedules/virtual-fence-rule.entity';
import { DeploymentUploadEntity } from '../entities/uploads/deployment-upload.entity';
import { ItemUploadEntity } from '../entities/uploads/item-upload.entity';
import { ReadCommandUploadEntity } from '../entities/uploads/read-command-upload.entity';
import { ShareUploadEntity } from '../entities/uploads/share-upload.entity';
import { WriteCommandUploadEntity } from '../entities/uploads/write-command-upload.entity';
import type { RowClass } from '../schema/row-class';
import { EventHelp } from './event.help';
import { ItemHelp } from './item.help';

/**
 * The one place that chooses between the two classes of firmware images. `parameterClasses` asks
 * it for the kind it was given, `EntityHelp.firmwareBinary` for the kind of the source in use, so
 * both agree as long as the kinds do.
 */
export function firmwareBinaryClass(kind: DatabaseKind) {
  return kind === 'postgres' ? FirmwareBinaryPostgresEntity : FirmwareBinaryEntity;
}

/**
 * Sixteen classes: the device catalogue with parameters and firmware, and the marker of its
 * download. The other download markers are in `customerClasses`, since they concern collars, traps
 * and deployments and not the catalogue.
 */
export function parameterClasses(kind: DatabaseKind): RowClass[] {
  return [
    ParameterDownloadEntity,
    CameraFormatEntity,
    CameraTypeEntity,
    DeviceTypeEntity,
    DeviceClassEntity,
    ParameterEntity,
    ParameterCategoryEntity,
    ParameterConfigEntity,
    PcbTypeEntity,
    SubsystemEntity,
    BootloaderVersionEntity,
    FirmwareVersionEntity,
    FirmwareClassEntity,
    firmwareBinaryClass(kind),
    DeviceEntity,
    ParameterDataEntity,
  ];
}

/**
 * What the admin list consists of, and the part that the customer list shares with it: events,
 * catalogue, motion data and the tables of the desktop application itself. Nothing here belongs to
 * users, items or the upload queue; such classes go into `customerClasses`.
 */
export function baseClasses(kind: DatabaseKind): RowClass[] {
  // PostgreSQL's table of path segments has another name and is never used, so it has no class.
  const segmentClasses = kind === 'sqlite' ? [DrDataEntity] : [];
  // The ten event kinds, the sixteen catalogue classes and the eight others named here make 34 on
  // PostgreSQL. On SQLite `segmentClasses` adds one, which makes 35; elsewhere it is empty and
  // spreads to nothing.
  return [
    ...EventHelp.all(),
    ...parameterClasses(kind),
    MotionBinEntity,
    MotionSessionEntity,
    DrCalibrationEntity,
    ...segmentClasses,
    DrRefineStepEntity,
    ReadDataLocalEntity,
    DesktopWindowEntity,
    DesktopDatabaseEntity,
    DesktopDeviceEntity,
  ];
}

/**
 * The widest list. The test of the row classes starts from it, so a class added here is also
 * written and read back on both databases, whereas one that is left out is tested just if a column
 * of a listed class refers to it.
 */
export function customerClasses(kind: DatabaseKind): RowClass[] {
  // `ItemHelp.all()` begins with the eight device kinds, so their classes need no entry of their
  // own. The 30 classes named below are the rest: last data, deployments, shares, schedules,
  // fences, accounts, forwarding, download markers and the upload queue.
  return [
    ...baseClasses(kind),
    ...ItemHelp.all(),
    AnimalLastDataEntity,
    CollarLastDataEntity,
    TrapLastDataEntity,
    DeploymentEntity,
    ItemEntity,
    ShareEntity,
    AnimalSpeciesEntity,
    VirtualFenceCoordinateEntity,
    CameraScheduleRuleEntity,
    ScheduleRuleEntity,
    VirtualFenceRuleEntity,
    ScheduleEntity,
    ScheduleSequenceEntity,
    UserEntity,
    UserPreferencesEntity,
    UserSelectionEntity,
    StoredFilterEntity,
    MovebankEntity,
    MovebankDeviceEntity,
    EsriEntity,
    NotificationAddressEntity,
    NotificationRuleEntity,
    CollarDownloadEntity,
    DeploymentDownloadEntity,
    TrapDownloadEntity,
    ItemUploadEntity,
    ShareUploadEntity,
    DeploymentUploadEntity,
    WriteCommandUploadEntity,
    ReadCommandUploadEntity,
  ];
}
