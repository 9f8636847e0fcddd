import { isUnchanged, sharedPart } from '#common/records/edits';
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import type { ItemQueueEntry, UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { ItemHelp } from '#desktop/database/help/item.help';
import { RelationQuery } from '#desktop/database/queries/relation.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { type Subject, subjectOf } from './entry-subjects';
import { LocalChange } from './local-change';
import { UploadHelp } from './upload.help';

/** Of what is still to be made, only the members of a group can have been replaced. Some may be gone since. */
async function restoreMembers({ target, id, dto }: ItemQueueEntry): Promise<void> {
  const kind = ItemHelpGeneric.toMember(target.target);
  if (!kind || !dto?.membersIds) return;
  await RelationQuery.add(target, id, await SelectQuery.id.byKey(ItemHelp.fromString(kind), ['id', dto.membersIds]));
}

/** The part of another user's edit that this one sees, too. What they have chosen for themselves alone was not replaced. */
async function redoForOther(entry: ItemQueueEntry): Promise<void> {
  const edit = sharedPart(entry.dto?.edit ?? {});
  if (!entry.dto || isUnchanged(edit)) return;
  const dto = { ...entry.dto, colorRgbCode: undefined, edit };
  // Whoever is to lose access with it has it for now. As this user, it would be taken from the wrong ones.
  await LocalChange.item({ ...entry, dto, queryFlag: false }, true);
}

async function redo(entry: UploadQueueEntry, isOwn: boolean): Promise<void> {
  const isNew = 'channel' in entry && entry.channel === 'add';
  // If it is gone, a later change has taken it away.
  if (isNew && (await SelectQuery.count.byId(entry.target, entry.id)) === 0) return;
  // Until the later changes are made again, too, a deployment can overlap with what was made after it.
  if (entry.class === 'DeploymentUpload') await LocalChange.deployment(entry, true);
  if (entry.class === 'ShareUpload' && isOwn) await LocalChange.share(entry);
  if (entry.class === 'ItemUpload' && isNew) await restoreMembers(entry);
  else if (entry.class === 'ItemUpload') await (isOwn ? LocalChange.item(entry, true) : redoForOther(entry));
}

/**
 * Makes everybody's waiting changes once more in the database, the oldest first, where a run has put the cloud's data in
 * their place, or the cloud's answer to a change has done so for one thing. Otherwise the next edit would start from the
 * old state, and undo them in the cloud.
 */
export async function redoWaitingChanges(changed?: Subject): Promise<void> {
  const own = (await UploadHelp.getList()).map(({ time }) => time);
  for (const entry of await UploadHelp.getAll()) {
    if (changed && subjectOf(entry) !== changed) continue;
    // What is no longer allowed fails here. The cloud will judge it.
    await redo(entry, own.includes(entry.time)).catch(CatchUtil.log(`redo ${entry.class}`));
  }
}

/** The login's share of it: the runs of other users replace what they have in common with this one. */
export async function redoAfterOtherUsers(): Promise<void> {
  const accounts = (await SelectQuery.lazyByKey(UserEntity)).filter(({ passwordHash }) => passwordHash);
  if (accounts.length > 1) await redoWaitingChanges();
}
