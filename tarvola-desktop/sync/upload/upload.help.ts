import type { ItemTarget } from '#common/records/enumerations/item';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import type { EditedRecord } from '#desktop/database/entities/uploads/edited-record';
import { FormerRecordEntity } from '#desktop/database/entities/uploads/former-record.entity';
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
import { leaveOut, madeBy, refersTo, type Subject, subject, subjectOf } from './entry-subjects';
import { type ActionEntry, onlineId } from './online-ids';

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

/** The table of the items also holds what is never sent. */
const kept: unknown[] = [IdMappingEntity.action, FormerRecordEntity.action];
const isEntry = (row: object) => !('action' in row && kept.includes(row.action));

function editOf(entry?: UploadQueueEntry): EditedRecord<object> | undefined {
  const isEdit = (entry?.class === 'ItemUpload' || entry?.class === 'DeploymentUpload') && entry.channel === 'update';
  return isEdit ? entry.dto : undefined;
}

async function readQueues(read: (queue: QueueClass) => Promise<QueueRow[]>): Promise<UploadQueueEntry[]> {
  const rows = (await Promise.all(UploadHelp.all().map(read))).flat();
  const entries = rows.filter(isEntry).map((row) => row.toDto());
  return SortUtil.asc(entries, 'time');
}

async function store(entry: ActionEntry): Promise<void> {
  const changes = { id: entry.id, dtoString: 'dto' in entry ? toJson(entry.dto) : undefined };
  await UpdateQuery.wheres(queues()[entry.class], changes, [BuildQuery.where('time', '=', entry.time)]);
}

async function remove(entries: UploadQueueEntry[]): Promise<void> {
  for (const entry of entries) await DeleteQuery.byKey(queues()[entry.class], ['time', entry.time]);
}

async function mapIds(entries: UploadQueueEntry[], mappings: IdMapping[]): Promise<void> {
  for (const entry of new Set(mappings.flatMap((mapping) => onlineId(entries, mapping)))) await store(entry);
}

/**
 * The five tables of the upload queue as one list. Its entries always hold the cloud's ids as far as they are known,
 * while the local rows and the pages keep the offline ids until a run has got as far as replacing them.
 */
export class UploadHelp {
  static all() {
    return Object.values(queues());
  }

  /** The signed-in user's entries, oldest first. */
  static getList(): Promise<UploadQueueEntry[]> {
    return readQueues((queue) => SelectQuery.owns(queue));
  }

  /** The entries of everybody else who works with this database. They may build on each other's. */
  static getOthers(): Promise<UploadQueueEntry[]> {
    return readQueues((queue) => SelectQuery.allButKey(queue, ['userEmail', Lib.userEmail]));
  }

  /** The mappings of all users, oldest first. */
  static async getMappings(): Promise<IdMapping[]> {
    const rows = await SelectQuery.byKey(IdMappingEntity, ['action', IdMappingEntity.action]);
    return SortUtil.asc(rows, 'time').map((row) => row.toDto());
  }

  /** Whether the database holds the cloud's item, if only under the number that it was given offline. */
  static async isKnown(kind: ItemTarget, id: number): Promise<boolean> {
    const mappings = await UploadHelp.getMappings();
    if (mappings.some((mapping) => mapping.kind === kind && mapping.onlineId === id)) return true;
    return (await SelectQuery.count.byId(ItemHelp.fromString(kind), id)) > 0;
  }

  /** Queues a change, which may concern something that a broken run has already brought to the cloud. */
  static async add(record: ActionRecord): Promise<void> {
    await InsertQuery.do(record);
    await mapIds([record.toDto()], await UploadHelp.getMappings());
  }

  /**
   * Takes out an entry that the cloud has accepted, and the earlier ones that it supersedes. Wherever a run breaks off,
   * the next can go on with what is stored. Answers the mappings as they hold for the entries that wait.
   */
  static accept(
    entry: UploadQueueEntry,
    mappings: IdMapping[],
    superseded: UploadQueueEntry[] = [],
  ): Promise<IdMapping[]> {
    return LibService.transaction(async () => {
      await remove([entry, ...superseded]);
      if (mappings.length === 0) return [];
      const waiting = [...(await UploadHelp.getList()), ...(await UploadHelp.getOthers())];
      const toBeMade = new Set(waiting.flatMap(madeBy));
      const known = mappings.map((mapping) => ({
        ...mapping,
        isOneWay: !toBeMade.has(subject(mapping.kind, mapping.onlineId)),
      }));
      await mapIds(
        waiting.filter(({ time }) => time >= entry.time),
        known,
      );
      await InsertQuery.do(known.map((mapping) => new IdMappingEntity(mapping)));
      return known;
    });
  }

  /** An edit that the cloud refuses goes on with the next one of the same thing, whose record holds it too. */
  static async carryOver(refused: UploadQueueEntry, waiting: UploadQueueEntry[]): Promise<void> {
    const next = waiting.find((entry) => editOf(entry) && subjectOf(entry) === subjectOf(refused));
    const [earlier, later] = [refused, next].map(editOf);
    if (!earlier || !later || !next || !('channel' in next)) return;
    later.formerly = earlier.formerly && later.formerly && { ...later.formerly, ...earlier.formerly };
    await store(next);
  }

  /**
   * Ends a replay, when the cloud's data take the place of what was made offline. Answers all that has so lost its
   * offline number, which from then on means nothing to any user.
   */
  static async finish(refused: UploadQueueEntry[]): Promise<Subject[]> {
    const mappings = await SelectQuery.ownsByKey(IdMappingEntity, ['action', IdMappingEntity.action]);
    const unmade = new Set(refused.flatMap(madeBy));
    await remove(refused);
    await DeleteQuery.ownByKey(IdMappingEntity, ['action', IdMappingEntity.action]);
    for (const entry of await UploadHelp.getOthers()) {
      if (!refersTo(entry, unmade)) continue;
      if (!leaveOut(entry, unmade)) await remove([entry]);
      else if ('channel' in entry) await store(entry);
    }
    const replaced = mappings.map((row) => row.toDto()).map(({ kind, offlineId }) => subject(kind, offlineId));
    return [...unmade, ...replaced];
  }
}
