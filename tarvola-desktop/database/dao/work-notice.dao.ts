import type { WorkNoticeDto } from '#common/records/desktop';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { SortUtil } from '#desktop/support/sort.util';
import { WorkNoticeEntity } from '../entities/uploads/work-notice.entity';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { tableOf } from '../schema/table';
import type { DataSource } from '../source/data-source';

/** What the signed-in user still has to read. */
export class WorkNoticeDao {
  static async getWorkNotices(): Promise<WorkNoticeDto[]> {
    const notices = await SelectQuery.owns(WorkNoticeEntity);
    return SortUtil.asc(notices, 'id').map((notice) => notice.toDto());
  }

  /** Takes them along from the database that the user has left. A server may be silent by now, and is not waited for. */
  static async bringWorkNotices(notices: readonly WorkNoticeDto[], left: DataSource): Promise<void> {
    for (const { title, text } of notices) {
      await InsertQuery.do(new WorkNoticeEntity(Lib.userEmail, title, text));
      void left.db
        .deleteFrom(tableOf(WorkNoticeEntity).name)
        .where('userEmail', '=', Lib.userEmail)
        .where('title', '=', title)
        .where('text', '=', text)
        .execute()
        .catch(CatchUtil.log('bringWorkNotices'));
    }
  }

  /** Told by what they say: the database may have been changed while they were read, and has numbers of its own. */
  static async removeWorkNotices(read: WorkNoticeDto[]): Promise<void> {
    for (const { title, text } of read) {
      await DeleteQuery.ownByKey(WorkNoticeEntity, ['title', title], ['text', text]);
    }
  }
}
