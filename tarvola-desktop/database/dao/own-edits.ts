import { applyEdits, type EditedRecord } from '../entities/uploads/edited-record';
import { FormerRecordEntity } from '../entities/uploads/former-record.entity';
import { LibService } from '../lib.service';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { UpdateQuery } from '../queries/update.query';
import type { RowClass } from '../schema/row-class';
import { tableOf } from '../schema/table';

interface OwnRow<Dto> {
  userEmail: string;
  /** Whether the cloud lacks some of the row's changes. */
  doUpload: boolean;
  toDto(): Dto;
}

/** A table with one row for each user, which only that user changes, perhaps on several computers. */
export interface OwnRowClass<Dto extends object> extends RowClass<OwnRow<Dto>> {
  /** Without `former`, as in a row that an earlier version has marked, all that may have changed counts as changed. */
  noteEdits(former: Dto | undefined, record: Dto): EditedRecord<Dto>;
  updateFromDto(dto: Dto): object;
}

const keysOf = (rowClass: RowClass) =>
  [
    ['action', FormerRecordEntity.action],
    ['targetString', tableOf(rowClass).name],
  ] as const;

async function wait<Dto extends object>(rowClass: OwnRowClass<Dto>, former: Dto): Promise<void> {
  await InsertQuery.do(new FormerRecordEntity(tableOf(rowClass).name, former));
  await UpdateQuery.own(rowClass, { doUpload: true });
}

async function endWait<Dto extends object>(rowClass: OwnRowClass<Dto>): Promise<void> {
  await DeleteQuery.ownByKey(FormerRecordEntity, ...keysOf(rowClass));
  await UpdateQuery.own(rowClass, { doUpload: false });
}

/** What the signed-in user has changed in one of the own rows, and the cloud has not got. */
export class OwnEdits {
  /** Makes a change that waits for the next synchronisation. */
  static add<Dto extends object, Result>(rowClass: OwnRowClass<Dto>, change: () => Promise<Result>): Promise<Result> {
    return LibService.transaction(async () => {
      const row = await SelectQuery.own(rowClass);
      if (row && !row.doUpload) await wait(rowClass, row.toDto());
      return change();
    });
  }

  /** What a record changes, with what waits already. */
  static async note<Dto extends object>(rowClass: OwnRowClass<Dto>, record: Dto): Promise<EditedRecord<Dto>> {
    const row = await SelectQuery.own(rowClass);
    if (!row?.doUpload) return rowClass.noteEdits(row?.toDto(), record);
    const former = await SelectQuery.ownByKey(FormerRecordEntity, ...keysOf(rowClass));
    return rowClass.noteEdits(former && JSON.parse(former.dtoString), record);
  }

  /** The stored record, if some of it waits. */
  static async get<Dto extends object>(rowClass: OwnRowClass<Dto>): Promise<EditedRecord<Dto> | undefined> {
    const row = await SelectQuery.own(rowClass);
    return row?.doUpload ? OwnEdits.note(rowClass, row.toDto()) : undefined;
  }

  /** Stores what the cloud has made of all the changes. */
  static end<Dto extends object, Result>(rowClass: OwnRowClass<Dto>, store: () => Promise<Result>): Promise<Result> {
    return LibService.transaction(async () => {
      await endWait(rowClass);
      return store();
    });
  }

  /** The cloud has taken or refused the record. Only what was changed since then goes on waiting. */
  static settle<Dto extends object>(rowClass: OwnRowClass<Dto>, judged: Dto): Promise<void> {
    return LibService.transaction(async () => {
      const row = await SelectQuery.own(rowClass);
      await endWait(rowClass);
      const { formerly = {} } = row ? rowClass.noteEdits(judged, row.toDto()) : {};
      if (Object.keys(formerly).length > 0) await wait(rowClass, judged);
    });
  }

  /** Puts the cloud's row in the place of the stored one, without what still waits. */
  static async replace<Dto extends object>(rowClass: OwnRowClass<Dto>, row: OwnRow<Dto>): Promise<void> {
    const edited = await OwnEdits.get(rowClass);
    await endWait(rowClass);
    await InsertQuery.orSync(row);
    if (!edited) return;
    const merged = await applyEdits(edited, async () => row.toDto());
    await OwnEdits.add(rowClass, () => UpdateQuery.ownFromDto(rowClass, merged));
  }
}
