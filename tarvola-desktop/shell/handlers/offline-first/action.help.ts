import { ErrorEnum } from '#common/error.enum';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { Check } from '#desktop/database/checks/check';
import { ItemHelp } from '#desktop/database/help/item.help';
import { LibService } from '#desktop/database/lib.service';
import { retryDeadlocks } from '#desktop/database/queries/write/retry-deadlocks';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { ChangeOrder } from '#desktop/sync/upload/change-order';
import {
  type ActionEntry,
  madeBy,
  membersOf,
  namesOf,
  type Subject,
  subjectOf,
} from '#desktop/sync/upload/entry-subjects';
import { redoChangesOfOthers } from '#desktop/sync/upload/redo-waiting-changes';
import { type ActionRecord, UploadHelp } from '#desktop/sync/upload/upload.help';
import { DatabaseSwitch } from '../../data/database-switch';

/** One write that can wait for the cloud. */
export interface UploadAction<Answer, Result> {
  /**
   * What the page has asked for. It gets the numbers that a run may have given meanwhile to what was made offline, so
   * the operations read them there.
   */
  change: ActionEntry;
  cloud(): Promise<Answer>;
  /** Stores what the cloud has made of the change. */
  accepted(answer: Answer): Promise<Result>;
  /** Makes the change without the cloud, and gives the record that waits for it. */
  offline(): Promise<[result: Result, waiting: ActionRecord]>;
}

interface Names {
  /** What is changed, if it is there already. */
  subject?: Subject;
  /** What the change names besides. A group cannot be changed while one of its members is being deleted. */
  uses?: Subject[];
}

function namesIn(change: ActionEntry): Names {
  UploadHelp.renumber(change);
  const subject = madeBy(change).length > 0 ? undefined : subjectOf(change);
  return { subject, uses: [...namesOf(change), ...membersOf(change)] };
}

/** The offline-first road of a write: to the cloud and then to the database, or to the database and the upload queue. */
export class ActionHelp {
  /** Asks the cloud for a change, unless an older one of its subject waits, and finishes it with the answer or without. */
  static inOrder<Answer, Result>(
    readNames: () => Names,
    cloud: () => Promise<Answer>,
    finish: (accepted?: { answer: Answer }) => Promise<Result>,
  ): Promise<Result> {
    DatabaseSwitch.checkChange();
    const { subject, uses = [] } = readNames();
    return ChangeOrder.make(subject ? [subject, ...uses] : uses, async (allEarlier) => {
      // The outcome decides the rest of a request, not the offline flag, which another request may change at any moment.
      const accepted =
        Lib.offline || (await UploadHelp.isWaiting(readNames()))
          ? undefined
          : await cloud().then((answer) => ({ answer }), CatchUtil.offline());
      // What the cloud has not got is sent later in the order in which it is stored.
      if (!accepted) await allEarlier;
      return finish(accepted);
    });
  }

  static upload<Answer, Result>({
    change,
    cloud,
    accepted: store,
    offline,
  }: UploadAction<Answer, Result>): Promise<Result> {
    const finish = async (accepted?: { answer: Answer }) => {
      if (accepted) return store(accepted.answer);
      // A change without its queue record would be undone by the next synchronisation.
      const [result, waiting] = await offline();
      await UploadHelp.add(waiting);
      return result;
    };
    return ActionHelp.inOrder(
      () => namesIn(change),
      cloud,
      async (accepted) => {
        const store = () =>
          LibService.getSource().beside([UploadHelp.lockName(), UploadHelp.dataLock], () => finish(accepted));
        const result = await retryDeadlocks(store);
        if (accepted) await redoChangesOfOthers(subjectOf(change));
        return result;
      },
    );
  }

  /** For a write whose local step does not depend on the cloud's answer. */
  static uploadAsSent<Result>(
    change: ActionEntry,
    cloud: () => Promise<unknown>,
    store: () => Promise<Result>,
    queueRecord: () => ActionRecord,
  ): Promise<Result> {
    return ActionHelp.upload({
      change,
      cloud,
      accepted: store,
      offline: async () => [await store(), queueRecord()],
    });
  }

  /** Numbers an item that is made offline. The queue's replay replaces these numbers by the cloud's. */
  static async offlineItem(target: ItemTarget, { deployments, ...item }: NewItemDto): Promise<AnyItemDto> {
    Check.do(!ItemHelp.isDevice(target), ErrorEnum.NEED_TO_BE_ONLINE);
    const id = await UploadHelp.freeId(target);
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
      id: await UploadHelp.freeId('deployment'),
    };
  }
}
