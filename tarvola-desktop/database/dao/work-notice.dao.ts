import type { WorkNoticeDto } from '#common/records/desktop';
import { SortUtil } from '#desktop/support/sort.util';
import { WorkNoticeEntity } from '../entities/uploads/work-notice.entity';
import { DeleteQuery } from '../queries/delete.query';
import { SelectQuery } from '../queries/select.query';

/** What the signed-in user still has to read. */
export class WorkNoticeDao {
  static async getWorkNotices(): Promise<WorkNoticeDto[]> {
    const notices = await SelectQuery.owns(WorkNoticeEntity);
    return SortUtil.asc(
      notices.map((notice) => notice.toDto()),
      'id',
    );
  }

  static removeWorkNotices(ids: number[]): Promise<void> {
    return DeleteQuery.ownById(WorkNoticeEntity, ids);
  }
}
