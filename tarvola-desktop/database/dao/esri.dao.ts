/*
 * Reads, stores and removes the project row of the signed-in user. A write ends with a read of
 * that row, so the caller receives what the database now holds instead of the object that was
 * passed in.
 */
import type { EsriProjectDto } from '#common/records/account/forwarding';
import { Check } from '../checks/check';
import { EsriEntity } from '../entities/forwarding/esri.entity';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';

/** The local copy of the user's ArcGIS project. */
export class EsriDao {
  static get(): Promise<EsriProjectDto | undefined> {
    return SelectQuery.dto.own(EsriEntity);
  }

  static async set(project: EsriProjectDto): Promise<EsriProjectDto> {
    await InsertQuery.orSync(EsriEntity.fromDto(project));
    return Check.found(await EsriDao.get());
  }

  static delete(): Promise<void> {
    return DeleteQuery.own(EsriEntity);
  }
}
