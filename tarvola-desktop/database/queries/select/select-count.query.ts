import { sql } from 'kysely';
import type { ColumnName, IdClass, KeyPairOf, OwnedClass, RowClass, RowOf } from '../../schema/row-class';
import { hydrate, type RawRow, tableOf } from '../../schema/table';
import { idPair, type Ids, ownPair } from '../pairs';
import { SelectBaseQuery } from './select-base.query';

export class SelectCountQuery {
  static all(rowClass: RowClass): Promise<number> {
    return SelectBaseQuery.keyValuesCount(rowClass, []);
  }

  static own(rowClass: OwnedClass): Promise<number> {
    return SelectBaseQuery.keyValuesCount(rowClass, [ownPair()]);
  }

  static local(rowClass: RowClass<{ isLocal?: boolean }>): Promise<number> {
    return SelectBaseQuery.keyValuesCount(rowClass, [['isLocal', true]]);
  }

  static byId(rowClass: IdClass, ids: Ids): Promise<number> {
    return SelectBaseQuery.keyValuesCount(rowClass, [idPair(ids)]);
  }

  static byKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]): Promise<number> {
    return SelectBaseQuery.keyValuesCount(rowClass, pairs);
  }

  /** The number of rows for each distinct value of the column. */
  static async groupedByKey<Class extends RowClass, Name extends ColumnName<Class>>(
    rowClass: Class,
    name: Name,
  ): Promise<Map<RowOf<Class>[Name], number>> {
    const column = sql.id(tableOf(rowClass).column(name).name);
    const groups = await SelectBaseQuery.raw(
      rowClass,
      sql<RawRow & { groupSize: number }>`
        select ${column}, count(*) as "groupSize" ${SelectBaseQuery.from(rowClass)} group by ${column}`,
    );
    return new Map(groups.map((group) => [hydrate(rowClass, group)[name], group.groupSize]));
  }
}
