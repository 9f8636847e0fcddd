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
import { type Edit, isAlike, sharedPart } from '#common/records/edits';
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { UserSelectionDto } from '#common/records/account/user';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { capitalizeFirstLetter } from '#common/text';
import { WorkNoticeEntity } from '#desktop/database/entities/uploads/work-notice.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { cloudMessage } from '#desktop/support/failures/failure-text';
import { isFault, isMissing } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { CommandApi } from '../clients/command.api';
import { DeploymentApi } from '../clients/deployment.api';
import { ShareApi } from '../clients/share.api';
import { UserItemApi } from '../clients/user-item.api';
import { UserApi } from '../clients/user.api';
import { WebItemApi } from '../clients/web-item.api';
import { heldBy, isAbout, isDeletion, isEdit, madeBy } from './entry-subjects';
import { takeInNextChange } from './next-change';
import { sendEdit } from './send-edit';
import { UploadHelp } from './upload.help';
import { noteLeftOut } from './work-notices';

/** The tables with one row for each user, which only that user changes. */
export type OwnRowClass = typeof UserEntity | typeof UserPreferencesEntity | typeof UserSelectionEntity;

/** Whether the cloud has judged a change. Raises the failure when it is out of reach, which ends the replay. */
function isRefused(failure: unknown, label: string): boolean {
  if (!isFault(failure)) return CatchUtil.userUpload(label)(failure) === null;
  LogUtil.do(`${label} userUpload waits: ${CatchUtil.errorMessage(failure)}`);
  return false;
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

/** A group goes out without the new members that are gone from the cloud by now, unless no others are left. */
async function withoutLost(target: ItemTarget, group: AnyItemDto, added?: number[]): Promise<AnyItemDto> {
  const kind = ItemHelpGeneric.toMember(target);
  if (!kind || !added?.length) return group;
  const present = (await WebItemApi.getAll(kind)).map(({ id }) => id);
  const lost = added.filter((id) => !present.includes(id));
  const membersIds = group.membersIds?.filter((id) => !lost.includes(id));
  return membersIds?.length ? { ...group, membersIds } : group;
}

/**
 * Whether a colleague has entered the same deployment meanwhile, and no earlier run of one's own. Each user gives a new
 * animal a colour.
 */
async function isColleagues(sent: DeploymentDto, newAnimal?: AnyItemDto): Promise<boolean> {
  const found = await DeploymentApi.findOnDay(sent);
  if (!found) return false;
  const animal = newAnimal?.colorRgbCode && (await UserItemApi.get('animal', found.animalId));
  if (animal) return animal.colorRgbCode !== newAnimal.colorRgbCode;
  return !isAlike({ ...found, animalId: sent.animalId }, sent);
}

/** A colleague who has entered the same animal may know it by its first name. So an addition takes in a later one last. */
const withoutName = ({ name, ...edit }: Edit): Edit => sharedPart(edit);

/**
 * What a user has made offline and changed since is one piece of work, and nobody has meant to change anything of a
 * colleague's. So where a colleague has entered the same meanwhile, an addition takes in all later changes before it goes
 * out, or leaves the queue when it was taken back. Answers what `upload` does, unless the addition is ready.
 */
async function takeInChanges(entry: UploadQueueEntry): Promise<boolean | undefined> {
  const changes = await UploadHelp.getChanges(entry);
  if (!('channel' in entry) || changes.length === 0) return undefined;
  const newAnimal = entry.class === 'ItemUpload' ? entry.dto : undefined;
  const sent = entry.class === 'DeploymentUpload' ? entry.dto : newAnimal?.deployments?.at(0);
  if (!sent || !(await earlierResult(isColleagues(sent, newAnimal)))) return undefined;
  const isRevised = await takeInNextChange(entry, withoutName);
  if (isRevised !== undefined) return isRevised;
  // The animal goes on without the deployment that it was made with, of which nothing more is to be said.
  const { id, animalId, collarId, startDate } = sent;
  if (changes.some(isDeletion)) newAnimal?.deployments?.splice(0, 1, { id, animalId, collarId, startDate });
  await UploadHelp.store(entry);
  for (const change of changes) {
    if (isEdit(change)) await UploadHelp.takeOut(change, withoutName(change.dto.edit));
    else await UploadHelp.remove(change);
  }
  return undefined;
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

/**
 * Sends one entry. False when it waits for another run. A refusal does not count while an older change of another user
 * waits, which may make room for it, nor before an addition has gone out as it was left by the later changes to it.
 */
async function upload(entry: UploadQueueEntry): Promise<boolean> {
  try {
    const isGoingOn = await takeInChanges(entry);
    if (isGoingOn !== undefined) return isGoingOn;
    await UploadHelp.accept(entry, await send(entry));
  } catch (failure) {
    if (!isRefused(failure, labelOf(entry))) return false;
    if (isDeletion(entry) && isMissing(failure)) {
      // A colleague was faster, or an earlier run whose answer was lost.
      await UploadHelp.accept(entry, []);
      return true;
    }
    if (await UploadHelp.isBehindOthers(entry)) return false;
    const isRevised = (await takeInNextChange(entry, withoutName)) ?? (await takeInNextChange(entry));
    if (isRevised !== undefined) return isRevised;
    await UploadHelp.refuse(entry, cloudMessage(failure));
  }
  return true;
}

/** Sends a row of the user's own whole, if it was changed offline. Nobody else changes it. */
async function sendOwn(label: string, rowClass: OwnRowClass, send: () => Promise<void>): Promise<void> {
  if (!(await SelectQuery.doUpload(rowClass))) return;
  try {
    await send();
  } catch (failure) {
    if (!isRefused(failure, label)) return;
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

  /** An entry goes out when no older one waits that is about the same animal, collar or other thing. */
  static async uploadEntities(cancellation?: AbortSignal): Promise<void> {
    // What another user has made offline is unknown to the cloud until that user's own run.
    const unmade = (await UploadHelp.getOthers()).flatMap(madeBy);
    let queue = await UploadHelp.getList();
    // Those that wait stay at its head. What comes of an entry changes others, and more may join them.
    for (let waiting = 0; waiting < queue.length; queue = await UploadHelp.getList()) {
      cancellation?.throwIfAborted();
      const entry = queue[waiting];
      const held = [...unmade, ...queue.slice(0, waiting).flatMap(heldBy)];
      if (isAbout(entry, held) || !(await upload(entry))) waiting++;
    }
  }

  static async item(entry: ItemQueueEntry): Promise<IdMapping[]> {
    const {
      channel,
      target: { target },
      id,
      dto = { id },
      queryFlag,
    } = entry;
    if (channel === 'delete') {
      await UserItemApi.delete(target, id);
      return [];
    }
    if (channel === 'update') {
      await sendEdit(entry, dto, {
        get: () => UserItemApi.get(target, id),
        update: async (changed) =>
          UserItemApi.update(target, await withoutLost(target, changed, dto.edit?.addedMembers), queryFlag),
      });
      return [];
    }
    const [first, ...others] = target === 'animal' ? (dto.deployments ?? []) : [];
    const rest = await withoutLost(target, dto, dto.membersIds);
    const item = first ? { ...rest, deployments: [{ ...first, id: undefined }, ...others] } : rest;
    const made = await earlierResult(UserItemApi.findMade(target, item));
    const added = made ?? (await UserItemApi.add(target, item, queryFlag));
    if (rest !== dto) await noteLeftOut(entry, rest);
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

  static async deployment(entry: DeploymentQueueEntry): Promise<IdMapping[]> {
    const { channel, id, dto, confirmAnimalDeletion } = entry;
    if (channel === 'delete') await DeploymentApi.delete(id, confirmAnimalDeletion);
    else if (dto && channel === 'update') {
      await sendEdit(entry, dto, {
        get: DeploymentApi.get,
        update: (changed) => DeploymentApi.update(changed, confirmAnimalDeletion),
      });
    } else if (dto) {
      const added = (await earlierResult(DeploymentApi.findMade(dto))) ?? (await DeploymentApi.add(dto));
      return [{ kind: 'deployment', offlineId: id, onlineId: added.id }];
    }
    return [];
  }

  static async command(entry: CommandQueueEntry): Promise<void> {
    const { dto } = entry;
    if (!(await earlierResult(CommandApi.findMade(dto)))) await CommandApi.upload(dto);
    await UploadHelp.outdate(entry);
  }
}
