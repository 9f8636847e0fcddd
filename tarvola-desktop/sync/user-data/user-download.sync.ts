/*
 * Gathers the user's items, deployments, settings and forwarding accounts from the cloud into one
 * object, which the insertion step writes later. The requests run side by side, except that
 * parameter values wait for the item lists. From those lists and the times stored here it works
 * out which devices to ask for, so unchanged devices are not downloaded again.
 */
import type { EsriProjectDto, MovebankAccountDto } from '#common/records/account/forwarding';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { StoredFilterDto } from '#common/records/account/stored-filter';
import type { UserDto, UserSelectionDto } from '#common/records/account/user';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { DeviceEntity } from '#desktop/database/entities/catalogue/device.entity';
import { type ItemClass, ItemHelp } from '#desktop/database/help/item.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { ConvertUtil } from '#desktop/support/convert.util';
import { LogUtil } from '#desktop/support/log.util';
import { DeploymentApi } from '../clients/deployment.api';
import { EsriApi } from '../clients/esri.api';
import { MovebankApi } from '../clients/movebank.api';
import { StoredFilterApi } from '../clients/stored-filter.api';
import { UserItemApi } from '../clients/user-item.api';
import { UserApi } from '../clients/user.api';
import { WebItemApi } from '../clients/web-item.api';

export type ItemLists = ReadonlyMap<ItemTarget, AnyItemDto[]>;

/** All that the cloud holds for the user, apart from events. */
export interface UserDownload {
  /**
   * Web items and groups in one map, by kind.
   */
  items: ItemLists;
  /** Only the devices that have changed since they were last stored. */
  withParameterData: ItemLists;
  deployments: DeploymentDto[];
  user: UserDto;
  /**
   * Null or absent where the cloud has none. The insertion then makes the row from an empty
   * object.
   */
  preferences?: UserPreferencesDto | null;
  selection?: UserSelectionDto | null;
  movebank?: MovebankAccountDto;
  esri?: EsriProjectDto;
  storedFilters: StoredFilterDto[];
}

/**
 * Reads all kinds at once. If one read fails, the whole result fails, so no partial map gets
 * through.
 */
async function listsOf(kinds: ItemClass[], read: (target: ItemTarget) => Promise<AnyItemDto[]>): Promise<ItemLists> {
  return new Map(await Promise.all(kinds.map(async ({ target }) => [target, await read(target)] as const)));
}

/** Fetches the user's data, all at once. It writes nothing, so a failure leaves the database as it is. */
export class UserDownloadSync {
  @LogUtil.done
  static async do(): Promise<UserDownload> {
    // Kept as a promise because two entries below use it: one takes the lists, the other derives
    // the parameter request from them. A second call would fetch everything twice.
    const webItemDownload = listsOf(ItemHelp.web(), WebItemApi.getAll);
    const [
      webItems,
      groups,
      withParameterData,
      deployments,
      user,
      preferences,
      selection,
      movebank,
      esri,
      storedFilters,
    ] = await Promise.all([
      webItemDownload,
      listsOf(ItemHelp.user(), UserItemApi.getAll),
      webItemDownload.then(UserDownloadSync.deviceParameter),
      DeploymentApi.getAll(),
      UserApi.get(),
      UserApi.getPreferences(),
      UserApi.getSelection(),
      MovebankApi.get(),
      EsriApi.get(),
      StoredFilterApi.get(),
    ]);
    const items = new Map([...webItems, ...groups]);
    return { items, withParameterData, deployments, user, preferences, selection, movebank, esri, storedFilters };
  }

  @LogUtil.on
  static deviceParameter(items: ItemLists): Promise<ItemLists> {
    return listsOf(ItemHelp.all().filter(ItemHelp.isDevice), async (target) => {
      const storedIds = await SelectQuery.id.all(ItemHelp.fromString(target));
      // Device rows are stored under an item id made of kind and number, so the plain numbers are
      // converted first.
      const olds = await SelectQuery.lazyById(DeviceEntity, ItemHelp.toItemIds(target, storedIds));
      return WebItemApi.getWithParameterData(target, UserDownloadSync.getDeviceIds(olds, items.get(target) ?? []));
    });
  }

  /** The devices of one kind that the cloud has changed since their parameter values were downloaded, if ever. */
  static getDeviceIds(olds: DeviceEntity[], news: AnyItemDto[]): number[] {
    const downloaded = new Map(olds.map(({ id, syncTs }) => [ItemHelp.fromItemId(id)[1], syncTs]));
    // Asks for a device when the two times differ, not only when the cloud's is later. If device 8
    // is stored with 5000 and the cloud says 6000, it is asked for; with 6000 on both sides it is
    // skipped. A device without a stored row has no time to match, so it is asked for as well. A
    // missing cloud time counts as 0.
    return news
      .filter(({ id, updateTs }) => downloaded.get(id) !== (ConvertUtil.stringToTime(updateTs) ?? 0))
      .map(({ id }) => id);
  }
}
