import { isDeepStrictEqual } from 'node:util';
import { isUnchanged, remainderOf } from '#common/records/edits';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { ShareEntity } from '#desktop/database/entities/items/share.entity';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { type IdMapping, IdMappingEntity } from '#desktop/database/entities/uploads/id-mapping.entity';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ReadCommandUploadEntity } from '#desktop/database/entities/uploads/read-command-upload.entity';
import { ShareUploadEntity } from '#desktop/database/entities/uploads/share-upload.entity';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { toJson } from '#desktop/database/entities/json-column';
import { ItemHelp } from '#desktop/database/help/item.help';
import { LibService } from '#desktop/database/lib.service';
import { BuildQuery } from '#desktop/database/queries/build.query';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { Lib } from '#desktop/support/lib';
import { SortUtil } from '#desktop/support/sort.util';
import { leaveOut, type Made, mappingsOf, onlineId } from './entry-numbers';
import { allOf, isAbout, isAddition, isDeletion, isEdit, madeBy, subjectOf, subjectsOf } from './entry-subjects';
import { noteRefusal } from './work-notices';

export type ActionRecord = ItemUploadEntity | ShareUploadEntity | DeploymentUploadEntity;
type QueueClass = ReturnType<typeof UploadHelp.all>[number];
type QueueRow = InstanceType<QueueClass>;

/** Entries of equal time are replayed in this order. */
const queues = () => ({
  ItemUpload: ItemUploadEntity,
  ShareUpload: ShareUploadEntity,
  DeploymentUpload: DeploymentUploadEntity,
  ReadCommandUpload: ReadCommandUploadEntity,
  WriteCommandUpload: WriteCommandUploadEntity,
});

/** The table of the items also holds the mappings, which are never sent. */
const isEntry = (row: object) => !('action' in row && row.action === IdMappingEntity.action);

async function readQueues(read: (queue: QueueClass) => Promise<QueueRow[]>): Promise<UploadQueueEntry[]> {
  const rows = (await Promise.all(UploadHelp.all().map(read))).flat();
  const entries = rows.filter(isEntry).map((row) => ({ ...row.toDto(), isSent: row.isSent ?? true }));
  return SortUtil.asc(entries, 'time');
}

/** The cloud counts from 1. A number that it can reach would name two things in the queue. */
const BEYOND_CLOUD = 1_000_000_000;

const rowClassOf = (kind: IdMapping['kind']) => (kind === 'deployment' ? DeploymentEntity : ItemHelp.fromString(kind));

/** What was made offline, as the database and the pages call it until the end of the run. */
export const offlineNames = (mappings: IdMapping[]) =>
  mappings.flatMap(({ kind, offlineId }) => allOf(kind, offlineId));

/**
 * The five tables of the upload queue as one list. Its entries always hold the cloud's ids as far as they are known,
 * while the local rows and the pages keep the offline ids until a run has got as far as replacing them.
 */
export class UploadHelp {
  /** By database. */
  private static readonly finished = new WeakMap<object, IdMapping[]>();
  /** The lock for fetching and replacing a user's data. Colleagues on the same server share a part of it. */
  static readonly dataLock = 'user data';

  static all() {
    return Object.values(queues());
  }

  /** What a run of the signed-in user holds while it sends the queue and replaces the data, on whichever computer. */
  static lockName(): string {
    return `queue of ${Lib.userEmail}`;
  }

  /** The signed-in user's entries, oldest first. */
  static getList(): Promise<UploadQueueEntry[]> {
    return readQueues((queue) => SelectQuery.owns(queue));
  }

  /** The entries that everybody who works with this database has made since then. They may build on each other's. */
  static async getAll(since = 0): Promise<UploadQueueEntry[]> {
    return (await readQueues((queue) => SelectQuery.all(queue))).filter(({ time }) => time >= since);
  }

  static getOthers(): Promise<UploadQueueEntry[]> {
    return readQueues((queue) => SelectQuery.allButKey(queue, ['userEmail', Lib.userEmail]));
  }

  /** The mappings of all users, oldest first. */
  static async getMappings(): Promise<IdMapping[]> {
    const rows = await SelectQuery.byKey(IdMappingEntity, ['action', IdMappingEntity.action]);
    return SortUtil.asc(rows, 'time').map((row) => row.toDto());
  }

  static async add(record: QueueRow, isSent: boolean): Promise<void> {
    await InsertQuery.do(Object.assign(record, { isSent }));
  }

  /** Whether a change would overtake an older one, or name something that the cloud has not got so far. */
  static async isWaiting(change: UploadQueueEntry): Promise<boolean> {
    const unmade = (await UploadHelp.getOthers()).flatMap(madeBy);
    const replaced = offlineNames(await UploadHelp.getMappings());
    return isAbout(change, [...(await UploadHelp.getList()).flatMap(subjectsOf), ...unmade, ...replaced]);
  }

