/*
 * Empties the signed-in user's part of the local database and answers which offline numbers the
 * cloud has replaced. The order of the steps carries the logic. Steps that ask what the user owns
 * or manages run while the user's shares still exist; then those shares go, and the later steps
 * remove what no remaining share reaches. Records still waiting to be made in the cloud are
 * collected near the start and spared on the way.
 */
import { RoleEnum } from '#common/records/role';
import { MovebankDao } from '#desktop/database/dao/movebank.dao';
import { StoredFilterEntity } from '#desktop/database/entities/account/stored-filter.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { EsriEntity } from '#desktop/database/entities/forwarding/esri.entity';
import { MovebankDeviceEntity } from '#desktop/database/entities/forwarding/movebank-device.entity';
import { NotificationAddressEntity } from '#desktop/database/entities/forwarding/notification-address.entity';
import { NotificationRuleEntity } from '#desktop/database/entities/forwarding/notification-rule.entity';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { ItemEntity } from '#desktop/database/entities/items/item.entity';
import { ShareEntity } from '#desktop/database/entities/items/share.entity';
import { ScheduleEntity } from '#desktop/database/entities/schedules/schedule.entity';
import { VirtualFenceRuleEntity } from '#desktop/database/entities/schedules/virtual-fence-rule.entity';
import type { IdMapping } from '#common/records/items/id-mapping';
import { splitItemId } from '#desktop/database/help/item-id';
import { type ItemClass, ItemHelp } from '#desktop/database/help/item.help';
import { RoleHelp } from '#desktop/database/help/role.help';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { BuildQuery } from '#desktop/database/queries/build.query';
import { ownPair } from '#desktop/database/queries/pairs';
import { RelationQuery } from '#desktop/database/queries/relation.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { DeleteCustomQuery } from '#desktop/database/queries/write/delete-custom.query';
import { LogUtil } from '#desktop/support/log.util';
import { madeBy, type Subject } from '../upload/entry-subjects';
import { offlineNames, UploadHelp } from '../upload/upload.help';

/**
 * Configuration devices are all kept, whatever the shares say. Animals and collars are kept for a
 * share of any user, but also when a remaining deployment names them: if a deployment stays
 * because of its animal, its collar stays too, even without a share. A number can occur twice in
 * the answer, which does no harm in a list of what to keep.
 */
async function keptIds(kind: ItemClass): Promise<number[]> {
  if (kind.target === 'configurationDevice') return SelectQuery.id.all(kind);
  const shared = await SelectQuery.share.allIds(kind);
  const deployments = ItemHelp.isDeploy(kind) ? await SelectQuery.lazyByKey(DeploymentEntity) : [];
  return [...shared, ...deployments.map(({ animalId, collarId }) => (kind.target === 'animal' ? animalId : collarId))];
}

/** The cloud cannot give back a deployment that is still to be made there. */
const deploymentIds = (waiting: Subject[]): number[] =>
  waiting.map(splitItemId).flatMap(([kind, id]) => (kind === 'deployment' ? id : []));

/**
 * Clears the user's part of the database for the download. What another user of the same database can see stays,
 * because that user's shares stay. Events, markers, device rows and the catalogue are not touched.
 */
@LogUtil.onMethods
export class UserDeleteSync {
  /** Answers the numbers that were given offline, and are replaced by the cloud's. */
  static async do(): Promise<IdMapping[]> {
    // Comes before the queue is read, so that the waiting records are those left after finishing.
    // The answer is needed again when the shares are removed.
    const replaced = await UserDeleteSync.upload();
    const waiting = (await UploadHelp.getAll()).flatMap(madeBy);
    await UserDeleteSync.movebank();
    await UserDeleteSync.esri();
    await UserDeleteSync.notification();
    await UserDeleteSync.deployment(waiting);
    await UserDeleteSync.nullUser();
    await UserDeleteSync.share(waiting, offlineNames(replaced));
    await UserDeleteSync.storedFilter();
    // From here on, the share queries see only what the step before has left: other users' shares,
    // and the user's own for records still to be made.
    await UserDeleteSync.deploymentsWhereAnimalAndCollarWithoutShare(waiting);
    await UserDeleteSync.groupRelation();
    // Comes after the deployments are removed, because each one that is left keeps its animal and
    // its collar.
    await UserDeleteSync.item();
    return replaced;
  }

  /** The replay has taken out what it has dealt with. The rest waits for a later run. */
  static upload(): Promise<IdMapping[]> {
    return UploadHelp.finish();
  }

  static movebank(): Promise<void> {
    return MovebankDao.delete();
  }

  static esri(): Promise<void> {
    return DeleteQuery.own(EsriEntity);
  }

