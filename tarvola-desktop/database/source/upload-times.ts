/*
 * Reads the latest `time` of each upload table, one after the other, and hands it to
 * `AbstractUploadEntity.continueAfter`.
 */
import { sql } from 'kysely';
import { AbstractUploadEntity } from '../entities/uploads/abstract-upload.entity';
import { DeploymentUploadEntity } from '../entities/uploads/deployment-upload.entity';
import { ItemUploadEntity } from '../entities/uploads/item-upload.entity';
import { ReadCommandUploadEntity } from '../entities/uploads/read-command-upload.entity';
import { ShareUploadEntity } from '../entities/uploads/share-upload.entity';
import { WriteCommandUploadEntity } from '../entities/uploads/write-command-upload.entity';
import { tableOf } from '../schema/table';
import type { DataSource } from './data-source';

/** Lets new changes follow those that wait in the database. */
export async function continueUploadTimes({ db }: DataSource): Promise<void> {
  const commands = [ReadCommandUploadEntity, WriteCommandUploadEntity];
  for (const queue of [ItemUploadEntity, ShareUploadEntity, DeploymentUploadEntity, ...commands]) {
    const latest = sql<{ time: number | null }>`select max("time") as "time" from ${sql.id(tableOf(queue).name)}`;
    // An empty table still gives one row, whose `max` is null, so 0 is handed on. The call goes to
    // the abstract class and not to `queue`, so the times of all five tables arrive at the same
    // place.
    AbstractUploadEntity.continueAfter((await latest.execute(db)).rows[0]?.time ?? 0);
  }
}
