import { ErrorEnum } from '#common/error.enum';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { Check } from '#desktop/database/checks/check';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { LibService } from '#desktop/database/lib.service';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { type ActionRecord, UploadHelp } from '#desktop/sync/upload/upload.help';

/** One write that can wait for the cloud. `Value` is what gets stored: the cloud's answer, or else the page's argument. */
export interface UploadAction<Value, Result> {
  cloud(): Promise<Value>;
  offline(): Value | Promise<Value>;
  store(value: Value): Promise<Result>;
  queueRecord(value: Value): ActionRecord;
}

/** The offline-first road of a write: to the cloud and then to the database, or to the database and the upload queue. */
export class ActionHelp {
  /**
   * Yields nothing when the shell is offline or the cloud turns out to be unreachable, and raises a refusal. The outcome
   * decides the rest of a request, not the offline flag, which another request may change at any moment.
   */
  static async askCloud<Answer>(call: () => Promise<Answer>): Promise<{ answer: Answer } | undefined> {
    return Lib.offline ? undefined : call().then((answer) => ({ answer }), CatchUtil.offline());
  }

  static async upload<Value, Result>(action: UploadAction<Value, Result>): Promise<Result> {
    const accepted = await ActionHelp.askCloud(action.cloud);
    if (accepted) {
      return action.store(accepted.answer);
    }
    // A change without its queue record would be undone by the next synchronisation.
    return LibService.transaction(async () => {
      const value = await action.offline();
      const result = await action.store(value);
      await UploadHelp.add(action.queueRecord(value));
      return result;
    });
  }

  /** For a write whose local step does not depend on the cloud's answer. */
  static uploadAsSent<Result>(
    cloud: () => Promise<unknown>,
    store: () => Promise<Result>,
    queueRecord: () => ActionRecord,
  ): Promise<Result> {
    return ActionHelp.upload({ cloud, offline: () => undefined, store, queueRecord });
  }

  /** Numbers an item that is made offline. The queue's replay replaces these numbers by the cloud's. */
  static async offlineItem(target: ItemTarget, { deployments, ...item }: NewItemDto): Promise<AnyItemDto> {
    Check.do(!ItemHelp.isDevice(target), ErrorEnum.NEED_TO_BE_ONLINE);
    const id = await SelectQuery.freeId(ItemHelp.fromString(target));
    if (target !== 'animal') {
      return { ...item, id };
    }
    Check.do(deployments?.length === 1, ErrorEnum.NEED_ACTIVE_DEPLOYMENT);
    return { ...item, id, deployments: [await ActionHelp.offlineDeployment({ ...deployments[0], animalId: id })] };
  }

  static async offlineDeployment(deployment: NewDeploymentDto): Promise<DeploymentDto> {
    return {
      ...deployment,
      animalId: Check.found(deployment.animalId),
      id: await SelectQuery.freeId(DeploymentEntity),
    };
  }
}