  static async notification(): Promise<void> {
    for (const kind of ItemHelp.key()) {
      const managed = await SelectQuery.share.ownIds(kind, ...RoleHelp.allHigher(RoleEnum.READER));
      await DeleteQuery.byKey(NotificationRuleEntity, ['deviceId', managed]);
    }
    // Read only after the rules above are deleted, since an address stays just as long as a rule
    // names it. If the rules left name addresses 4 and 9, all other addresses go.
    const rules = await SelectQuery.lazyByKey(NotificationRuleEntity);
    await DeleteQuery.allButIds(
      NotificationAddressEntity,
      rules.map(({ addressId }) => addressId),
    );
  }

  static async deployment(waiting: Subject[]): Promise<void> {
    // The last argument turns the test round: it matches the deployments that are not waiting to
    // be made.
    const known = BuildQuery.keyInArray(DeploymentEntity, 'id', deploymentIds(waiting), true);
    for (const [column, kind] of [
      ['animalId', 'animal'],
      ['collarId', 'collar'],
    ] as const) {
      // Goes by animal first and by collar second, so one of the two being the user's is enough
      // for a deployment to go. The user's shares must still be there to answer this.
      const own = BuildQuery.keyInArray(DeploymentEntity, column, await SelectQuery.share.ownIds(kind));
      await DeleteQuery.wheres(DeploymentEntity, own, known);
    }
  }

  /** Of those who have never signed in here, the download brings only the shares of the user's own items back. */
  static async nullUser(): Promise<void> {
    // A user row without a password hash belongs to somebody who is known here only through
    // shares.
    const strangers = await SelectQuery.byNullKey(UserEntity, 'passwordHash');
    const own = await SelectQuery.lazyByKey(ShareEntity, ownPair());
    // Both conditions narrow the deletion. A stranger's share of an item that the user has no
    // share of stays, because the download would not bring it back.
    await DeleteQuery.byKey(
      ShareEntity,
      ['userEmail', strangers.map(({ userEmail }) => userEmail)],
      ['id', own.map(({ id }) => id)],
    );
  }

  /** What was made offline and is replaced by the cloud's goes for everybody. What is still to be made there stays. */
  static async share(waiting: Subject[], replaced: Subject[]): Promise<void> {
    const own = BuildQuery.keyValues(ShareEntity, [ownPair()]);
    // Spares the user's shares of waiting records. The deletion after it has no condition on the
    // user, so it reaches everybody's shares of the replaced numbers.
    await DeleteQuery.wheres(ShareEntity, own, BuildQuery.keyInArray(ShareEntity, 'id', waiting, true));
    await DeleteQuery.byId(ShareEntity, replaced);
  }

  static storedFilter(): Promise<void> {
    return DeleteQuery.own(StoredFilterEntity);
  }

  /**
   * A deployment stays while its animal or its collar still has a share, or while it waits to be
   * made. It goes only when none of these holds.
   */
  static async deploymentsWhereAnimalAndCollarWithoutShare(waiting: Subject[]): Promise<void> {
    await DeleteQuery.allButKey(
      DeploymentEntity,
      ['id', deploymentIds(waiting)],
      ['animalId', await SelectQuery.share.allIds('animal')],
      ['collarId', await SelectQuery.share.allIds('collar')],
    );
  }

  /**
   * Takes the members out of groups that nobody has a share of any more. It needs the group rows
   * to find them, so it has to run before those are deleted with the items.
   */
  static async groupRelation(): Promise<void> {
    for (const kind of ItemHelp.group()) {
      const groups = await SelectQuery.allButIds(kind, await SelectQuery.share.allIds(kind));
      for (const group of groups) await RelationQuery.removeGroup(group);
    }
  }

  static async item(): Promise<void> {
    const keptItemIds: string[][] = [];
    for (const kind of ItemHelp.all()) {
      const ids = await keptIds(kind);
      if (kind.target === 'collar') {
        // Rows that refer to a collar go before the collar rows themselves.
        await DeleteQuery.allButIds(MovebankDeviceEntity, ids);
        await UserDeleteSync.schedules(ids);
        await UserDeleteSync.fenceRules(ids);
      }
      await DeleteQuery.allButIds(kind, ids);
      if (ItemHelp.hasLastData(kind)) await DeleteQuery.allButIds(ItemHelp.toLastData(kind), ids);
      keptItemIds.push(ItemHelp.toItemIds(kind, ids));
    }
    // This table holds the items of all kinds together, so it waits until the loop has gathered
    // every kind's numbers. Inside the loop, one kind's list would delete the rows of the others.
    await DeleteQuery.allButIds(ItemEntity, keptItemIds.flat());
  }

  static async schedules(keptCollarIds: number[]): Promise<void> {
    const schedules = await SelectQuery.allButKey(ScheduleEntity, ['collarId', keptCollarIds]);
    await DeleteCustomQuery.schedule(schedules.map(({ id }) => id));
  }

  static async fenceRules(keptCollarIds: number[]): Promise<void> {
    const rules = await SelectQuery.allButKey(VirtualFenceRuleEntity, ['collarId', keptCollarIds]);
    // Goes by collar number, where schedules are deleted by their own ids.
    await DeleteCustomQuery.fenceRules(rules.map(({ collarId }) => collarId));
  }
}
