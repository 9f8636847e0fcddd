import { UserPreferencesEntity } from '#desktop/database/entities/account/user-preferences.entity';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import type {
  CommandQueueEntry,
  DeploymentQueueEntry,
  ItemQueueEntry,
  ShareQueueEntry,
  UploadQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import type { UserSelectionDto } from '#common/records/account/user';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { capitalizeFirstLetter } from '#common/text';
import { WorkNoticeEntity } from '#desktop/database/entities/uploads/work-notice.entity';
import { itemIdOf } from '#desktop/database/help/item-id';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { cloudMessage } from '#desktop/support/failures/failure-text';
import { isFault, isMissing, isRefusal } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { CommandApi } from '../clients/command.api';
import { DeploymentApi } from '../clients/deployment.api';
import { ShareApi } from '../clients/share.api';
import { UserItemApi } from '../clients/user-item.api';
import { UserApi } from '../clients/user.api';
import { WebItemApi } from '../clients/web-item.api';
import { orNothing } from '../rest/send';
import { findDeployment, findItem, findMade, mergeWithTheirs } from './cloud-lookup';
import { leaveOut, type Made } from './entry-numbers';
import {
  type ActionEntry,
  isAbout,
  isAddition,
  isDeletion,
  isEdit,
  kindOf,
  madeBy,
  memberKindOf,
  subjectsOf,
} from './entry-subjects';
import { takeAsUnsent } from './queue-change';
import { editDeployment, editItem } from './send-edit';
import { UploadHelp } from './upload.help';

/** The tables with one row for each user, which only that user changes. */
export type OwnRowClass = typeof UserEntity | typeof UserPreferencesEntity | typeof UserSelectionEntity;

/** What a run makes of an entry: it has left the queue or says something else, or waits there for another run. */
type Outcome = 'done' | 'waiting';

function labelOf(entry: UploadQueueEntry): string {
  switch (entry.class) {
    case 'ItemUpload':
      return `item ${entry.channel} ${entry.target.name}`;
    case 'ShareUpload':
      return `share ${entry.channel} ${entry.target.name}`;
    case 'DeploymentUpload':
      return `${entry.channel} deployment`;
    default:
      return 'command';
  }
}

/**
 * A group goes out again without the new members that a colleague has deleted meanwhile, as all groups lose them, unless it
 * would have no others.
 */
async function withoutLost(entry: UploadQueueEntry): Promise<ActionEntry | undefined> {
  const kind = 'channel' in entry && memberKindOf(entry);
  if (!kind || entry.class !== 'ItemUpload' || isDeletion(entry)) return undefined;
  const added = (isEdit(entry) ? entry.dto.edit.addedMembers : entry.dto?.membersIds) ?? [];
  const present = added.length > 0 ? await WebItemApi.getAll(kind) : [];
  const lost = added.filter((id) => !present.some((one) => one.id === id)).map((id) => itemIdOf(kind, id));
  const isEmptied = lost.length === added.length && !isEdit(entry);
  return lost.length > 0 && !isEmptied ? leaveOut(entry, lost) : undefined;
}

/** Answers what the cloud has made of an addition. */
async function send(entry: UploadQueueEntry): Promise<Made | undefined> {
  switch (entry.class) {
    case 'ItemUpload':
      return UserUploadSync.item(entry);
    case 'DeploymentUpload':
      return UserUploadSync.deployment(entry);
    default:
      await (entry.class === 'ShareUpload' ? UserUploadSync.share(entry) : UserUploadSync.command(entry));
      return undefined;
  }
}

/**
 * Settles an entry that the cloud has refused. That is no failure when a colleague has done the same, and not the last word
 * while an older change of another user waits, which may make room for it.
 */
async function settleRefused(entry: UploadQueueEntry, refusal: unknown): Promise<Outcome> {
  if (isDeletion(entry) && isMissing(refusal)) {
    await UploadHelp.accept(entry);
    return 'done';
  }
  if (await UploadHelp.isBehindOthers(entry)) {
    await UploadHelp.store({ ...entry, isSent: false });
    return 'waiting';
  }
  const rest = await withoutLost(entry);
  if (rest) {
    await UploadHelp.store(rest);
    return 'done';
  }
  const theirs = isAddition(entry) && (await mergeWithTheirs(entry));
  await (theirs ? UploadHelp.accept(entry, theirs, true) : UploadHelp.drop(entry, cloudMessage(refusal)));
  return 'done';
}

async function settle(entry: UploadQueueEntry): Promise<Outcome> {
  if (isAddition(entry) && entry.isSent) {
    const earlier = await findMade(entry);
    await (earlier ? UploadHelp.accept(entry, earlier) : takeAsUnsent(entry));
    return 'done';
  }
  await UploadHelp.store({ ...entry, isSent: true });
  try {
    await UploadHelp.accept(entry, await send(entry));
    return 'done';
  } catch (failure) {
    // Anything but a refusal goes on to the run.
    CatchUtil.userUpload(labelOf(entry))(failure);
    return settleRefused(entry, failure);
  }
}

/** Keeps for another run what the cloud has turned away without judging it. Any other failure ends this one. */
function keepWaiting(label: string, failure: unknown): Outcome {
  if (!isFault(failure)) throw failure;
  LogUtil.do(`${label} userUpload waits: ${CatchUtil.errorMessage(failure)}`);
  return 'waiting';
}

/** Sends a row of the user's own whole, if it was changed offline. Nobody else changes it. */
async function sendOwn(label: string, rowClass: OwnRowClass, send: () => Promise<void>): Promise<void> {
  if (!(await SelectQuery.doUpload(rowClass))) return;
  try {
    await send();
  } catch (failure) {
    if (!isRefusal(failure)) return void keepWaiting(label, failure);
    CatchUtil.userUpload(label)(failure);
    await InsertQuery.do(new WorkNoticeEntity(Lib.userEmail, capitalizeFirstLetter(label), cloudMessage(failure)));
  }
  await UpdateQuery.own(rowClass, { doUpload: false });
}

/** Sends what was changed offline. When the cloud is out of reach, the rest stays queued. */
@LogUtil.onMethods
export class UserUploadSync {
  static async do(cancellation?: AbortSignal): Promise<void> {
    const uploads = [
      sendOwn('user', UserEntity, async () => {
        const user = await SelectQuery.dto.own(UserEntity);
        if (user) await UserApi.update(user);
      }),
      sendOwn('preferences', UserPreferencesEntity, async () => {
        const preferences = await SelectQuery.dto.own(UserPreferencesEntity);
        if (preferences) await UserApi.setPreferences(preferences);
      }),
      sendOwn('selection', UserSelectionEntity, UserUploadSync.selection),
      UserUploadSync.uploadEntities(cancellation),
    ];
    // A failure waits for the others: a replay left running could send its entry beside that of the next run.
    await Promise.all(uploads).finally(() => Promise.allSettled(uploads));
  }

  static async selection(): Promise<void> {
    const selection: UserSelectionDto = (await SelectQuery.dto.own(UserSelectionEntity)) ?? {};
    const { selectedAnimalGroupId, selectedCollarGroupId, selectedTreeviewNodes, selectedTreeviewTab } = selection;
    if (selectedAnimalGroupId != null) await UserApi.updateSelectedGroup('animalGroup', selectedAnimalGroupId);
    if (selectedCollarGroupId != null) await UserApi.updateSelectedGroup('collarGroup', selectedCollarGroupId);
    if (selectedTreeviewNodes) await UserApi.updateSelectedIds(selectedTreeviewNodes);
    if (selectedTreeviewTab) await UserApi.updateSelectedTab(selectedTreeviewTab);
  }

  /** Sends the queue. An entry goes out when no older one waits that is about the same animal, collar or other thing. */
  static async uploadEntities(cancellation?: AbortSignal): Promise<void> {
    // What another user has made offline is unknown to the cloud until that user's own run.
    const unmade = (await UploadHelp.getOthers()).flatMap(madeBy);
    const waiting = new Set<number>();
    // What comes of an entry changes others, and more may join them.
    for (;;) {
      cancellation?.throwIfAborted();
      const held = [...unmade];
      const next = (await UploadHelp.getList()).find((entry) => {
        if (!waiting.has(entry.time) && !isAbout(entry, held)) return true;
        held.push(...subjectsOf(entry));
        return false;
      });
      if (!next) return;
      const outcome = await settle(next).catch((failure: unknown) => keepWaiting(labelOf(next), failure));
      if (outcome === 'waiting') waiting.add(next.time);
    }
  }

  /** What the cloud has finished after it left a request without an answer would else be there twice after its download. */
  static async findAnswers(isDownloaded: (kind: IdMapping['kind'], id: number) => boolean): Promise<void> {
    for (const entry of (await UploadHelp.getList()).filter(isAddition)) {
      const made = entry.isSent ? await findMade(entry) : undefined;
      if (made && isDownloaded(kindOf(entry), made.id)) await UploadHelp.accept(entry, made);
    }
  }

  static async item(
    entry: ItemQueueEntry,
    client: Pick<typeof UserItemApi, 'get' | 'add' | 'update'> = UserItemApi,
  ): Promise<AnyItemDto | undefined> {
    const { channel, id, dto = { id }, queryFlag } = entry;
    const { target } = entry.target;
    if (channel === 'update') return editItem({ ...entry, dto }, client);
    if (channel === 'delete') {
      await UserItemApi.delete(target, id);
      return undefined;
    }
    const deployments = dto.deployments?.map((first) => ({ ...first, id: undefined, animalId: undefined }));
    const sent = { ...dto, id: id || undefined, deployments };
    return client.add(target, sent, queryFlag, () => findItem(target, sent));
  }

  /** Answers the shares that the item has by then, if the cloud tells. */
  static share({ channel, target: { target }, id, shares = [], keepAccess }: ShareQueueEntry): Promise<unknown> {
    return channel === 'delete'
      ? ShareApi.delete(target, id, shares, keepAccess)
      : ShareApi[channel](target, id, shares);
  }

  static async deployment(entry: DeploymentQueueEntry): Promise<DeploymentDto | undefined> {
    const { channel, id, dto, confirmAnimalDeletion } = entry;
    if (channel === 'delete') await DeploymentApi.delete(id, confirmAnimalDeletion);
    if (channel === 'delete' || !dto) return undefined;
    if (channel === 'update') return editDeployment({ ...entry, dto });
    const sent = { ...dto, id: id || undefined };
    return DeploymentApi.add(sent, () => findDeployment(sent));
  }

  static async command(entry: CommandQueueEntry): Promise<void> {
    const { dto, isSent } = entry;
    const isKnown = isSent && (await orNothing(CommandApi.findMade(dto)));
    if (!isKnown) await CommandApi.upload(dto);
    await UploadHelp.outdate(entry);
  }
}
