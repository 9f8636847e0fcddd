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
    return SortUtil.asc(
      notices.map((notice) => notice.toDto()),
      'id',
    );
  }

  /** Takes them along from the database that the user has left. A server may be silent by now, and is not waited for. */
  static async bringWorkNotices(notices: readonly WorkNoticeDto[], left: DataSource): Promise<void> {
    for (const { id, title, text } of notices) {
      await InsertQuery.do(new WorkNoticeEntity(Lib.userEmail, title, text));
      void left.db
        .deleteFrom(tableOf(WorkNoticeEntity).name)
        .where('id', '=', id)
        .execute()
        .catch(CatchUtil.log('bringWorkNotices'));
    }
  }

  static removeWorkNotices(ids: number[]): Promise<void> {
    return DeleteQuery.ownById(WorkNoticeEntity, ids);
  }
}
