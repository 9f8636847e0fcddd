import { ErrorEnum } from '#common/error.enum';
import { withEdit } from '#common/records/edits';
import type { AnyItemDto } from '#common/records/items/any-item';
import { Check } from '#desktop/database/checks/check';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { LibService } from '#desktop/database/lib.service';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { retryDeadlocks } from '#desktop/database/queries/write/retry-deadlocks';
import { continueUploadTimes } from '#desktop/database/source/upload-times';
import { askCloud, ChangeOrder } from '#desktop/sync/upload/change-order';
import { onlineId } from '#desktop/sync/upload/entry-numbers';
import {
  type ActionEntry,
  isAddition,
  isEdit,
  kindOf,
  allMembers,
  subjectOf,
  subjectsOf,
} from '#desktop/sync/upload/entry-subjects';
import { queueChange } from '#desktop/sync/upload/queue-change';
import { redoWaitingChanges } from '#desktop/sync/upload/redo-waiting-changes';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import { DatabaseSwitch } from '../../data/database-switch';

/**
 * A deletion with what goes, and an edit of a group with the members that it leaves here. Without the rows, nobody could tell
 * later which collars the one frees, and whether the other was to end the group.
 */
async function withRecord<Change extends ActionEntry>(change: Change): Promise<Change> {
  if (isEdit(change) && change.class === 'ItemUpload' && ItemHelp.isGroup(change.target.target)) {
    const group: AnyItemDto | undefined = await SelectQuery.dto.oneById(change.target, change.id);
    const { membersIds } = withEdit(group ?? change.dto, change.dto.edit);
    return { ...change, dto: { ...change.dto, membersIds } };
  }
  if (change.channel !== 'delete' || change.class === 'ShareUpload') return change;
  const { id } = change;
  if (change.class === 'DeploymentUpload') {
    return { ...change, dto: await SelectQuery.dto.oneById(DeploymentEntity, id) };
  }
  const { name, deployments, membersIds }: Partial<AnyItemDto> =
    (await SelectQuery.dto.oneById(change.target, id)) ?? {};
  return { ...change, dto: { id, name, deployments, membersIds } };
}

/** Numbers what is made offline. The queue's replay replaces these numbers by the cloud's. */
async function numbered<Change extends ActionEntry>(change: Change): Promise<Change> {
  if (!isAddition(change) || !change.dto) return change;
  const id = await UploadHelp.freeId(kindOf(change));
  if (change.class === 'DeploymentUpload') return { ...change, id, dto: { ...change.dto, id } };
  const { target } = change.target;
  Check.do(!ItemHelp.isDevice(target), ErrorEnum.NEED_TO_BE_ONLINE);
  const { deployments } = change.dto;
  Check.do(target !== 'animal' || deployments?.length === 1, ErrorEnum.NEED_ACTIVE_DEPLOYMENT);
  const first = deployments?.[0] && { ...deployments[0], id: await UploadHelp.freeId('deployment'), animalId: id };
  return { ...change, id, dto: { ...change.dto, id, deployments: first && [first] } };
}

/** The offline-first road of a write: to the cloud and then to the database, or to the database and the upload queue. */
export class ActionHelp {
  /** Makes a change when the earlier ones of its subjects are done. */
  static inOrder<Result>(subjects: readonly string[], make: () => Promise<Result>): Promise<Result> {
    DatabaseSwitch.checkChange();
    return ChangeOrder.make(subjects, make);
  }

  /**
   * The handler of a change to the cloud and then to its local copy. A run that replaces the local data comes before or after
   * both: what it has downloaded in between would undo the change.
   */
  static outsideRuns<Args extends unknown[], Result>(change: (...args: Args) => Promise<Result>) {
    return (...args: Args): Promise<Result> => ActionHelp.inOrder([], () => change(...args));
  }

  /**
   * Makes a change that can wait for the cloud, described as its entry in the upload queue. `send` has the cloud make it, and
   * `store` the database, with the cloud's answer in the place of what was asked for. Both get it as it is by then: a run may
   * have given numbers meanwhile to what was made offline.
   */
  static upload<Change extends ActionEntry, Result>(
    asked: Change,
    send: (change: Change) => Promise<unknown>,
    store: (change: Change, isJudged: boolean) => Promise<Result>,
  ): Promise<Result> {
    // Its numbers can change once more while it waits for its turn.
    const known = onlineId(asked, UploadHelp.earlierNumbers());
    return ActionHelp.inOrder([...subjectsOf(known), ...allMembers(known)], async () => {
      // All that waits is older, whatever the clock of another computer says.
      const change = { ...(await withRecord(onlineId(asked, UploadHelp.earlierNumbers()))), time: Infinity };
      const reply = await askCloud(
        () => send(change),
        () => UploadHelp.isWaiting(change),
      ).catch(async (refusal: unknown) => {
        if (!(await UploadHelp.isBehindOthers(change))) throw refusal;
        return { outcome: 'held' } as const;
      });
      const finish = async () => {
        if (reply.outcome === 'accepted') return store({ ...change, dto: reply.answer }, true);
        // The clock of another computer that works with the database may be ahead.
        await continueUploadTimes(LibService.getSource());
        // A change without its queue record would be undone by the next synchronisation.
        const waiting = await numbered(change);
        const result = await store(waiting, false);
        await queueChange(waiting, reply.outcome === 'unanswered');
        return result;
      };
      const result = await retryDeadlocks(() =>
        LibService.getSource().beside([UploadHelp.lockName(), UploadHelp.dataLock], finish),
      );
      if (reply.outcome === 'accepted') await redoWaitingChanges(subjectOf(change));
      return result;
    });
  }
}
