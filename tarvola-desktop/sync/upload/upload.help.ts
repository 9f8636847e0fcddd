import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { type IdMapping, IdMappingEntity } from '#desktop/database/entities/uploads/id-mapping.entity';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ReadCommandUploadEntity } from '#desktop/database/entities/uploads/read-command-upload.entity';
import { ShareUploadEntity } from '#desktop/database/entities/uploads/share-upload.entity';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { toJson } from '#desktop/database/entities/json-column';
import { LibService } from '#desktop/database/lib.service';
import { BuildQuery } from '#desktop/database/queries/build.query';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { SortUtil } from '#desktop/support/sort.util';
import { onlineId } from './online-ids';

export type ActionRecord = ItemUploadEntity | ShareUploadEntity | DeploymentUploadEntity;

/** Entries of equal time are replayed in this order. */
const queues = () => ({
  ItemUpload: ItemUploadEntity,
  ShareUpload: ShareUploadEntity,
  DeploymentUpload: DeploymentUploadEntity,
  ReadCommandUpload: ReadCommandUploadEntity,
  WriteCommandUpload: WriteCommandUploadEntity,
});

async function mapIds(entries: UploadQueueEntry[], mappings: IdMapping[]): Promise<void> {
  for (const entry of new Set(mappings.flatMap((mapping) => onlineId(entries, mapping)))) {
    const changes = { id: entry.id, dtoString: 'dto' in entry ? toJson(entry.dto) : undefined };
    await UpdateQuery.wheres(queues()[entry.class], changes, [BuildQuery.where('time', '=', entry.time)]);
  }
}

const isEntry = (row: object) => !('action' in row && row.action === IdMappingEntity.action);

/**
 * The five tables of the upload queue as one list. Its entries always hold the cloud's ids as far as they are known,
 * while the local rows and the pages keep the offline ids until a run has got as far as replacing them.
 */
export class UploadHelp {
  static all() {
    return Object.values(queues());
  }

  /** The signed-in user's entries, oldest first. */
  static async getList(): Promise<UploadQueueEntry[]> {
    const tables = await Promise.all(UploadHelp.all().map((queue) => SelectQuery.owns(queue)));
    const entries = tables
      .flat()
      .filter(isEntry)
      .map((row) => row.toDto());
    return SortUtil.asc(entries, 'time');
  }

  /** Queues a change, which may concern something that a broken run has already brought to the cloud. */
  static async add(record: ActionRecord): Promise<void> {
    await InsertQuery.do(record);
    const stored = await SelectQuery.ownsByKey(IdMappingEntity, ['action', IdMappingEntity.action]);
    await mapIds(
      [record.toDto()],
      SortUtil.asc(stored, 'time').map((row) => row.toDto()),
    );
  }

  /** Takes out an entry that the cloud has accepted. Wherever a run breaks off, the next can go on with what is stored. */
  static accept(entry: UploadQueueEntry, mappings: IdMapping[]): Promise<void> {
    return LibService.transaction(async () => {
      await DeleteQuery.ownByKey(queues()[entry.class], ['time', entry.time]);
      if (mappings.length === 0) return;
      const later = (await UploadHelp.getList()).filter(({ time }) => time >= entry.time);
      await mapIds(later, mappings);
      await InsertQuery.do(mappings.map((mapping) => new IdMappingEntity(mapping)));
    });
  }
}
