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
import { capitalizeFirstLetter } from '#common/text';
import { WorkNoticeEntity } from '#desktop/database/entities/uploads/work-notice.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { cloudMessage } from '#desktop/support/failures/failure-text';
import { isFault } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { CommandApi } from '../clients/command.api';
import { DeploymentApi } from '../clients/deployment.api';
import { ShareApi } from '../clients/share.api';
import { UserItemApi } from '../clients/user-item.api';
import { UserApi } from '../clients/user.api';
import { changedRecord } from './changed-record';
import { madeBy, namesOf, refersTo, type Subject, subjectOf } from './entry-subjects';
import { UploadHelp } from './upload.help';

/** The tables with one row for each user, which only that user changes. */
export type OwnRowClass = typeof UserEntity | typeof UserPreferencesEntity | typeof UserSelectionEntity;

/** How the cloud has taken a change. What it has not judged goes on waiting. */
type Verdict = 'accepted' | 'refused' | 'waits';

/** Raises the failure when the cloud is out of reach, which ends the replay. */
function verdictOn(failure: unknown, label: string): Verdict {
  if (isFault(failure)) {
    LogUtil.do(`${label} userUpload waits: ${CatchUtil.errorMessage(failure)}`);
    return 'waits';
  }
  CatchUtil.userUpload(label)(failure);
  return 'refused';
}

/** What there is in the cloud already: made by an earlier run, which broke off before the answer, or by a colleague. */
const earlierResult = <Made>(search: Promise<Made | undefined>) => search.catch(CatchUtil.userUpload('search before'));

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

/** Answers the ids that the cloud gave out. */
async function send(entry: UploadQueueEntry): Promise<IdMapping[]> {
  switch (entry.class) {
    case 'ItemUpload':
      return UserUploadSync.item(entry);
    case 'DeploymentUpload':
      return UserUploadSync.deployment(entry);
    default:
      await (entry.class === 'ShareUpload' ? UserUploadSync.share(entry) : UserUploadSync.command(entry));
      return [];
  }
}

/** Sends one entry, and takes it out of the queue as soon as the cloud has judged it. */
async function upload(entry: UploadQueueEntry): Promise<Verdict> {
  try {
    await UploadHelp.accept(entry, await send(entry));
    return 'accepted';
  } catch (failure) {
    const verdict = verdictOn(failure, labelOf(entry));
    if (verdict === 'refused') await UploadHelp.refuse(entry, cloudMessage(failure));
    return verdict;
  }
}

/** Sends a row of the user's own whole, if it was changed offline. Nobody else changes it. */
async function sendOwn(label: string, rowClass: OwnRowClass, send: () => Promise<void>): Promise<void> {
  if (!(await SelectQuery.doUpload(rowClass))) return;
  try {
    await send();
  } catch (failure) {
    if (verdictOn(failure, label) === 'waits') return;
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

  static async uploadEntities(cancellation?: AbortSignal): Promise<void> {
    // What another user has made offline is unknown to the cloud until that user's own run.
    const awaited = new Set((await UploadHelp.getOthers()).flatMap(madeBy));
    // What waits would miss these if they were deleted before it.
    const needed = new Set<Subject>();
    const dealtWith = new Set<string>();
    // What was written to a device can have the time of another change.
    const keyOf = (entry: UploadQueueEntry) => `${entry.class} ${entry.time}`;
    for (let waiting = await UploadHelp.getList(); waiting.length > 0;) {
      cancellation?.throwIfAborted();
      const [entry] = waiting.splice(0, 1);
      dealtWith.add(keyOf(entry));
      const isNeeded = 'channel' in entry && entry.channel === 'delete' && needed.has(subjectOf(entry));
      const verdict = isNeeded || refersTo(entry, awaited) ? 'waits' : await upload(entry);
      if (verdict === 'waits') {
        // Later changes to the same subject wait too, so that they keep their order.
        for (const kept of [subjectOf(entry), ...madeBy(entry)]) awaited.add(kept);
        for (const named of namesOf(entry)) needed.add(named);
      }
      // The others now name the cloud's number, or no longer what the cloud has refused.
      if (madeBy(entry).length > 0) {
        waiting = (await UploadHelp.getList()).filter((one) => !dealtWith.has(keyOf(one)));
      }
    }
  }

  static async item({
    channel,
    target: { target },
    id,
    dto = { id },
    queryFlag,
  }: ItemQueueEntry): Promise<IdMapping[]> {
    if (channel === 'delete') {
      await UserItemApi.delete(target, id);
      return [];
    }
    if (channel === 'update') {
      await UserItemApi.update(target, await changedRecord(dto, () => UserItemApi.get(target, id)), queryFlag);
      return [];
    }
    const [first, ...others] = target === 'animal' ? (dto.deployments ?? []) : [];
    const item = first ? { ...dto, deployments: [{ ...first, id: undefined }, ...others] } : dto;
    const made = await earlierResult(UserItemApi.findMade(target, item));
    const added = made ?? (await UserItemApi.add(target, item, queryFlag));
    if (ItemHelp.isDevice(target)) return [];

    const mappings: IdMapping[] = [{ kind: target, offlineId: id, onlineId: added.id }];
    const addedFirst = added.deployments?.at(0);
    if (first && addedFirst) mappings.push({ kind: 'deployment', offlineId: first.id, onlineId: addedFirst.id });
    return mappings;
  }

  static async share({ channel, target: { target }, id, shares = [], keepAccess }: ShareQueueEntry): Promise<void> {
    await (channel === 'delete'
      ? ShareApi.delete(target, id, shares, keepAccess)
      : ShareApi[channel](target, id, shares));
  }

  static async deployment({ channel, id, dto, confirmAnimalDeletion }: DeploymentQueueEntry): Promise<IdMapping[]> {
    if (channel === 'delete') await DeploymentApi.delete(id, confirmAnimalDeletion);
    else if (dto && channel === 'update') {
      await DeploymentApi.update(await changedRecord(dto, () => DeploymentApi.get(id)), confirmAnimalDeletion);
    } else if (dto) {
      const added = (await earlierResult(DeploymentApi.findMade(dto))) ?? (await DeploymentApi.add(dto));
      return [{ kind: 'deployment', offlineId: id, onlineId: added.id }];
    }
    return [];
  }

  static async command({ dto }: CommandQueueEntry): Promise<void> {
    if (!(await earlierResult(CommandApi.findMade(dto)))) await CommandApi.upload(dto);
  }
}
