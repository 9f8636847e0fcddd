import { OwnEdits, type OwnRowClass } from '#desktop/database/dao/own-edits';
import { UserPreferencesEntity } from '#desktop/database/entities/account/user-preferences.entity';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { applyEdits, type EditedRecord } from '#desktop/database/entities/uploads/edited-record';
import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import type {
  CommandQueueEntry,
  DeploymentQueueEntry,
  ItemQueueEntry,
  ShareQueueEntry,
  UploadQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import type { UserSelectionDto } from '#common/records/account/user';
import { ItemHelp } from '#desktop/database/help/item.help';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { CommandApi } from '../clients/command.api';
import { DeploymentApi } from '../clients/deployment.api';
import { ShareApi } from '../clients/share.api';
import { UserItemApi } from '../clients/user-item.api';
import { UserApi } from '../clients/user.api';
import { leaveOut, madeBy, refersTo, type Subject, subject, subjectOf } from './entry-subjects';
import { onlineId } from './online-ids';
import { UploadHelp } from './upload.help';

/** Answers the ids that the cloud gave out, or null when it refused the entry. */
function send(entry: UploadQueueEntry): Promise<IdMapping[] | null> {
  switch (entry.class) {
    case 'ItemUpload':
      return UserUploadSync.item(entry).catch(CatchUtil.userUpload(`item ${entry.channel} ${entry.target.name}`));
    case 'ShareUpload':
      return UserUploadSync.share(entry).then(
        () => [],
        CatchUtil.userUpload(`share ${entry.channel} ${entry.target.name}`),
      );
    case 'DeploymentUpload':
      return UserUploadSync.deployment(entry).catch(CatchUtil.userUpload(`${entry.channel} deployment`));
    default:
      return UserUploadSync.command(entry).then(() => [], CatchUtil.userUpload('command'));
  }
}

/**
 * What the cloud has made of an entry in an earlier run, which broke off before the answer. A search that the cloud
 * refuses keeps nothing from being sent.
 */
const earlierResult = <Made>(search: Promise<Made | undefined>) => search.catch(CatchUtil.userUpload('search before'));

/** Sends what was changed offline in one of the user's own rows. */
async function sendOwn<Dto extends object>(
  label: string,
  rowClass: OwnRowClass<Dto>,
  write: (edited: EditedRecord<Dto>) => Promise<unknown>,
): Promise<void> {
  const edited = await OwnEdits.get(rowClass);
  if (!edited) return;
  await write(edited).catch(CatchUtil.userUpload(label));
  await OwnEdits.settle(rowClass, edited);
}

function skip(entry: UploadQueueEntry): null {
  LogUtil.do(`${entry.class} ${subjectOf(entry)} skipped: the cloud has refused to create what it is about`);
  return null;
}

/** Sends what was changed offline. What the cloud refuses is skipped; when it is out of reach, the rest stays queued. */
@LogUtil.onMethods
export class UserUploadSync {
  /** Answers the entries that the cloud has refused. They stay stored until the cloud's data replace the local ones. */
  static async do(cancellation?: AbortSignal): Promise<UploadQueueEntry[]> {
    const replay = UserUploadSync.uploadEntities(cancellation);
    const uploads = [
      sendOwn('user', UserEntity, async (user) => UserApi.update(await applyEdits(user, UserApi.get))),
      sendOwn('preferences', UserPreferencesEntity, async (preferences) =>
        UserApi.setPreferences(await applyEdits(preferences, UserApi.getPreferences)),
      ),
      sendOwn('selection', UserSelectionEntity, UserUploadSync.selection),
      replay,
    ];
    // A failure waits for the others: a replay left running could send its entry beside that of the next run.
    await Promise.all(uploads).finally(() => Promise.allSettled(uploads));
    return replay;
  }

  static async selection({ formerly, ...selection }: EditedRecord<UserSelectionDto>): Promise<void> {
    const isEdited = (field: keyof UserSelectionDto) => !formerly || field in formerly;
    const { selectedAnimalGroupId, selectedCollarGroupId, selectedTreeviewNodes, selectedTreeviewTab } = selection;
    if (isEdited('selectedAnimalGroupId') && selectedAnimalGroupId != null) {
      await UserApi.updateSelectedGroup('animalGroup', selectedAnimalGroupId);
    }
    if (isEdited('selectedCollarGroupId') && selectedCollarGroupId != null) {
      await UserApi.updateSelectedGroup('collarGroup', selectedCollarGroupId);
    }
    if (isEdited('selectedTreeviewNodes') && selectedTreeviewNodes) {
      await UserApi.updateSelectedIds(selectedTreeviewNodes);
    }
    if (isEdited('selectedTreeviewTab') && selectedTreeviewTab) await UserApi.updateSelectedTab(selectedTreeviewTab);
  }

  static async uploadEntities(cancellation?: AbortSignal): Promise<UploadQueueEntry[]> {
    const refused: UploadQueueEntry[] = [];
    const unmade = new Set<Subject>();
    // What another user has made offline is unknown to the cloud until that user's own run.
    const awaited = new Set((await UploadHelp.getOthers()).flatMap(madeBy));
    const waiting = await UploadHelp.getList();
    while (waiting.length > 0) {
      cancellation?.throwIfAborted();
      const [entry] = waiting.splice(0, 1);
      if (refersTo(entry, awaited)) {
        LogUtil.do(`${entry.class} ${subjectOf(entry)} waits until another user has synchronised`);
        // Later changes to the same subject wait too, so that they keep their order.
        for (const kept of [subjectOf(entry), ...madeBy(entry)]) awaited.add(kept);
        continue;
      }
      const mappings = leaveOut(entry, unmade) ? await send(entry) : skip(entry);
      if (!mappings) {
        refused.push(entry);
        await UploadHelp.carryOver(entry, waiting);
        for (const missing of madeBy(entry)) unmade.add(missing);
        continue;
      }
      // Sent again after a broken run, an earlier change would undo this one.
      const superseded = refused.filter((earlier) => subjectOf(earlier) === subjectOf(entry));
      for (const mapping of await UploadHelp.accept(entry, mappings, superseded)) {
        onlineId(waiting, mapping);
        const [offline, online] = [mapping.offlineId, mapping.onlineId].map((id) => subject(mapping.kind, id));
        unmade.delete(offline);
        if (unmade.delete(online)) unmade.add(offline);
      }
    }
    return refused;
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
      // Meanwhile others may have changed the rest of the record.
      const current = await applyEdits(dto, () => UserItemApi.get(target, id));
      await UserItemApi.update(target, current, queryFlag);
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
      await DeploymentApi.update(await applyEdits(dto, () => DeploymentApi.get(id)), confirmAnimalDeletion);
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
