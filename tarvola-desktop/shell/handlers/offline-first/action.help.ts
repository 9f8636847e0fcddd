import { ErrorEnum } from '#common/error.enum';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { Check } from '#desktop/database/checks/check';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { applyEdits, type EditedRecord } from '#desktop/database/entities/uploads/edited-record';
import { ItemHelp } from '#desktop/database/help/item.help';
import { LibService } from '#desktop/database/lib.service';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { type ActionRecord, UploadHelp } from '#desktop/sync/upload/upload.help';
import { DatabaseSwitch } from '../../data/database-switch';
import { ChangeOrder } from './change-order';

/** One write that can wait for the cloud. `Value` is what gets stored: the cloud's answer, or else the page's argument. */
export interface UploadAction<Value, Result> {
  /** What is changed, if it is there already. Its changes reach the cloud in the order in which they were made. */
  subject?: string;
  cloud(): Promise<Value>;
  offline(): Value | Promise<Value>;
  store(value: Value): Promise<Result>;
  queueRecord(value: Value): ActionRecord;
}

/** The offline-first road of a write: to the cloud and then to the database, or to the database and the upload queue. */
export class ActionHelp {
  private static readonly order = new ChangeOrder();

  /** Completes when each change made so far is stored, or has failed. */
  static settled(): Promise<void> {
    return ActionHelp.order.settled();
  }

  /**
   * Asks the cloud for a change when the earlier ones of its subject are done, and finishes it with the answer or
   * without. What the cloud has not got is stored after all earlier changes, since it is sent later in that order.
   */
  static async inOrder<Answer, Result>(
    subject: string | undefined,
    cloud: () => Promise<Answer>,
    finish: (accepted?: { answer: Answer }) => Promise<Result>,
  ): Promise<Result> {
    DatabaseSwitch.checkChange();
    const turn = ActionHelp.order.enter(subject);
    try {
      await turn.ofSubject;
      const accepted = await ActionHelp.askCloud(cloud);
      if (!accepted) await turn.ofAll;
      return await finish(accepted);
    } finally {
      turn.done();
    }
  }

  /**
   * Yields nothing when the shell is offline or the cloud turns out to be unreachable, and raises a refusal. The outcome
   * decides the rest of a request, not the offline flag, which another request may change at any moment.
   */
  private static async askCloud<Answer>(call: () => Promise<Answer>): Promise<{ answer: Answer } | undefined> {
    return Lib.offline ? undefined : call().then((answer) => ({ answer }), CatchUtil.offline());
  }

  /** What the cloud gets of a changed record: its own, which others may have changed since the last run, with the edits. */
  static async merge<Dto extends object>(
    record: Dto,
    edits: Promise<EditedRecord<Dto>>,
    readCurrent: () => Promise<Dto>,
  ): Promise<Dto> {
    // A record that is unknown here goes out as it is. The failure would count as a cloud that is out of reach.
    return applyEdits(await edits.catch(() => record), readCurrent);
  }

  static upload<Value, Result>({ subject, cloud, ...local }: UploadAction<Value, Result>): Promise<Result> {
    return ActionHelp.inOrder(subject, cloud, (accepted) => {
      if (accepted) return local.store(accepted.answer);
      // A change without its queue record would be undone by the next synchronisation.
      return LibService.transaction(async () => {
        const value = await local.offline();
        const result = await local.store(value);
        await UploadHelp.add(local.queueRecord(value));
        return result;
      });
    });
  }

  /** For a write whose local step does not depend on the cloud's answer. */
  static uploadAsSent<Result>(
    subject: string,
    cloud: () => Promise<unknown>,
    store: () => Promise<Result>,
    queueRecord: () => ActionRecord,
  ): Promise<Result> {
    return ActionHelp.upload({ subject, cloud, offline: () => undefined, store, queueRecord });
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
