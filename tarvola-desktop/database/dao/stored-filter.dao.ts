/*
 * Reads the signed-in user's stored table filters for one page and swaps the user's complete set
 * for a new one. Reading narrows the user's rows by page, while replacing ignores the page.
 */
import type { FilterPage, StoredFilterDto } from '#common/records/account/stored-filter';
import { StoredFilterEntity } from '../entities/account/stored-filter.entity';
import { LibService } from '../lib.service';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { ownPair } from '../queries/pairs';
import { SelectQuery } from '../queries/select.query';

/** The local copy of the user's table filters. */
export class StoredFilterDao {
  static get(filterPage: FilterPage): Promise<StoredFilterDto[]> {
    return SelectQuery.dto.byKey(StoredFilterEntity, ownPair(), ['filterPage', filterPage]);
  }

  /** Replaces the filters of all pages. */
  static sync(filters: readonly StoredFilterDto[]): Promise<void> {
    return LibService.transaction(async () => {
      // Removes the filters that are absent from the new list, which an insert alone would leave
      // behind. If the insert fails, the transaction brings the old set back.
      await DeleteQuery.own(StoredFilterEntity);
      await InsertQuery.orSync(StoredFilterEntity.fromDtos(filters));
    });
  }
}
