import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ReadCommandUploadEntity } from '#desktop/database/entities/uploads/read-command-upload.entity';
import { ShareUploadEntity } from '#desktop/database/entities/uploads/share-upload.entity';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { toJson } from '#desktop/database/entities/json-column';
import { BuildQuery } from '#desktop/database/queries/build.query';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { SortUtil } from '#desktop/support/sort.util';
import type { ActionEntry } from './online-ids';

/** Entries of equal time are replayed in this order. */
const queues = () => ({
  ItemUpload: ItemUploadEntity,
  ShareUpload: ShareUploadEntity,
  DeploymentUpload: DeploymentUploadEntity,
  ReadCommandUpload: ReadCommandUploadEntity,
  WriteCommandUpload: WriteCommandUploadEntity,
});

/** The five tables of the upload queue as one list. */
export class UploadHelp {
  static all() {
    return Object.values(queues());
  }

  /** The signed-in user's entries, oldest first. */
  static async getList(): Promise<UploadQueueEntry[]> {
    const lists = await Promise.all(UploadHelp.all().map((queue) => SelectQuery.dto.owns(queue)));
    return SortUtil.asc(lists.flat(), 'time');
  }

  static delete(entry: UploadQueueEntry): Promise<void> {
    return DeleteQuery.ownByKey(queues()[entry.class], ['time', entry.time]);
  }

  /** Writes the ids that an entry holds now into its row. */
  static saveIds(entry: ActionEntry): Promise<void> {
    const changes = { id: entry.id, dtoString: 'dto' in entry ? toJson(entry.dto) : undefined };
    return UpdateQuery.wheres(queues()[entry.class], changes, [BuildQuery.where('time', '=', entry.time)]);
  }
}
