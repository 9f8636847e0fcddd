/*
 * Clears the rows that belong to collars and items. Schedules and fences spread over several
 * tables, so their ids are read first and the rows then go from the innermost table outwards,
 * within one transaction. The remaining methods delete from a single table, by an item id made of
 * kind and number or, for last data and deployments, by the bare number, where the kind decides
 * which table or column is meant.
 */
import { DeploymentEntity } from '../../entities/items/deployment.entity';
import { ItemEntity } from '../../entities/items/item.entity';
import { ShareEntity } from '../../entities/items/share.entity';
import { ParameterDataEntity } from '../../entities/parameters/parameter-data.entity';
import { CameraScheduleRuleEntity } from '../../entities/schedules/camera-schedule-rule.entity';
import { ScheduleRuleEntity } from '../../entities/schedules/schedule-rule.entity';
import { ScheduleSequenceEntity } from '../../entities/schedules/schedule-sequence.entity';
import { ScheduleEntity } from '../../entities/schedules/schedule.entity';
import { VirtualFenceCoordinateEntity } from '../../entities/schedules/virtual-fence-coordinate.entity';
import { VirtualFenceRuleEntity } from '../../entities/schedules/virtual-fence-rule.entity';
import { ItemHelp, type ItemKind } from '../../help/item.help';
import { type OneOrMany, toList } from '../../schema/row-class';
import { sourceOf } from '../../source/sources';
import { DeleteRowsQuery } from '../delete-rows.query';
import { SelectIdQuery } from '../select/select-id.query';
import { emailPair } from '../select/select-share.query';

/** Deletes what hangs on a collar or an item, the dependent rows first. */
export class DeleteCustomQuery {
  static scheduleCollarDtos(collars: readonly { id?: number }[]): Promise<void> {
    // Collars without an id are left out, as an empty list adds nothing to the flattened result.
    return DeleteCustomQuery.schedules(collars.flatMap(({ id }) => id ?? []));
  }

  static async schedules(collarIds: OneOrMany<number>): Promise<void> {
    const scheduleIds = await SelectIdQuery.byKey(ScheduleEntity, ['collarId', toList(collarIds)]);
    // Collars without schedules end here, without opening a transaction.
    if (scheduleIds.length > 0) {
      await DeleteCustomQuery.schedule(scheduleIds);
    }
  }

  static schedule(ids: OneOrMany<string>): Promise<void> {
    const ofSchedules = ['scheduleId', toList(ids)] as const;
    return sourceOf().transaction(async () => {
      // Sequences know only their rule, not the schedule, so the rule ids must be read while the
      // rules still exist. After that the order is sequences, rules, schedules. A schedule without
      // rules gives an empty list, which deletes no sequences.
      const ruleIds = await SelectIdQuery.byKey(ScheduleRuleEntity, ofSchedules);
      await DeleteRowsQuery.byKey(CameraScheduleRuleEntity, ofSchedules);
      await DeleteRowsQuery.byKey(ScheduleSequenceEntity, ['ruleId', ruleIds]);
      await DeleteRowsQuery.byKey(ScheduleRuleEntity, ofSchedules);
      await DeleteRowsQuery.byId(ScheduleEntity, ids);
    });
  }

  static fenceRules(collarIds: OneOrMany<number>): Promise<void> {
    return sourceOf().transaction(async () => {
      const ids = await SelectIdQuery.byKey(VirtualFenceRuleEntity, ['collarId', toList(collarIds)]);
      if (ids.length > 0) {
        // A coordinate refers to its rule by one of two columns, as a point of the fence or as the
        // point inside it, so a match in either is enough. A rule with three fence points thus
        // loses four coordinates. They go before the rules to which they refer.
        await DeleteRowsQuery.byAnyKey(VirtualFenceCoordinateEntity, ['fenceRuleId', ids], ['insideRuleId', ids]);
        await DeleteRowsQuery.byId(VirtualFenceRuleEntity, ids);
      }
    });
  }

  static userShare(kind: ItemKind, ids: OneOrMany<number>, email: string | undefined): Promise<void> {
    // `emailPair` makes an absent address match nothing. A plain pair with undefined would remove
    // the shares of all users.
    return DeleteRowsQuery.byKey(ShareEntity, ['id', ItemHelp.toItemIds(kind, toList(ids))], emailPair(email));
  }

  /** The shares of all users. */
  static shares(kind: ItemKind, id: number): Promise<void> {
    return DeleteRowsQuery.byId(ShareEntity, ItemHelp.toItemId(kind, id));
  }

  static item(kind: ItemKind, id: number): Promise<void> {
    return DeleteRowsQuery.byId(ItemEntity, ItemHelp.toItemId(kind, id));
  }

  static parameterDatas(kind: ItemKind, id: number): Promise<void> {
    return DeleteRowsQuery.byKey(ParameterDataEntity, ['deviceId', ItemHelp.toItemId(kind, id)]);
  }

  /** Does nothing for a kind without last data; its number may well be that of an animal. */
  static async lastData(kind: ItemKind, id: number): Promise<void> {
    if (ItemHelp.hasLastData(kind)) {
      await DeleteRowsQuery.byId(ItemHelp.toLastData(kind), id);
    }
  }

  /** The deployments of a collar or an animal; other kinds have none. */
  static async deployment(kind: ItemKind, id: number): Promise<void> {
    if (ItemHelp.isDeploy(kind)) {
      await DeleteRowsQuery.byKey(DeploymentEntity, [
        ItemHelp.toString(kind) === 'collar' ? 'collarId' : 'animalId',
        [id],
      ]);
    }
  }
}
