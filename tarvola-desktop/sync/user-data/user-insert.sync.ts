/*
 * Writes a finished download into the local tables in a fixed order, from the account rows through
 * items, parameter values and deployments to forwarding and filters. Later steps lean on earlier
 * ones: the Movebank step, for one, looks up which collars are stored once the items are in. The
 * user, preferences and selection rows are replaced only if no offline change to them is waiting.
 */
import { CryptService } from '#desktop/database/crypt.service';
import { StoredFilterEntity } from '#desktop/database/entities/account/stored-filter.entity';
import { UserPreferencesEntity } from '#desktop/database/entities/account/user-preferences.entity';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { DeviceEntity } from '#desktop/database/entities/catalogue/device.entity';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import { EsriEntity } from '#desktop/database/entities/forwarding/esri.entity';
import { MovebankDeviceEntity } from '#desktop/database/entities/forwarding/movebank-device.entity';
import { MovebankEntity } from '#desktop/database/entities/forwarding/movebank.entity';
import { ParameterDataEntity } from '#desktop/database/entities/parameters/parameter-data.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { InsertCustomQuery } from '#desktop/database/queries/write/insert-custom.query';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import type { OwnRowClass } from '../upload/user-upload.sync';
import type { UserDownload } from './user-download.sync';

/** A row that was changed offline stays while the cloud cannot take it in. */
async function replaceOwn(rowClass: OwnRowClass, row: InstanceType<OwnRowClass>): Promise<void> {
  // With the upload mark set, the downloaded row is dropped and the local one keeps both its
  // values and its mark.
  if (!(await SelectQuery.doUpload(rowClass))) await InsertQuery.orSync(row);
}

/** Writes the user download into the database that the deletion step has cleared for it. */
@LogUtil.onMethods
export class UserInsertSync {
  /**
   * Takes the hash ready-made, so no hashing happens between the writes.
   */
  static async do(download: UserDownload, passwordHash?: string): Promise<void> {
    await UserInsertSync.user(download, passwordHash);
    await UserInsertSync.item(download);
    await UserInsertSync.parameterData(download);
    // Deployments name an animal and a collar by number, so they follow the items.
    await UserInsertSync.deployment(download);
    await UserInsertSync.movebank(download);
    await UserInsertSync.esri(download);
    await UserInsertSync.storedFilter(download);
  }

  /** Hashing takes its time, so it is done before the database is held for the writing. */
  static async passwordHash(): Promise<string | undefined> {
    const password = Lib.provider.getUserPassword();
    // Without a password at hand, the hash already stored is used again. Writing the row without
    // one would make the user look like somebody who has never signed in here. A user without a
    // row gets undefined.
    return password ? CryptService.createHash(password) : (await SelectQuery.own(UserEntity))?.passwordHash;
  }

  /** Of a new user, the cloud holds neither preferences nor a selection. */
  static async user({ user, preferences, selection }: UserDownload, passwordHash?: string): Promise<void> {
    await replaceOwn(UserEntity, UserEntity.fromDto(user, passwordHash));
    await replaceOwn(UserPreferencesEntity, UserPreferencesEntity.fromDto(preferences ?? {}));
    await replaceOwn(UserSelectionEntity, UserSelectionEntity.fromDto(selection ?? {}));
  }

  static async item({ items }: UserDownload): Promise<void> {
    // A kind that the download does not contain is passed on as an empty list.
    for (const kind of ItemHelp.all()) await InsertCustomQuery.itemDtos(kind, items.get(kind.target) ?? []);
  }

  static async parameterData({ withParameterData }: UserDownload): Promise<void> {
    for (const [target, devices] of withParameterData) {
      await InsertQuery.orSync(ParameterDataEntity.fromDeviceDtos(target, devices));
      const states = devices.map((device) => DeviceEntity.withParameterData(target, device));
      // The time is stored after the values on purpose. The next download skips a device whose
      // time matches the cloud's, so if writing the values fails, the old time makes the device be
      // fetched again.
      await InsertQuery.orUpdate(states, 'syncTs');
    }
  }

  static deployment({ deployments }: UserDownload): Promise<void> {
    return InsertCustomQuery.deploymentDtos(deployments);
  }

  static async movebank({ movebank }: UserDownload): Promise<void> {
    await InsertQuery.do(MovebankEntity.fromDto(movebank));
    // The account can still list a collar to which the user has lost access.
    const collarIds = new Set(await SelectQuery.id.all(CollarEntity));
    // If the account lists 41001 and 41002 but only 41001 is stored, one device row is written.
    // Without an account the list is empty.
    const devices = (movebank?.deviceList ?? []).filter(({ idDevice }) => collarIds.has(idDevice));
    await InsertQuery.do(MovebankDeviceEntity.fromDtos(devices));
  }

  static esri({ esri }: UserDownload): Promise<void> {
    return InsertQuery.do(EsriEntity.fromDto(esri));
  }

  /**
   * The deletion step has already removed the user's filters, so one that is gone from the cloud
   * does not linger here.
   */
  static storedFilter({ storedFilters }: UserDownload): Promise<void> {
    return InsertQuery.orSync(StoredFilterEntity.fromDtos(storedFilters));
  }
}