  /** Whether another user's older change waits that is about the same. It can make room for one that is refused so far. */
  static async isBehindOthers(change: UploadQueueEntry): Promise<boolean> {
    const older = (await UploadHelp.getOthers()).filter(({ time }) => time < change.time);
    return isAbout(change, older.flatMap(subjectsOf));
  }

  static async remove(entry: UploadQueueEntry): Promise<void> {
    await DeleteQuery.byKey(queues()[entry.class], ['time', entry.time]);
  }

  /** Stores what has changed in a waiting entry. An edit that says nothing any more goes. */
  static async store(entry: UploadQueueEntry): Promise<void> {
    if (isEdit(entry) && isUnchanged(entry.dto.edit)) return UploadHelp.remove(entry);
    const { isSent } = entry;
    const record =
      'channel' in entry ? { id: entry.id, dtoString: 'dto' in entry ? toJson(entry.dto) : undefined } : {};
    await UpdateQuery.wheres(queues()[entry.class], { ...record, isSent }, [BuildQuery.where('time', '=', entry.time)]);
  }

  /**
   * Takes out what the cloud has accepted, and puts the ids that it gave out into the other entries. Wherever a run
   * breaks off, the next can go on with what is stored. What a colleague has entered, too, nobody has meant to delete.
   */
  static accept(entry: UploadQueueEntry, made?: Made, isColleagues = false): Promise<void> {
    return LibService.transaction(async () => {
      await UploadHelp.remove(entry);
      if (!isAddition(entry) || !made) return;
      const mappings = mappingsOf(entry, made);
      for (const later of (await UploadHelp.getAll(entry.time)).filter((one) => 'channel' in one)) {
        const isTheirs = isColleagues && isDeletion(later) && madeBy(entry).includes(subjectOf(later));
        const renamed = onlineId(later, mappings);
        if (isTheirs) await UploadHelp.remove(later);
        // The run of another user may have changed the others since they were read.
        else if (!isDeepStrictEqual(renamed, later)) await UploadHelp.store(renamed);
      }
      await InsertQuery.do(mappings.map((mapping) => new IdMappingEntity(mapping)));
    });
  }

  /**
   * Takes out of the older entries about the same thing what a newer one says anew: the fields of an edit, or all that a
   * device was told before it was read. A handheld terminal's read-out is too old and too small to judge by.
   */
  static async outdate(newer: UploadQueueEntry, said = isEdit(newer) ? newer.dto.edit : {}): Promise<void> {
    const isReadOut = !('channel' in newer) && newer.dto.readoutCommand && newer.dto.originCode !== 'TERMINAL';
    for (const entry of await UploadHelp.getAll()) {
      if (entry.time >= newer.time || subjectOf(entry) !== subjectOf(newer)) continue;
      if (isEdit(entry)) {
        entry.dto.edit = remainderOf(entry.dto.edit, said);
        await UploadHelp.store(entry);
      } else if (isReadOut) await UploadHelp.remove(entry);
    }
  }

  /**
   * Takes out an entry that the cloud has refused, and tells its owner. What it was to create exists for nobody any
   * more. Without a reason, its owner knows.
   */
  static drop(entry: UploadQueueEntry, reason?: string): Promise<void> {
    return LibService.transaction(async () => {
      const row = await SelectQuery.oneByKey(queues()[entry.class], ['time', entry.time]);
      if (row && reason) await noteRefusal(row.userEmail, entry, reason);
      await UploadHelp.remove(entry);
      const unmade = madeBy(entry);
      await DeleteQuery.byId(ShareEntity, unmade);
      for (const later of await UploadHelp.getAll(entry.time)) {
        if (!('channel' in later) || !isAbout(later, unmade)) continue;
        const rest = leaveOut(later, unmade);
        await (rest ? UploadHelp.store(rest) : UploadHelp.drop(later, reason && 'What this belongs to was refused.'));
      }
    });
  }

  /** Ends a replay, when the cloud's data take the place of what was made offline. Answers the numbers that end with it. */
  static async finish(): Promise<IdMapping[]> {
    const rows = await SelectQuery.ownsByKey(IdMappingEntity, ['action', IdMappingEntity.action]);
    await DeleteQuery.ownByKey(IdMappingEntity, ['action', IdMappingEntity.action]);
    return rows.map((row) => row.toDto());
  }

  /** Keeps the numbers that have ended in mind for the pages, which may still use them. */
  static remember(ended: IdMapping[]): void {
    UploadHelp.finished.set(LibService.getSource(), [...UploadHelp.earlierNumbers(), ...ended]);
  }

  /** A number for something made offline. By chance, it means nothing else to any page or waiting change. */
  static freeId(kind: IdMapping['kind']): Promise<number> {
    return SelectQuery.freeId(rowClassOf(kind), BEYOND_CLOUD + Math.floor(Math.random() * BEYOND_CLOUD));
  }

  /** What the cloud has given its numbers since the start, by those that pages may still use. */
  static earlierNumbers(): IdMapping[] {
    return UploadHelp.finished.get(LibService.getSource()) ?? [];
  }
}
