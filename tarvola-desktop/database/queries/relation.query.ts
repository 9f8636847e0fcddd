import { Lib } from '#desktop/support/lib';
import { classOf, type OneOrMany, type RowClass, type RowOf, toList } from '../schema/row-class';
import { type JoinTableRelation, tableOf } from '../schema/table';
import { sourceOf } from '../source/sources';
import { relatedRows } from './select/load-relations';
import { slices } from './write/slices';

/** A row or its id. */
type Reference = number | { id: number };

interface GroupRow {
  id: number;
  members?: readonly { id: number }[];
}

/** Adds and removes the members of groups, in batches. */
export class RelationQuery {
  /** A member that the group holds already stays as it is. */
  static async add(groupClass: RowClass, group: Reference, members: OneOrMany<Reference>): Promise<void> {
    const { table, ownColumn, targetColumn } = memberRelation(groupClass);
    for (const batch of batches(members)) {
      await sourceOf(groupClass)
        .db.insertInto(table)
        .values(batch.map((id) => ({ [ownColumn]: idOf(group), [targetColumn]: id })))
        .onConflict((conflict) => conflict.doNothing())
        .execute();
    }
  }

  static async remove(groupClass: RowClass, group: Reference, members: OneOrMany<Reference>): Promise<void> {
    const { table, ownColumn, targetColumn } = memberRelation(groupClass);
    for (const batch of batches(members)) {
      await sourceOf(groupClass)
        .db.deleteFrom(table)
        .where(ownColumn, '=', idOf(group))
        .where(targetColumn, 'in', batch)
        .execute();
    }
  }

  /** Replaces the member list; when a new member cannot be stored, the old list stays. */
  static async update(groupClass: RowClass, group: Reference, members: OneOrMany<Reference>): Promise<void> {
    const { table, ownColumn } = memberRelation(groupClass);
    const source = sourceOf(groupClass);
    await source.transaction(async () => {
      await source.db.deleteFrom(table).where(ownColumn, '=', idOf(group)).execute();
      await RelationQuery.add(groupClass, group, members);
    });
  }

  /** The group's members, without their own relations. */
  static async load<Class extends RowClass<GroupRow>>(
    groupClass: Class,
    group: Reference,
  ): Promise<NonNullable<RowOf<Class>['members']>> {
    const members = await relatedRows(memberRelation(groupClass), [idOf(group)]);
    return (members.get(idOf(group)) ?? []) as NonNullable<RowOf<Class>['members']>;
  }

  static addGroup(group: GroupRow): Promise<void> {
    return RelationQuery.add(classOf(group), group, group.members ?? []);
  }

  static removeGroup(group: GroupRow): Promise<void> {
    return RelationQuery.remove(classOf(group), group, group.members ?? []);
  }

  static updateGroup(group: GroupRow): Promise<void> {
    return RelationQuery.update(classOf(group), group, group.members ?? []);
  }
}

function memberRelation(groupClass: RowClass): JoinTableRelation {
  const name = groupClass.relationColumn?.();
  const relation = name === undefined ? undefined : tableOf(groupClass).relation(name);
  if (relation?.kind !== 'manyToMany') {
    throw new Error(`${groupClass.name} has no members`);
  }
  return relation;
}

function batches(members: OneOrMany<Reference>) {
  return slices(toList(members).map(idOf), Lib.config.maxSqlParameter);
}

function idOf(reference: Reference): number {
  return typeof reference === 'number' ? reference : reference.id;
}
